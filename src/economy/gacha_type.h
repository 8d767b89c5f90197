#pragma once
#include "engine/describe.h"

// The three pools of a summons.
ENUM(GachaType, gear, skill, pet)

// Sent with on_gacha_success.
struct GachaMessage {
    GachaType gachaType = GachaType::gear;
    int numberOfGacha = 0;  // pulls of this one summons
};
