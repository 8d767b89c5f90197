#pragma once
#include "engine/object.h"

namespace Sound {

// Gives a view its own music: <has.MusicPlace clip="bgm_fair"/> in its template. It replaces the fight's music while the view is open; of
// several open views the one that opened last is heard. The sounds of the fight behind the view go on at the volume `fight`. Without a clip the
// music stays as it is, and only the fight's sounds are softer.
class MusicPlace : public engine::Component {
public:
    std::string clip;
    float volume = 1, fight = 0.3f;  // volumes of this music, and of the fight's sounds while the view is open
    DESCRIBE(MusicPlace, clip, volume, fight)

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Sound
