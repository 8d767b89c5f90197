#pragma once
// Music that belongs to a place: <has.MusicPlace clip="bgm_fair"/> in its view. It is heard while that view is there, over whatever
// the fight behind it plays; when the last such place has closed, the fight's own music goes on. The newest place is heard.
// The fight goes on behind it: `fight` is how loud its sounds still are. A place without a clip only makes them softer.
#include "engine/object.h"

namespace Sound {

class MusicPlace : public engine::Component {
public:
    std::string clip;
    float volume = 1, fight = 0.3f;
    DESCRIBE(MusicPlace, clip, volume, fight)

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace Sound
