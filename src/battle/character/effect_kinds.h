#pragma once
// What each kind of effect does while it runs on a fighter. Many do nothing: they only count among the player's lasting bonuses.
#include "economy/effect_data.h"
#include "economy/pet_type.h"

// Some effects work on others than the fighter who carries them. These messages announce them, and everybody who listens takes part.
struct EffectCampaignGoldEarnMessage {
    bool isActive = false;
    CalculationType calculationType = CalculationType::none;
    float value = 0;
};

struct EffectHeroDodgeMessage {
    bool isActive = false;
    CalculationType calculationType = CalculationType::none;
    float value = 0;
};

struct EffectPetStatChangeMessage {
    bool isActive = false;
    EffectData effectData;
};

struct EffectPetTypeAttackSpeedChangeMessage {
    bool IsActive = false;
    ::PetType PetType = ::PetType::none;
    ::EffectData EffectData;
};

struct EffectPetTypeStatChangeMessage {
    bool IsActive = false;
    ::PetType PetType = ::PetType::none;
    ::EffectData EffectData;
};

void RegisterEffectKinds();
