#pragma once
#include <cstdint>

// The cooldown of a skill. It begins to run when the cast has ended.
struct SkillChecker {
    int32_t skillId = 0;
    bool canCount = false;  // whether the cast has ended, so that the cooldown runs
    float remainTime = 0;   // seconds; at or below 0 the skill is ready
    float wholeTime = 0;    // seconds of the whole cooldown

    static constexpr float kDropRecordBelow = -1;  // the record can be dropped when remainTime is below this
    // Counts down. False when the record can be dropped: one second after the skill was ready again.
    bool CountDown(float dt) {
        if (canCount) remainTime -= dt;
        return remainTime >= kDropRecordBelow;
    }
};
