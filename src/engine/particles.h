#pragma once
// Sparks, leaves, coins, dust: many small sprites that fly off and fade. An effect of several kinds is several of these below
// one object. Lengths are design units, in the world too. They have random numbers of their own, so that a fight goes
// the same way with and without them.
#include <string>
#include <vector>

#include "engine/draw/canvas.h"
#include "engine/object.h"

namespace engine {

class Particles : public Component {
public:
    std::string sprite;  // "effects/spark"; several, split by blanks, are taken in turn
    float rate = 0;      // particles a second
    int32_t burst = 0;   // particles that fly off together at the start of each round
    float duration = 1;  // seconds in which the effect sends out particles; with `loop` the next round begins then
    float delay = 0;     // seconds from Play() to the first particle
    bool loop = false;
    bool playAtOnce = true;  // calls Play() whenever the object appears
    Vec2 life{0.5f, 1};      // seconds; pairs like this one are the least and the most
    Vec2 speed{100, 200};    // units a second, the least and the most
    Vec2 angle{0, 360};      // 90 is up
    Vec2 area;               // particles begin anywhere in this box
    Vec2 pull;               // acceleration in units a second squared: {0, -600} falls
    float drag = 0;          // share of the speed lost in a second, about
    Vec2 sizes{1, 1};        // the least and the most by which the sprite's own size is multiplied
    Vec2 grow{1, 0};         // a further factor of the size: at the beginning and at the end of a life
    Vec2 turn;               // degrees by which a new particle is turned, the least and the most
    Vec2 spin;               // degrees a second by which a particle goes on turning, the least and the most
    Color color, endColor{1, 1, 1, 0};
    bool glow = false;
    bool staysBehind = false;  // does not move along with the object
    DESCRIBE(Particles, sprite, rate, burst, duration, delay, loop, playAtOnce, life, speed, angle, area, pull, drag, sizes, grow, turn,
        spin, color, endColor, glow, staysBehind)

    void Play();                    // from the beginning
    void Stop(bool clear = false);  // sends out no more; those in the air end their lives, or vanish
    bool IsPlaying() { return CatchUp(), _playing || !_particles.empty(); }
    void Emit(int count);
    int Count() { return CatchUp(), int(_particles.size()); }

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Frame(float seconds) override;
    void Draw(Canvas& canvas) override;

private:
    struct Particle {
        Vec2 position, velocity;
        float age, life, size, turn, spin;
        const Sprite* sprite;
    };
    float RandomIn(Vec2 range);
    void AddParticles(int count);
    void Begin();
    void Move(float seconds);
    void CatchUp();  // moves the particles on by the time in which the effect was not drawn
    Vec2 ToOwnSpace(Vec2 way) const;

    std::vector<const Sprite*> _sprites;
    std::vector<Particle> _particles;
    std::vector<Quad> _quads;
    uint32_t _seed = 1;
    size_t _next = 0;
    float _time = 0, _dueParticles = 0, _lastStepSeconds = 0;  // _lastStepSeconds: the length of the last step
    int _unseen = 0;                                           // steps since the effect was last drawn
    float _missedSeconds = 0;  // seconds for which the effect stood still, as it was not drawn: CatchUp() makes up for them
    Vec2 _place;
    bool _playing = false;    // whether new particles are still added
    bool _isWaiting = false;  // the effect was started while it was not drawn: CatchUp() begins it
};

}  // namespace engine
