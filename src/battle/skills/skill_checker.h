#pragma once
#include <cstdint>

// How long a skill still has to rest. The rest begins when the cast has ended.
struct SkillChecker {
    int32_t skillId = 0;
    bool canCount = false;
    float remainTime = 0;  // seconds; at or below 0 it is ready
    float whole = 0;       // seconds of the whole rest

    static constexpr float kForgotten = -1;
    // Counts down. False when the record can be dropped: one second after the skill was ready again.
    bool Count(float dt) {
        if (canCount) remainTime -= dt;
        return remainTime >= kForgotten;
    }
};
