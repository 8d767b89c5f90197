#include "heroes/pets/register_pets.h"

#include "economy/item_random_service.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/item_linking_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/pets/pet_views.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_service.h"

void RegisterPets(engine::Game& game) {
    game.GetTemplates().Register<PetElement, SheetPetUI, PetTypeUI, ModalPetDetail>();
    Singleton::Of<LoadResourceService>().AddPreload<Pet::PetConfigData>();
    PlayerService::Register<PetService>(17);
    PlayerSaveLoadService::Slot<PlayerPetCollection>("player_pets");
    ResourceService::SetOwner(ResourceType::pet, [](const ResourceItem& pet) { PlayerService::Of<PetService>().OnEarn(pet.ResourceId, pet.ResourceBigNumber.GetValueInInteger()); });
    RarityService::Register(ResourceType::pet, +[](int id) { return Pet::PetConfigData::Load().GetRarityType(id); });
    Singleton::Of<ItemRandomService>().SetRarityData(ResourceType::pet, [] { return Pet::PetConfigData::Load().GetPetRarityData(); });
    ItemLinkingService::SetItems(ItemLinkingType::pet, []() -> const CollectibleLadder& { return PlayerService::Of<PetService>().Owned(); });
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(NotificationType::pet_enhance, [] { return Dot(PlayerService::Of<PetService>().CanEnhanceAll()); });
    for (int slot = 1; slot <= 5; ++slot)
        dots.SetTest(NotificationService::SlotPlace(NotificationType::pet_slot_1, slot), [slot] {
            return Dot(FeatureGate::IsOpen(static_cast<FeatureType>(static_cast<int>(FeatureType::pet_slot1) + slot - 1)) && PlayerService::Of<PetService>().GetPetInSlot(slot) == -1);
        });
    EffectService::SetSource(EffectSource::PET, []() -> const EffectList& { return PlayerService::Of<PetService>().GetTotalOwnedEffect(); });
}
