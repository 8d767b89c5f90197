#pragma once
#include "playerdata/base_player_component.h"

struct PlayerPet {
    int32_t PetType = 0;  // the pet's id
    int32_t Number = 0;   // copies not yet spent on levels
    int32_t Level = 0;
    DESCRIBE(PlayerPet, (PetType, Key("type")), (Number, Key("number")), (Level, Key("level")))
};

struct PlayerPetSlot {
    int32_t PetSlot = 0;  // the number of the socket
    int32_t PetId = -1;   // the pet in this socket; -1 when it is empty
    DESCRIBE(PlayerPetSlot, (PetSlot, Key("slot")), (PetId, Key("pet_id")))
};

// The pets of a player, and which of them go along with his hero.
struct PlayerPetCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerPet> PetOwned;
    engine::Dictionary<int32_t, PlayerPetSlot> PetSlots;
    DESCRIBE(PlayerPetCollection, (PetOwned, Key("pet_owned")), (PetSlots, Key("pet_slot")))
};
