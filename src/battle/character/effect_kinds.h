#pragma once
// What each kind of effect does while it runs on a fighter. Many kinds change nothing in the fighter: they only count in the sum of the
// player's lasting bonuses.
#include "economy/effect_data.h"
#include "economy/pet_type.h"

// Some effects change others than the fighter who carries them, such as his pets. These messages tell them when such an effect begins
// (isActive) and ends.
struct EffectCampaignGoldEarnMessage {
    bool isActive = false;
    CalculationType calculationType = CalculationType::none;
    float value = 0;  // changes the gold that the campaign pays, in the way that calculationType says
};

// Published when an effect that changes the hero's chance to dodge begins or ends.
struct EffectHeroDodgeMessage {
    bool isActive = false;
    CalculationType calculationType = CalculationType::none;
    float value = 0;
};

// Published when an effect that changes a stat of all pets begins or ends.
struct EffectPetStatChangeMessage {
    bool isActive = false;
    EffectData effectData;
};

// Published when an effect that changes the attack speed of all pets of one type begins or ends.
struct EffectPetTypeAttackSpeedChangeMessage {
    bool IsActive = false;
    ::PetType PetType = ::PetType::none;
    ::EffectData EffectData;
};

// Published when an effect that changes the attack of all pets of one type begins or ends.
struct EffectPetTypeStatChangeMessage {
    bool IsActive = false;
    ::PetType PetType = ::PetType::none;
    ::EffectData EffectData;
};

void RegisterEffectKinds();
