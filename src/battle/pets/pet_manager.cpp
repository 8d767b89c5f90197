#include "battle/pets/pet_manager.h"

#include "battle/character/character_spine_bridge.h"
#include "battle/game_play_helper.h"
#include "battle/manager_mode_base.h"
#include "battle/pets/pet_bridges.h"
#include "heroes/pets/pet_service.h"

void PetHolder::SetPet(CharacterBridge* pet) {
    petHolding = pet;
    if (!pet) return;
    auto& mind = *pet->GetCharacterBehaviour<PetBehaviour>();
    mind.reaction = reaction;
    Object* aloft = mind.aloft;
    _isFlyer = aloft;
    _place = aloft ? Vec2{inTheAir.x, 0} : Owner().Position();
    if (aloft) aloft->JumpTo({0, inTheAir.y});
    pet->Owner().order = Owner().order;
    pet->ReloadData();
}

void PetHolder::RemovePet() {
    if (CharacterBridge* pet = petHolding) pet->DeSpawnCharacter();
    petHolding = nullptr;
}

void PetHolder::MoveBesideHero(Vec2 hero, float wings) {
    constexpr float kStep = 1;  // units; a pet that is farther from its place is put there at once
    CharacterBridge* pet = petHolding;
    if (!pet) return;
    const Vec2 place = hero + _place - Vec2{_isFlyer ? wings : 0, 0};
    if ((place - pet->Position()).Length() > kStep) pet->Owner().JumpTo(place);
    else pet->Owner().SetPosition(place);
}

// ---------------------------------------------------------------- the pets of all sockets

void PetManager::Created() {
    const auto onSocketChange = [this](const Message& message) {
        if (IsActive()) SpawnPet(message.As<int>());
    };
    Sub(this, MessageId::pet_equipped, onSocketChange);
    Sub(this, MessageId::pet_un_equipped, onSocketChange);
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) {
        if (IsActive()) Enabled();  // another saved game was chosen, which may have other pets in the sockets
    });
    Sub(this, HeroLifeMessage::Begins, [this](const Message&) {  // the scenery, and with it the light, may have changed
        for (const auto& holder : petHolders)
            if (CharacterBridge* pet = holder->Pet()) pet->CharacterSpineBridge->ApplySceneryLight();
    });
}

void PetManager::Enabled() {
    for (const auto& holder : petHolders) SpawnPet(holder->slot);
}

void PetManager::Disabled() {
    if (!GetGame().World().IsActive()) return;  // the whole world is being removed
    for (const auto& holder : petHolders) holder->RemovePet();
}

void PetManager::SpawnPet(int slot) {
    const int petId = PlayerService::Of<PetService>().GetPetInSlot(slot);
    for (const auto& holder : petHolders) {
        if (holder->slot != slot) continue;
        holder->RemovePet();
        if (petId != PetConstant::PET_NONE) holder->SetPet(GamePlayHelper::SpawnPet(holder->Owner().WorldPosition(), petId));
    }
}

void PetManager::Frame(float) {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    const bool isHeroThere = mode && mode->Player && mode->Player->IsActive();
    for (const auto& holder : petHolders) {
        if (CharacterBridge* pet = holder->Pet()) pet->Owner().alpha = isHeroThere ? 1 : 0;  // pets are visible only together with the hero
        if (isHeroThere) holder->MoveBesideHero(mode->Player->Position(), mode->Player->heroId == wingedHero ? wings : 0);
    }
}
