#include "engine/particles.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/game.h"

namespace engine {

// An effect that was not drawn for so many steps stands still. A fast game on a slow display has up to 12 steps between two frames.
static constexpr int kMaxUnseenSteps = 12;
static constexpr float kStep = 0.02f;  // seconds of a step

void Particles::Created() {
    _seed = uint32_t(InstanceId()) * 2654435761u | 1;
    for (size_t at = 0; at < sprite.size();) {
        const size_t end = std::min(sprite.find(' ', at), sprite.size());
        if (end > at)
            if (const Sprite* const found = GetGame().GetAtlases().Find(std::string_view(sprite).substr(at, end - at)))
                _sprites.push_back(found);
        at = end + 1;
    }
}

void Particles::Enabled() {
    if (playAtOnce) Play();
}

void Particles::Disabled() { Stop(true); }

void Particles::Play() {
    _isWaiting = _unseen >= kMaxUnseenSteps;
    if (_isWaiting) _missedSeconds = 0, _particles.clear();
    else CatchUp();
    _playing = true;
    _time = -delay;
    _dueParticles = 0;
    if (!_isWaiting) Begin();
}

void Particles::Begin() {
    _place = Owner().WorldPosition();
    if (delay <= 0) AddParticles(burst);
}

void Particles::Stop(bool clear) {
    if (clear) _missedSeconds = 0, _isWaiting = false;
    CatchUp();
    _playing = false;
    if (clear) _particles.clear();
}

float Particles::RandomIn(Vec2 range) {
    _seed ^= _seed << 13;
    _seed ^= _seed >> 17;
    _seed ^= _seed << 5;
    return Lerp(range.x, range.y, float(_seed >> 8) / float(1 << 24));
}

void Particles::Emit(int count) {
    CatchUp();
    AddParticles(count);
}

void Particles::AddParticles(int count) {
    if (_sprites.empty()) return;
    for (int i = 0; i < count; ++i) {
        Particle p{};
        p.position = {RandomIn({-area.x / 2, area.x / 2}), RandomIn({-area.y / 2, area.y / 2})};
        const float way = RandomIn(angle) * 0.017453292519943295f, fast = RandomIn(speed);
        p.velocity = Vec2{std::cos(way), std::sin(way)} * fast;
        p.life = std::max(0.01f, RandomIn(life));
        p.size = RandomIn(sizes);
        p.turn = RandomIn(turn);
        p.spin = RandomIn(spin);
        p.sprite = _sprites[_next++ % _sprites.size()];
        _particles.push_back(p);
    }
}

// Turns a movement in the coordinates of the root into one of the object itself, in design units.
Vec2 Particles::ToOwnSpace(Vec2 way) const {
    const Matrix place = Owner().WorldPlace();
    float unit = Owner().GetRealm() == Realm::World ? Object::kUnit : 1;
    for (const Object* o = &Owner(); o && unit > 1; o = o->Parent())
        if (o->IsPanel()) unit = 1;
    return Matrix{place.a, place.b, place.c, place.d, 0, 0}.Inverse() * (way * unit);
}

void Particles::Frame(float seconds) {
    if (_unseen >= kMaxUnseenSteps) {
        _missedSeconds += seconds;
        return;
    }
    ++_unseen;
    Move(seconds);
}

// Makes up for the time in which the effect was not drawn. Only its end is played: particles from before are gone by now.
void Particles::CatchUp() {
    if (std::exchange(_isWaiting, false)) Begin();
    if (_missedSeconds <= 0) return;
    float left = std::exchange(_missedSeconds, 0.f);
    if (const float gone = left - life.y; gone > 0) {
        left = life.y;
        _particles.clear();
        _time += gone;
        if (loop && duration > 0) _time = std::fmod(_time, duration);
    }
    for (; left > 0; left -= kStep) Move(std::min(left, kStep));
}

void Particles::Move(float seconds) {
    _lastStepSeconds = seconds;
    Vec2 moved;
    if (staysBehind) {
        const Vec2 place = Owner().WorldPosition();
        moved = ToOwnSpace(place - _place);
        _place = place;
    }
    const float keeps = drag > 0 ? std::exp(-drag * seconds) : 1;
    for (size_t i = 0; i < _particles.size();) {
        Particle& p = _particles[i];
        p.age += seconds;
        if (p.age >= p.life) {
            p = _particles.back();
            _particles.pop_back();
            continue;
        }
        p.velocity = (p.velocity + pull * seconds) * keeps;
        p.position += p.velocity * seconds - moved;
        p.turn += p.spin * seconds;
        ++i;
    }
    if (!_playing) return;
    const bool waited = _time < 0;
    _time += seconds;
    if (_time < 0) return;
    if (waited) AddParticles(burst);
    _dueParticles += rate * std::min(seconds, std::max(0.f, duration - _time + seconds));
    const int due = int(_dueParticles);
    _dueParticles -= float(due);
    AddParticles(due);
    if (_time < duration) return;
    if (!loop) _playing = false;
    else if (_time = std::max(0.f, _time - duration); burst > 0) AddParticles(burst);
}

void Particles::Draw(Canvas& canvas) {
    _unseen = 0;
    CatchUp();
    if (_particles.empty()) return;
    const float blend = Owner().GetRealm() == Realm::World ? GetGame().TickFraction() : 1,
                back = (1 - blend) * _lastStepSeconds;  // seconds from the drawn moment to the last step: a frame may lie between two ticks
    const Vec2 behind = staysBehind && back > 0 ? ToOwnSpace(_place - Owner().DrawnWorldPlace(blend).Origin()) : Vec2();
    _quads.clear();
    for (const Particle& p : _particles) {
        const float t = p.age / p.life, stretch = p.size * Lerp(grow.x, grow.y, t);
        _quads.push_back({p.sprite, Matrix::Place(p.position - p.velocity * back + behind, p.turn - p.spin * back, {stretch, stretch}),
            Lerp(color, endColor, t), glow});
    }
    canvas.Draw(_quads);
}

}  // namespace engine
