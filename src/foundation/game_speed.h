#pragma once
// How fast the game runs. Each of the parts below may set a speed, and clears it when it is done. Where several have set one, the last in
// this list counts; where none has, the game runs at normal speed.
enum class SpeedSource {
    Boost,     // double speed
    Question,  // the fight stands still until the player has answered a question
    Ad,        // the game stands still while an ad is shown
};

struct GameSpeed {
    static void Set(SpeedSource who, float timeScale);
    static void Clear(SpeedSource who);
};
