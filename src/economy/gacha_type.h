#pragma once
#include "engine/describe.h"

// The three pools of a summons.
ENUM(GachaType, gear, skill, pet)

// A summons that the player has just made. Sent with the message on_gacha_success.
struct GachaMessage {
    GachaType gachaType = GachaType::gear;
    int numberOfGacha = 0;  // pulls of this one summons
};
