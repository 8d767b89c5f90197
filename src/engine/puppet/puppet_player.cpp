#include "engine/puppet/puppet_player.h"

#include <limits>

namespace engine {

namespace {
constexpr double Tolerance = 1e-6;  // steps add up to a little less than the moment they are meant to reach
constexpr float SwingStep = 0.02f;  // seconds between two steps of swinging bones
constexpr float DegreesPerRadian = 57.29578f;
// After so many steps without a call of Parts() only the clips run on, and no pose is worked out. A fast game on a slow display has up to 12
// steps between two frames.
constexpr int MaxUnseenSteps = 12;
constexpr float SettleTime = 1;  // seconds after which nothing swings any more
constexpr int N = PuppetPropertyCount;
constexpr int Turn = int(PuppetProperty::turn), X = int(PuppetProperty::x), Y = int(PuppetProperty::y), Sx = int(PuppetProperty::sx),
              Sy = int(PuppetProperty::sy), Squash = int(PuppetProperty::squash), Fold = int(PuppetProperty::fold),
              Alpha = int(PuppetProperty::alpha);
}  // namespace

PuppetPlayer::PuppetPlayer(std::shared_ptr<const PuppetData> data) { SetData(std::move(data)); }

void PuppetPlayer::SetData(std::shared_ptr<const PuppetData> data) {
    _lastData = std::move(_data);
    _data = std::move(data);
    const size_t bones = _data ? _data->Bones().size() : 0, parts = _data ? _data->Parts().size() : 0;
    _rest.assign(bones * N, 0);
    for (size_t i = 0; i < bones; ++i) {
        _rest[i * N + Sx] = _rest[i * N + Sy] = _rest[i * N + Squash] = _rest[i * N + Fold] = 1;
        _rest[i * N + Alpha] = _data->Bones()[i].hidden ? 0 : 1;
    }
    _boneMatrices.assign(bones, {});
    _turn.assign(bones, 0);
    _alpha.assign(bones, 1);
    _swings.assign(bones, {});
    _partsNow.assign(parts, {});
    _shownParts.reserve(parts);
    for (int i = 0; i < TrackCount; ++i) {
        DropEvents(i);
        Track& track = _tracks[i];
        track.now = {};
        track.queue.clear();
        track.queue.reserve(4);
        track.from.assign(bones * N, 0);
        track.fromCover.assign(bones * N, 0);
    }
    _happenings.reserve(16);
    _skin = _data && _data->SkinCount() > 0 ? 0 : -1;
    ShowRestPose();
}

uint32_t PuppetPlayer::Play(int track, std::string_view clip, bool loop, float mix, float speed) {
    const PuppetClip* found = _data ? _data->FindClip(clip) : nullptr;
    if (!found) return 0;
    _tracks[track].queue.clear();
    DropEvents(track);
    Start(track, {++_lastEntryId, found, loop, mix, 0, speed});
    return _lastEntryId;
}

uint32_t PuppetPlayer::Queue(int track, std::string_view clip, bool loop, float after, float mix) {
    const PuppetClip* found = _data ? _data->FindClip(clip) : nullptr;
    if (!found) return 0;
    _tracks[track].queue.push_back({++_lastEntryId, found, loop, mix, after});
    return _lastEntryId;
}

void PuppetPlayer::Fade(int track, float mix) {
    _tracks[track].queue.clear();
    DropEvents(track);
    Start(track, {0, nullptr, false, mix, 0});
}

void PuppetPlayer::QueueFade(int track, float after, float mix) { _tracks[track].queue.push_back({0, nullptr, false, mix, after}); }

std::string_view PuppetPlayer::PlayingClip(int track) const {
    const PuppetClip* clip = _tracks[track].now.clip;
    return clip ? std::string_view(clip->name) : std::string_view();
}

bool PuppetPlayer::SetSkin(std::string_view name) {
    const int skin = _data ? _data->FindSkin(name) : -1;
    if (skin >= 0) _skin = skin;
    return skin >= 0;
}

void PuppetPlayer::ShowRestPose() {
    for (Track& track : _tracks) track.mixLength = 0;
    _jumpsToPose = true;
    _isBehind = false;
    _pose = _rest;
    if (!_data) return;
    for (size_t i = 0; i < _partsNow.size(); ++i) _partsNow[i].sprite = _data->Parts()[i].sprite;
    Place(0);
    _partsBefore = _partsNow;
}

// Drops the events of the track that nobody has asked for yet, as its clip is being replaced.
void PuppetPlayer::DropEvents(int track) {
    for (size_t i = _nextHappening; i < _happenings.size(); ++i)
        if (_happenings[i].track == track) _happenings[i].track = -1;
}

void PuppetPlayer::Start(int index, const QueuedClip& act) {
    Track& track = _tracks[index];
    if (act.mixSeconds > 0 && !_jumpsToPose) {
        KeepPose(track);
        track.mixLength = act.mixSeconds;
    } else {
        track.mixLength = 0;
    }
    track.mixTime = 0;
    track.now = act;
    track.time = track.total = 0;
    track.nextEvent = 0;
    track.done = false;
    track.quietUntil = 0;
}

// Writes down where the track holds the figure, so that the next clip can lead over from there.
void PuppetPlayer::KeepPose(Track& track) const {
    const PuppetClip* clip = track.now.clip;
    const float share = track.mixLength > 0 ? std::min(track.mixTime / track.mixLength, 1.f) : 1;
    if (share >= 1 || (clip && clip->adds != track.isOldPoseAdditive)) std::fill(track.fromCover.begin(), track.fromCover.end(), 0.f);
    else
        for (float& cover : track.fromCover) cover *= 1 - share;
    if (!clip) return;
    track.isOldPoseAdditive = clip->adds;
    for (const PuppetClip::Channel& channel : clip->channels) {
        const float value = clip->At(channel, float(track.time));
        float& cover = track.fromCover[channel.slot];
        track.from[channel.slot] = cover > 0 ? Lerp(track.from[channel.slot], value, share) : value;
        cover += share;
    }
}

void PuppetPlayer::Advance(float seconds) {
    _happenings.clear();
    _nextHappening = 0;
    _lastData.reset();
    if (!_data) return;
    seconds = seconds > 0 ? std::min(seconds, 600.f) * _timeScale : 0;
    for (int i = 0; i < TrackCount && seconds > 0; ++i) {
        const Track& track = _tracks[i];
        if (!track.queue.empty()) AdvanceQueue(i, seconds * track.now.speed);
        else if (track.now.clip || track.mixLength != 0) AdvanceClip(i, seconds * track.now.speed);
    }
    _isBehind |= _unseen >= MaxUnseenSteps;
    if (!_isBehind) {
        ++_unseen;
        Pose(seconds);
    }
    _jumpsToPose = false;
}

void PuppetPlayer::Pose(float seconds) {
    _partsBefore.swap(_partsNow);
    _pose = _rest;
    for (size_t i = 0; i < _partsNow.size(); ++i) _partsNow[i].sprite = _data->Parts()[i].sprite;
    for (const Track& track : _tracks) Apply(track);
    Place(seconds);
    if (_jumpsToPose) _partsBefore = _partsNow;
}

void PuppetPlayer::CatchUp() {
    if (!_isBehind) return;
    _isBehind = false;
    Pose(SettleTime);
    _partsBefore = _partsNow;
}

void PuppetPlayer::AdvanceQueue(int index, double seconds) {
    Track& track = _tracks[index];
    for (;;) {
        double due = std::numeric_limits<double>::infinity();
        if (!track.queue.empty()) {
            const QueuedClip& next = track.queue.front();
            due = next.after > 0 ? next.after - track.total : track.now.clip ? track.now.clip->length - track.time : 0;
            due = std::max(due, 0.0);
        }
        if (due > seconds + Tolerance) return AdvanceClip(index, seconds);
        due = std::min(due, seconds);
        AdvanceClip(index, due);
        seconds -= due;
        const QueuedClip next = track.queue.front();
        track.queue.erase(track.queue.begin());
        Start(index, next);
    }
}

void PuppetPlayer::AdvanceClip(int index, double seconds) {
    Track& track = _tracks[index];
    track.total += seconds;
    track.mixTime += float(seconds);
    if (track.mixTime >= track.mixLength) track.mixLength = 0;
    const PuppetClip* clip = track.now.clip;
    if (!clip || track.done) return;

    const auto tell = [&](PuppetHappening::Kind kind, std::string_view name) {
        _happenings.push_back({kind, index, track.now.id, clip->name, name});
    };
    const auto tellUntil = [&](double time) {
        for (; track.nextEvent < clip->events.size() && clip->events[track.nextEvent].time <= time + Tolerance; ++track.nextEvent)
            tell(PuppetHappening::Event, clip->events[track.nextEvent].name);
    };
    track.time += seconds;
    if (track.time < track.quietUntil) return;
    while (track.time >= clip->length - Tolerance) {
        tellUntil(clip->length);
        if (!track.now.loop) {
            track.time = clip->length;
            track.done = true;
            return tell(PuppetHappening::Completed, {});
        }
        track.time = std::max(track.time - clip->length, 0.0);
        track.nextEvent = 0;
        track.quietUntil = 0;
        if (track.time <= Tolerance) return;  // events at the very beginning of the next round belong to the next step
    }
    tellUntil(track.time);
    const double end = clip->length;
    track.quietUntil =
        (track.nextEvent < clip->events.size() ? std::min<double>(clip->events[track.nextEvent].time, end) : end) - 2 * Tolerance;
}

std::optional<PuppetHappening> PuppetPlayer::NextHappening() {
    while (_nextHappening < _happenings.size()) {
        const PuppetHappening& next = _happenings[_nextHappening++];
        if (next.track >= 0) return next;
    }
    return std::nullopt;
}

void PuppetPlayer::Put(int slot, float value, float cover, bool adds) {
    float& pose = _pose[slot];
    const int property = slot % N;
    if (!adds || property == Alpha) pose += (value - pose) * cover;
    else if (property < Sx) pose += value * cover;
    else pose *= 1 + (value - 1) * cover;
}

void PuppetPlayer::Apply(const Track& track) {
    const PuppetClip* clip = track.now.clip;
    const float time = float(track.time);
    if (clip)
        for (const PuppetClip::Swap& swap : clip->swaps) _partsNow[swap.part].sprite = clip->At(swap, time, _partsNow[swap.part].sprite);
    if (track.mixLength == 0) {
        if (clip)
            for (const PuppetClip::Channel& channel : clip->channels) Put(channel.slot, clip->At(channel, time), 1, clip->adds);
        return;
    }
    const float share = track.mixTime / track.mixLength;
    size_t next = 0;
    for (int slot = 0; slot < int(_pose.size()); ++slot) {
        const bool moves = clip && next < clip->channels.size() && clip->channels[next].slot == slot;
        const float from = track.from[slot], held = track.fromCover[slot];
        if (!moves) {
            if (held > 0) Put(slot, from, held * (1 - share), track.isOldPoseAdditive);
            continue;
        }
        const float to = clip->At(clip->channels[next++], time);
        if (held > 0 && !clip->adds && !track.isOldPoseAdditive) {
            Put(slot, Lerp(from, to, share), Lerp(held, 1, share), false);
        } else {
            if (held > 0) Put(slot, from, held * (1 - share), track.isOldPoseAdditive);
            Put(slot, to, share, clip->adds);
        }
    }
}

void PuppetPlayer::Place(float seconds) {
    const std::span<const PuppetBone> bones = _data->Bones();
    for (size_t i = 0; i < bones.size(); ++i) {
        const PuppetBone& bone = bones[i];
        const float* pose = &_pose[i * N];
        const bool isAll = bone.parent < 0;
        Matrix parent;
        Vec2 place{pose[X], pose[Y]};
        float turn = pose[Turn];
        if (!isAll) {
            const float* above = &_pose[size_t(bone.parent) * N];
            parent = _boneMatrices[bone.parent];
            place += bone.offset * Vec2{above[Sx], above[Sy]};
            turn += _turn[bone.parent];
        }
        float lag = 0;
        if (bone.swingDelay > 0) {
            Swing& swing = _swings[i];
            const Vec2 joint = parent * place;
            if (_jumpsToPose || seconds > 0.5f) {
                swing.lag = swing.speed = 0;
            } else if (seconds > 0) {
                // The bone stays where it is while its joint turns and moves, then a soft spring pulls it along.
                swing.lag -= turn - swing.turn;
                const float angle = (turn + swing.lag) / DegreesPerRadian, c = std::cos(angle), s = std::sin(angle);
                const Vec2 hand{c * bone.tip.x - s * bone.tip.y, s * bone.tip.x + c * bone.tip.y}, moved = joint - swing.joint;
                swing.lag -= (hand.x * moved.y - hand.y * moved.x) / bone.tip.Dot(bone.tip) * DegreesPerRadian;
                const float stiff = 1 / bone.swingDelay;
                const int steps = int(std::ceil(seconds / SwingStep - 0.01f));
                for (int k = 0; k < steps; ++k) {
                    const float step = seconds / float(steps);
                    swing.speed -= stiff * (stiff * swing.lag + swing.speed) * step;
                    swing.lag += swing.speed * step;
                }
                swing.lag = std::clamp(swing.lag, -80.f, 80.f);
            }
            swing.turn = turn;
            swing.joint = joint;
            lag = swing.lag;
        }
        const float squash = std::max(pose[Squash], 0.01f);
        const Matrix own = Matrix::Place(place, pose[Turn] + lag, {1 / squash, squash * pose[Fold]});
        _boneMatrices[i] = isAll ? own : parent * own;
        _turn[i] = turn + lag;
        _alpha[i] = std::clamp(pose[Alpha], 0.f, 1.f) * (isAll ? 1 : _alpha[bone.parent]);
    }
    for (size_t i = 0; i < _partsNow.size(); ++i) {
        const PuppetPartInfo& info = _data->Parts()[i];
        const float* pose = &_pose[size_t(info.bone) * N];
        PuppetPart& part = _partsNow[i];
        part.matrix = _boneMatrices[info.bone] * Matrix::Scale({pose[Sx], pose[Sy]});
        part.color = info.tint.WithAlpha(info.tint.a * _alpha[info.bone]);
        part.glow = info.glow;
    }
}

std::span<const PuppetPart> PuppetPlayer::Parts(float blend) {
    _unseen = 0;
    CatchUp();
    _shownParts.clear();
    for (size_t i = 0; i < _partsNow.size(); ++i) {
        PuppetPart part = _partsNow[i];
        part.sprite = _data->SpriteInSkin(_skin, part.sprite);
        if (part.sprite < 0) continue;
        if (blend < 1) {
            const PuppetPart& old = _partsBefore[i];
            part.color.a = Lerp(old.color.a, part.color.a, blend);
            Matrix& m = part.matrix;
            m = {Lerp(old.matrix.a, m.a, blend), Lerp(old.matrix.b, m.b, blend), Lerp(old.matrix.c, m.c, blend),
                Lerp(old.matrix.d, m.d, blend), Lerp(old.matrix.x, m.x, blend), Lerp(old.matrix.y, m.y, blend)};
        }
        if (part.color.a > 0) _shownParts.push_back(part);
    }
    return _shownParts;
}

Matrix PuppetPlayer::Where(std::string_view name) {
    CatchUp();
    const int bone = _data ? _data->FindBone(name) : -1;
    return bone >= 0 ? _boneMatrices[bone] : _boneMatrices.empty() ? Matrix() : _boneMatrices[0];
}

}  // namespace engine
