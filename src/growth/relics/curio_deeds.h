#pragma once
// Deeds: the skills of relics and artifacts that act at certain moments of a fight. Things with a passive skill have no deed.
#include "battle/character/character_effect_bridge.h"
#include "economy/effect_service.h"
#include "engine/draw/atlas.h"
#include "growth/relics/curio_config.h"

// Runs the skill of one equipped relic or artifact while its trigger holds (see CurioTrigger). A new object is made each time that the trigger
// begins to hold.
class CurioDeed {
public:
    static std::unique_ptr<CurioDeed> Make(CurioDeedType type);  // null for CurioDeedType::none
    virtual ~CurioDeed() { StopListening(); }
    void InitData(const CurioSkillCsv& skillData, EffectGiver giver, int level, const engine::Sprite* picture);
    void SetLevel(int level);
    void Dispose();
    void OnUpdate(float dt);         // dt: seconds of game time
    virtual void OnEnterStatus() {}  // run when the deed begins

protected:
    virtual void OnExitStatus() {}   // run when the deed ends
    virtual void OnLevelChange() {}  // run when the level of the curio that does the deed has changed
    virtual void TriggerSkill() {}   // casts the skill or gives its effects to the hero; run at each update while Duration is 0

    static CharacterBridge* Hero();                                            // the hero who fights now; null between two game modes
    float GetSkillValue() const { return _skillData->GetSkillValue(_level); }  // a share or seconds, as the deed needs
    bool UseSkill();         // casts the skill named in the table, without its cooldown; false when it finds no target
    bool ActivateEffects();  // gives the effects to the hero; false when no hero fights
    void RemoveEffects();
    void ShowPicture();  // shows the thing's picture above the hero, so that the player sees where the help comes from
    template <class E>
    void Listen(E message, Messenger::Callback callback) {
        _subscriptions.push_back(Sub(this, message, std::move(callback)));
    }
    // Calls `then` at each of these messages. They tell that a new fight or a new wave of foes begins.
    void ListenForNewWave(std::span<const MessageId> messages, const std::function<void()>& then);

    float Duration = 0;  // seconds until TriggerSkill() runs

private:
    void StopListening();
    const CurioSkillCsv* _skillData = nullptr;
    EffectGiver _giver{};  // the relic or artifact, under which its effects run on the hero
    int _level = 1;
    const engine::Sprite* _picture = nullptr;  // of the relic or artifact, for ShowPicture
    std::vector<ISubscription> _subscriptions;
};

// Casts a skill at a fixed interval.
class IntervalCastDeed final : public CurioDeed {
public:
    void OnEnterStatus() override { Duration = GetSkillValue(); }

protected:
    void TriggerSkill() override {
        if (UseSkill()) Duration = GetSkillValue();
    }
};

// Casts a skill once in each wave, as soon as the skill has a target.
class WaveCastDeed final : public CurioDeed {
public:
    void OnEnterStatus() override;

protected:
    void TriggerSkill() override {
        if (_canUse && UseSkill()) _canUse = false;
    }

private:
    bool _canUse = true;  // false once the skill has been cast in this wave
};

// Gives a relic's or artifact's effects to the hero while its trigger holds, and again whenever the hero comes back to life.
class PermanentEffectDeed final : public CurioDeed {
public:
    void OnEnterStatus() override;

protected:
    void OnExitStatus() override { RemoveEffects(); }
    void OnLevelChange() override { ActivateEffects(); }
};

// Gives its effects to the hero once in each wave, when his health falls below a share.
class LowHealthEffectDeed final : public CurioDeed {
public:
    void OnEnterStatus() override;

private:
    bool _canUse = true;  // false once the hero has got the effects in this wave
};

// Gives its effects to the hero from some seconds after the start of a wave until its end.
class DelayedEffectDeed final : public CurioDeed {
public:
    void OnEnterStatus() override;

protected:
    void OnExitStatus() override { Reset(); }
    void OnLevelChange() override {
        if (_didUse) ActivateEffects();
    }
    void TriggerSkill() override;

private:
    void Reset();
    bool _didUse = false;  // whether the hero has got the effects in this wave
};

// The icon of a relic or artifact whose skill has just acted. It stays above the hero's head for a moment, and moves with him.
class CurioPicture : public engine::Component {
public:
    engine::Ref<engine::Image> icon;
    engine::Vec2 above;  // the picture's offset from the hero's position
    DESCRIBE(CurioPicture, icon, above)
    void Show(const engine::Sprite* picture, CharacterBridge* hero);

protected:
    void LateFrame(float seconds) override;

private:
    engine::Ref<engine::Object> _hero;
};
