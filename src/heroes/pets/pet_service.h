#pragma once
#include "heroes/collectible/socketed_collection.h"
#include "heroes/pets/pet_config_data.h"
#include "heroes/pets/player_pet_collection.h"
#include "playerdata/player_service.h"

// The player's pets: how strong they are, and which of them go along with his hero. Every owned pet makes the hero a little stronger,
// be it in a socket or not.
class PetService final : public PlayerServiceOf<PlayerPetCollection>, public SocketedCollection {
public:
    PetService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    // ---- owned pets
    int GetPetLevel(int petId) const { return _ladder.GetLevel(petId); }  // 1 when it is not owned
    bool IsOwnedPet(int petId) const { return _ladder.IsOwned(petId); }
    int GetFirstOwnedPet() const { return _ladder.GetFirstOwned(); }  // the lowest id; -1 when there is none
    bool IsCheatPet() const { return _ladder.IsCheating(); }          // whether a pet's level or copies are more than play can bring
    RarityEnum GetPetRarity(int petId) const { return _config->GetRarityType(petId); }
    std::vector<PetType> GetPetType(int petId) const;  // only PetType::none for an unknown pet
    std::vector<int> GetPetIdByPetType(PetType type) const { return _config->GetPetIdByType(type); }
    std::vector<int> GetPetIdByRarity(RarityEnum rarity) const { return _config->GetPetRarityData()[rarity]; }
    const Pet::PetConfigData& PetConfigData() const { return *_config; }

    // ---- equipped pets, by their sockets 1 to 5
    int GetPetInSlot(int slot) const { return _sockets.GetIdInSlot(slot); }  // -1: nobody
    std::map<int, int> GetPetSlots() const { return _sockets.GetSlots(); }   // the id of the pet in each socket
    bool IsPetEquipped(int petId) const { return _sockets.IsEquipped(petId); }
    bool IsHavePetEquipped() const { return _sockets.IsAnyEquipped(); }
    std::map<PetType, int> GetEquippedPetTypeByNumber() const;  // a pet with two types counts for both

    // ---- stats of pets in a fight
    Stats GetPetGameplayStat(int petId) const;  // the stats in a fight, with all bonuses for pets
    Stats GetPetDetailUIStat(int petId) const;  // the stats in a fight, without the bonuses for pets

protected:
    std::vector<EffectData> GetOwnedEffect(int id, int level) const override { return _config->GetPetOwnedEffect(id, level); }
    void Save() override { SavePlayerCollection(); }
    void PublishSocketChange(const SocketChange& change) override;

private:
    const Pet::PetConfigData* _config = nullptr;
};
