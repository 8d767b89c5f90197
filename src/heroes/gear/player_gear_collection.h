#pragma once
#include "engine/describe.h"
#include "playerdata/base_player_component.h"

// The kinds of things that a hero wears.
ENUM(GearType, weapon, armor, ring)

namespace GearConstant {
inline constexpr int EQUIP_NONE = -1;
}

// One owned weapon or piece of armour. All its copies share one level, and equipping it uses none of them up.
struct PlayerGear {
    int32_t GearType = 0;  // the id of the weapon or piece of armour
    int32_t Number = 0;    // copies not yet spent on levels
    int32_t Level = 0;
    DESCRIBE(PlayerGear, (GearType, Key("type")), (Number, Key("number")), (Level, Key("level")))
};

// The player's weapons and armour, and which of them the hero wears.
struct PlayerGearCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerGear> WeaponOwned, ArmorOwned;
    int32_t WeaponEquipped = GearConstant::EQUIP_NONE, ArmorEquipped = GearConstant::EQUIP_NONE;
    DESCRIBE(PlayerGearCollection, (WeaponOwned, Key("weapon_owned")), (ArmorOwned, Key("armor_owned")),
        (WeaponEquipped, Key("weapon_equipped")), (ArmorEquipped, Key("armor_equipped")))
};
