#pragma once
// What relics and artifacts do in a fight themselves. Most are only bonuses and have no deed.
#include "battle/character/character_effect_bridge.h"
#include "economy/effect_service.h"
#include "engine/draw/atlas.h"
#include "growth/relics/curio_config.h"

// One deed, for as long as its thing is awake. Another one is made when it wakes again.
class CurioDeed {
public:
    static std::unique_ptr<CurioDeed> Make(CurioDeedType type);  // null for none
    virtual ~CurioDeed() { StopListening(); }
    void InitData(const CurioSkillCsv& skillData, EffectGiver giver, int level, const engine::Sprite* picture);
    void SetLevel(int level);
    void Dispose();
    void OnUpdate(float dt);  // game time
    virtual void OnEnterStatus() {}

protected:
    virtual void OnExitStatus() {}
    virtual void OnLevelChange() {}
    virtual void TriggerSkill() {}  // at every tick, unless it sets a Duration

    static CharacterBridge* Hero();  // who fights now; none between two modes
    float GetSkillValue() const { return _skillData->GetSkillValue(_level); }
    bool UseSkill();         // the skill that its row names, for free; false when there is nobody to be used on
    bool ActivateEffects();  // on the hero; false without one
    void RemoveEffects();
    void ShowPicture();  // over the hero, so that nobody takes it for a skill of his own
    template <class E>
    void Listen(E message, Messenger::Callback callback) {
        _subscriptions.push_back(Sub(this, message, std::move(callback)));
    }
    void AtNewWave(std::span<const MessageId> messages, const std::function<void()>& then);

    float Duration = 0;  // seconds until TriggerSkill

private:
    void StopListening();
    const CurioSkillCsv* _skillData = nullptr;
    EffectGiver _giver{};
    int _level = 1;
    const engine::Sprite* _picture = nullptr;
    std::vector<ISubscription> _subscriptions;
};

// Casts a skill, again and again.
class CastsAtInterval final : public CurioDeed {
public:
    void OnEnterStatus() override { Duration = GetSkillValue(); }

protected:
    void TriggerSkill() override {
        if (UseSkill()) Duration = GetSkillValue();
    }
};

// Casts a skill once in each wave, as soon as there is a foe for it.
class CastsOnceAWave final : public CurioDeed {
public:
    void OnEnterStatus() override;

protected:
    void TriggerSkill() override {
        if (_canUse && UseSkill()) _canUse = false;
    }

private:
    bool _canUse = true;
};

// Gives its effects to the hero as long as it is awake, and again whenever he begins a new life.
class HelpsAlways final : public CurioDeed {
public:
    void OnEnterStatus() override;

protected:
    void OnExitStatus() override { RemoveEffects(); }
    void OnLevelChange() override { ActivateEffects(); }
};

// Helps the hero once in a wave, when he has little health left.
class HelpsInNeed final : public CurioDeed {
public:
    void OnEnterStatus() override;

private:
    bool _canUse = true;
};

// Helps from some seconds after the beginning of a wave on until its end.
class HelpsLater final : public CurioDeed {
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
    bool _didUse = false;
};

// The picture of the thing whose deed has just worked. It follows above the hero's head for a moment.
class CurioPicture : public engine::Component {
public:
    engine::Ref<engine::Image> icon;
    engine::Vec2 above;
    DESCRIBE(CurioPicture, icon, above)
    void Show(const engine::Sprite* picture, CharacterBridge* hero);

protected:
    void LateFrame(float seconds) override;

private:
    engine::Ref<engine::Object> _hero;
};
