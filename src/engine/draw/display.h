#pragma once

namespace engine {

// Connects SDL to the display that the player sits at, near or far, or to none. Throws when there is no display.
void ConnectToDisplay(bool offscreen);

}  // namespace engine
