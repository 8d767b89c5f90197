#include "engine/clip_player.h"

#include <cmath>
#include <map>

#include "engine/game.h"
#include "engine/log.h"
#include "engine/table.h"

namespace engine {

namespace {
// All clips by name, each read once. One that is missing or wrong is logged once and stays empty.
struct Clips {
    std::map<std::string, std::vector<ClipKey>, std::less<>> read;  // the clips that have been read, by name
    const std::vector<ClipKey>& Find(std::string_view name) {
        if (const auto it = read.find(name); it != read.end()) return it->second;
        std::vector<ClipKey>& keys = read[std::string(name)];
        std::vector<std::string> errors;
        if (!LoadRows(Game::Current().GetOptions().assets / "clips" / (std::string(name) + ".csv"), TypeOf<std::vector<ClipKey>>(), &keys,
                errors))
            keys.clear();
        for (const std::string& error : errors) LogError("{}", error);
        return keys;
    }
};
}  // namespace

bool ClipPlayer::Play(std::string_view name, bool loops) {
    Stop();
    const auto& keys = GetGame().Of<Clips>().Find(name);
    if (keys.empty()) return false;
    _keys = &keys;
    _loops = loops;
    _time = 0;
    _position = Owner().Position();
    _scale = Owner().Scale();
    _rotation = Owner().Rotation();
    _alpha = Owner().alpha;
    Pose(keys.front());
    return true;
}

void ClipPlayer::Stop() {
    if (!std::exchange(_keys, nullptr)) return;
    Pose({});
}

void ClipPlayer::Enabled() {
    if (!clip.empty()) Play(clip, loop);
}

void ClipPlayer::Pose(const ClipKey& key) {
    Owner().SetPosition(_position + key.move);
    Owner().SetScale(_scale * key.scale);
    Owner().SetRotation(_rotation + key.turn);
    Owner().alpha = _alpha * key.alpha;
}

void ClipPlayer::Frame(float seconds) {
    if (!_keys) return;
    _time += seconds;
    const float length = _keys->back().time;
    if (_time >= length) {
        if (!_loops || length <= 0) return Stop();
        _time = std::fmod(_time, length);
    }
    size_t next = 1;
    while (next + 1 < _keys->size() && (*_keys)[next].time <= _time) ++next;
    const ClipKey &a = (*_keys)[next - 1], &b = (*_keys)[next];
    const float t = Ease(b.ease, b.time > a.time ? (_time - a.time) / (b.time - a.time) : 1);
    Pose({_time, Lerp(a.move, b.move, t), Lerp(a.scale, b.scale, t), Lerp(a.turn, b.turn, t), Lerp(a.alpha, b.alpha, t)});
}

}  // namespace engine
