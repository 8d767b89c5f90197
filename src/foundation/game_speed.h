#pragma once
// How fast the game runs. Several have a say in it, and each takes his back when he is through: the last of them who has one counts.
// With nobody's it runs as fast as the clock.
enum class SpeedBy {
    Boost,     // double speed
    Question,  // the fight waits for an answer
    Ad,
};

struct GameSpeed {
    static void Set(SpeedBy who, float timeScale);
    static void Clear(SpeedBy who);
};
