#pragma once
#include "foundation/rarity_enum.h"
#include "foundation/singleton.h"

// The weapons and the armour that the hero wears. There are none yet.
class GearService : public ServedByPlayerService {
public:
    void Initialize() {}
    int GetEquippedWeapon() { return -1; }
    int GetEquippedArmor() { return -1; }
    int GetWeaponLevel(int) { return 0; }
    int GetArmorLevel(int) { return 0; }
    RarityEnum GetWeaponRarity(int) { return RarityEnum::none; }
    RarityEnum GetArmorRarity(int) { return RarityEnum::none; }
};
