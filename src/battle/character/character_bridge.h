#pragma once
// A fighter: the hero, a foe or a pet. One object from a template. The CharacterBridge at its root gives access to its six parts. Fighters
// come from the pool and go back to it. An object keeps its id, which all battle messages carry, in all its lives.
//
//   CharacterBridge* enemy = GamePlayHelper::SpawnEnemy({12, 0}, EnemyType::e1);
//   enemy->ReloadData();                                   // fresh for a new life
//   enemy->CharacterStatsBridge->GetCurrentHealth()
#include "battle/enemy/enemy_type.h"
#include "foundation/messages.h"

class CharacterBehaviour;
class CharacterDamageBridge;
class CharacterEffectBridge;
class CharacterSpineBridge;
class CharacterStateController;
class CharacterStatsBridge;

using engine::Object, engine::Ref, engine::Vec2;

ENUM(CharacterType, Player, Enemy, Pet)

// A fighter on the stage: the hero, a foe or a pet. Gives access to the components that handle the fighter's stats, look, states, damage and
// effects.
class CharacterBridge : public engine::Component {
public:
    // Set in the template: which hero, foe or pet this is. Only the field that fits characterType counts.
    ::CharacterType characterType = CharacterType::Enemy;
    int32_t heroId = 0;
    ::EnemyType enemyType = EnemyType::e1;
    int32_t petId = 0;
    Ref<Object> showHealthTxtPos;  // where damage numbers appear
    Ref<Object> shouldBeHitPos;    // the point at which shots at this fighter aim
    Ref<Object> stand;             // holds the visible parts of a fighter who is drawn at another place than his Position()
    DESCRIBE(CharacterBridge, characterType, heroId, enemyType, petId, (showHealthTxtPos, Optional), (shouldBeHitPos, Optional),
        (stand, Optional))

    // The parts, set when the object is created. The last two are null for a fighter who cannot be hit or takes no effects.
    ::CharacterStatsBridge* CharacterStatsBridge = nullptr;
    ::CharacterSpineBridge* CharacterSpineBridge = nullptr;
    ::CharacterStateController* CharacterStateController = nullptr;
    ::CharacterBehaviour* CharacterBehaviour = nullptr;
    ::CharacterDamageBridge* CharacterDamageBridge = nullptr;
    ::CharacterEffectBridge* CharacterEffectBridge = nullptr;

    // Each returns one of the parts above as its derived class T, or null when the part is of another class.
    template <class T>
    T* GetCharacterStatsBridge() const {
        return dynamic_cast<T*>(CharacterStatsBridge);
    }
    template <class T>
    T* GetCharacterSpineBridge() const {
        return dynamic_cast<T*>(CharacterSpineBridge);
    }
    template <class T>
    T* GetCharacterBehaviour() const {
        return dynamic_cast<T*>(CharacterBehaviour);
    }
    template <class T>
    T* GetCharacterDamageBridge() const {  // the component that takes the hits on this fighter
        return dynamic_cast<T*>(CharacterDamageBridge);
    }

    void ReloadData();        // begins a new life: resets stats, state, behaviour and effects
    void DeSpawnCharacter();  // back to the pool
    void StopAction();        // freezes the fighter from the next step on, until his next life
    void SetImmortal(bool isImmortal);
    void ReloadMoveSpeed(bool passStage);  // works the speed out anew; passStage: the hero walks to the next wave, twice as fast

    Vec2 Position() const { return Owner().Position(); }  // distances between fighters are measured from here
    Vec2 SeenPosition() const;                            // where the fighter's feet are drawn: explosions and effects on him appear there
    Vec2 HitPosition() const;                             // the point at which shots at this fighter aim
    Vec2 TextPosition() const;                            // where damage numbers appear
    int CurrentLifeId() const { return _lifeId; }         // changes when the object leaves the stage: it may then return as another fighter

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    ISubscription _deSpawnAll;
    int _lifeId = 1;  // grows each time the object leaves the stage, as it may return as another fighter
};

// Published whenever the hero begins a new life, in which he has no effects yet. The message carries his CharacterBridge*. Features that
// give the hero lasting effects add them again:
//
//   Sub(this, HeroLifeMessage::Begins, [this](const Message& m) {
//       m.As<CharacterBridge*>()->CharacterEffectBridge->AddEffects(_cards, {EffectGiver::Run, 1});
//   });
enum class HeroLifeMessage { Begins };

// Refers to a fighter in one of its lives: empty once the fighter has gone back to the pool, even if the same object fights again. Shots
// remember their targets this way.
class CharacterRef {
public:
    CharacterRef() = default;
    CharacterRef(std::nullptr_t) {}
    CharacterRef(CharacterBridge* character) : _character(character), _lifeId(character ? character->CurrentLifeId() : 0) {}
    CharacterBridge* Get() const {
        CharacterBridge* there = _character.Get();
        return there && there->CurrentLifeId() == _lifeId ? there : nullptr;
    }
    CharacterBridge* operator->() const { return Get(); }
    operator CharacterBridge*() const { return Get(); }
    bool WasSet() const { return _lifeId != 0; }  // whether it has ever referred to a fighter, even if he has left the stage since
    // The fighter's object, even if the fighter has left the stage since. By then the object may stand for another fighter.
    CharacterBridge* GetEvenIfLifeIsOver() const { return _character; }

private:
    Ref<CharacterBridge> _character;
    int _lifeId = 0;
};
