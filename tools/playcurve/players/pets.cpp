// Equips the strongest pets and spends every copy on levels.
#include "heroes/pets/pet_service.h"
#include "playcurve/feature_player.h"
#include "uikit/unlock_feature_service.h"

namespace {

class PetPlayer : public FeaturePlayer {
    void SpendAndEquip() override {
        if (!Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::pet)) return;
        auto& pets = PlayerService::Of<PetService>();
        pets.EnhanceAll();
        if (person->seesMoreThanDots) pets.QuickEquip();
        else FillSockets(pets, NotificationType::pet_slot_1, 5);
    }
};
const RegisterFeaturePlayer<PetPlayer> pets;

}  // namespace
