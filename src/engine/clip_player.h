#pragma once
// Plays small recorded movements on any object: a press, a nod, a card that turns. A clip is assets/clips/<name>.csv, a line for each
// key. Keys are relative to the pose that the object had when the clip began; the object returns to that pose at the end.
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/tween.h"

namespace engine {

// A keyframe of a clip: how the object is placed at one moment.
struct ClipKey {
    float time = 0;  // seconds from the start of the clip
    Vec2 move, scale{1, 1};
    float turn = 0, alpha = 1;
    EaseType ease = EaseType::Linear;  // how the object moves from the previous key to this one
    DESCRIBE(ClipKey, time, move, scale, turn, alpha, ease)
};

// Plays small recorded movements on its object.
class ClipPlayer : public Component {
public:
    std::string clip;  // played whenever the object appears
    bool loop = false;
    DESCRIBE(ClipPlayer, clip, loop)

    bool Play(std::string_view name, bool loops = false);  // starts the clip, or restarts it; false if there is no such clip
    void Stop();                                           // ends the clip: the object returns to the pose that it had before
    bool IsPlaying() const { return _keys != nullptr; }

protected:
    void Enabled() override;
    void Disabled() override { Stop(); }
    void Frame(float seconds) override;

private:
    void Pose(const ClipKey& key);
    const std::vector<ClipKey>* _keys = nullptr;  // the keyframes of the clip that plays; null: none does
    // The object's pose before the clip, on which all keys build. _time: seconds since the clip began.
    Vec2 _position, _scale;
    float _rotation = 0, _alpha = 1, _time = 0;
    bool _loops = false;
};

}  // namespace engine
