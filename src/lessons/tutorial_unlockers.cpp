#include "lessons/tutorial_unlockers.h"

#include "economy/money_service.h"
#include "foundation/questions.h"
#include "social/quests/quest_service.h"
#include "uikit/unlock_feature_service.h"

namespace {

using Condition = TutorialUnlockConditionValueCsv;

// How a kind of condition for a lesson is checked: when `message` is published, and with `holds`.
struct UnlockRule {
    TutorialUnlockType type;
    MessageId message;  // the message that makes the game check the condition
    bool (*holds)(const Condition& condition);
    // Whether the message can fulfil the condition. Null: every message can.
    bool (*isRelevant)(const Message& message, const Condition& condition) = nullptr;
};

// The conditions with which lessons open.
const UnlockRule kUnlockRules[] = {
    {TutorialUnlockType::main_quest_claimable, MessageId::on_main_quest_update,
        [](const Condition& c) {
            return Asked().currentMainQuestId() == c.targetId && PlayerService::Of<QuestService>().IsCurrentMainQuestClaimable();
        }},
    {TutorialUnlockType::feature_unlocked, MessageId::unlock_feature_has_new_unlocked,
        [](const Condition& c) { return Singleton::Of<UnlockFeatureService>().IsUnlocked(static_cast<FeatureType>(c.targetId)); }},
    {TutorialUnlockType::enough_money, MessageId::money_earn,
        [](const Condition& c) {
            return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(
                static_cast<MoneyType>(c.targetId), BigNumber(UnitType::normal, c.targetValue));
        },
        [](const Message& m, const Condition& c) { return m.As<MoneyMessage>().type == static_cast<MoneyType>(c.targetId); }},
    {TutorialUnlockType::main_quest_claimed, MessageId::on_main_quest_update,
        [](const Condition& c) { return Asked().currentMainQuestId() > c.targetId; }},
    {TutorialUnlockType::completed_tutorial, MessageId::tutorial_completed,
        [](const Condition& c) {
            return PlayerService::Of<TutorialService>().IsTutorialCompleted(static_cast<TutorialFeatureType>(c.targetId));
        }},
};

// Opens a lesson as soon as the condition of its UnlockRule holds.
class RuleUnlocker final : public TutorialUnlocker {
public:
    explicit RuleUnlocker(const UnlockRule& rule) : _rule(rule) {}
    void InitData(TutorialFeatureType tutorialFeatureType, const Condition& condition) override {
        _feature = tutorialFeatureType;
        _condition = condition;
        Subscriptions.push_back(Sub(this, _rule.message, [this](const Message& m) {
            if (!_rule.isRelevant || _rule.isRelevant(m, _condition)) Check();
        }));
        Check();
    }

private:
    void Check() {
        if (IsFinished || !_rule.holds(_condition)) return;
        IsFinished = true;
        PlayerService::Of<TutorialService>().OnTutorialUnlock(_feature, this);
    }
    const UnlockRule& _rule;
    TutorialFeatureType _feature{};
    Condition _condition;  // from the lesson's table: the quest, the amount of money or whatever else _rule checks for
};

}  // namespace

std::unique_ptr<TutorialUnlocker> MakeTutorialUnlocker(TutorialUnlockType type) {
    for (const UnlockRule& rule : kUnlockRules)
        if (rule.type == type) return std::make_unique<RuleUnlocker>(rule);
    return nullptr;
}
