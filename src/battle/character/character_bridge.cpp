#include "battle/character/character_bridge.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_effect_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_state_controller.h"
#include "battle/character/character_stats_bridge.h"
#include "engine/log.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

// Links the parts with each other. Every template names the CharacterBridge first, so that the other parts find the links when they are
// created.
void CharacterBridge::Created() {
    const auto find = [this]<class Part>(Part*& part) {
        part = Owner().GetBelow<Part>();
        if constexpr (requires { part->CharacterBridge = this; })
            if (part) part->CharacterBridge = this;
    };
    find(CharacterStatsBridge);
    find(CharacterSpineBridge);
    find(CharacterDamageBridge);
    find(CharacterStateController);
    find(CharacterBehaviour);
    find(CharacterEffectBridge);
    if (!CharacterStatsBridge || !CharacterSpineBridge || !CharacterStateController || !CharacterBehaviour) {
        engine::LogError("\"{}\" lacks a part that every fighter needs", Owner().TemplateKey());
        return;
    }
    CharacterStateController->SetCharacterBridge(this);
}

void CharacterBridge::Enabled() {
    _deSpawnAll = Sub(this, MessageId::de_spawn_all_character, [this](const Message&) { DeSpawnCharacter(); });
}

void CharacterBridge::Disabled() {
    ++_lifeId;
    _deSpawnAll.Unsubscribe();
}

void CharacterBridge::ReloadData() {
    CharacterStatsBridge->InitStats();
    CharacterStateController->InitData();
    CharacterBehaviour->InitData();
    if (CharacterDamageBridge) CharacterDamageBridge->InitData();
    if (CharacterEffectBridge) CharacterEffectBridge->RemoveAllEffect();
    CharacterSpineBridge->ApplySceneryLight();
    if (characterType == CharacterType::Player) Pub(this, HeroLifeMessage::Begins, this);
}

void CharacterBridge::DeSpawnCharacter() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
void CharacterBridge::StopAction() { CharacterStateController->characterActions.freeze.value = true; }
void CharacterBridge::SetImmortal(bool isImmortal) {
    if (CharacterDamageBridge) CharacterDamageBridge->SetImmortal(isImmortal);
}
void CharacterBridge::ReloadMoveSpeed(bool passStage) { CharacterStateController->ReloadMoveSpeed(passStage); }

Vec2 CharacterBridge::SeenPosition() const { return stand ? stand->WorldPosition() : Position(); }
Vec2 CharacterBridge::HitPosition() const { return shouldBeHitPos ? shouldBeHitPos->WorldPosition() : Position(); }
Vec2 CharacterBridge::TextPosition() const { return showHealthTxtPos ? showHealthTxtPos->WorldPosition() : Position(); }
