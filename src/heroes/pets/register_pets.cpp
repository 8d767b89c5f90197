#include "heroes/pets/register_pets.h"

#include "economy/item_random_service.h"
#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/item_linking_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/pets/pet_views.h"

void RegisterPets(engine::Game& game) {
    game.GetTemplates().Register<PetElement, SheetPetUI, PetTypeUI, ModalPetDetail>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Pet::PetConfigData>();
    PlayerService::Register<PetService>(17);
    PlayerSaveLoadService::Slot<PlayerPetCollection>("player_pets");
    ResourceService::SetOwner(ResourceType::pet,
        [](const ResourceItem& pet) { PlayerService::Of<PetService>().OnEarn(pet.ResourceId, pet.ResourceBigNumber.GetValueInInteger()); });
    KnownIds::Set(ResourceType::pet, [](int id) { return PlayerService::Of<PetService>().Ladder().IsKnown(id); });
    RarityService::Register(
        ResourceType::pet, +[](int id) { return Pet::PetConfigData::Load().GetRarityType(id); });
    Singleton::Of<ItemRandomService>().SetRarityData(ResourceType::pet, [] { return Pet::PetConfigData::Load().GetPetRarityData(); });
    ItemLinkingService::RegisterItems(
        ItemLinkingType::pet, []() -> const CollectibleLadder& { return PlayerService::Of<PetService>().Ladder(); });
    EffectService::SetSource(
        EffectSource::PET, []() -> const EffectList& { return PlayerService::Of<PetService>().GetTotalOwnedEffect(); });
}
