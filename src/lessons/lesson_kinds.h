#pragma once
// The kinds of goals that a lesson can have. A LessonKind describes one: whether the goal is reached already, which messages count towards it, and
// how to show the player what to tap. Goals that open dialogs have a class of their own.
#include <map>
#include <optional>
#include <variant>

#include "engine/game.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_service.h"

// One kind of goal that a lesson can have.
struct LessonKind {
    using Channel = std::variant<MessageId, TutorialMessageId>;
    struct CountedMessage {  // a message that brings the player nearer to the goal
        Channel message;
        bool (*isRelevant)(const Message& message, int target) = nullptr;  // whether the message counts for this target; null: always
    };
    std::optional<int> (*reached)(int target) = nullptr;  // how far the player is when the goal begins; none: its count begins at 0
    std::vector<CountedMessage> countedMessages;          // messages that count one more towards the goal
    bool usesReachedAsCount = false;                      // true: each message sets the count to `reached`'s result; false: adds 1
    bool (*isPossible)(int target) = nullptr;             // whether the player can reach the goal now, e.g. pay what it costs; none: always
    bool (*point)(TutorialUpdater& goal, int target) = nullptr;  // points the hand at what to tap next; false: it is not on the open page
    void (*hide)(int target) = nullptr;                          // hides what `point` has shown
    std::unique_ptr<TutorialUpdater> (*make)() = nullptr;        // makes a goal with a class of its own; the other fields are then unused
};
using LessonKinds = std::map<TutorialType, LessonKind>;

void AddEarlyFeatureKinds(LessonKinds& kinds);      // home screen, gear, skills, pets, summons, dungeons, collections
void AddGrowthKinds(LessonKinds& kinds);            // relics, masks, stars, research, boosters, artifacts
void AddSideModeAndEventKinds(LessonKinds& kinds);  // tower, mine, lands, events

// The page, or part of a page, of the class V that the player sees now; null when there is none.
template <class V>
V* FindVisible() {
    return engine::Game::Current().Interface().GetBelow<V>(false);
}
bool IsAnyModalOpen();
void HideMapHand();  // hides the tutorial's hand on the painted map

// Runs a lesson goal that is described by a LessonKind, without a class of its own.
class LessonKindUpdater : public TutorialUpdater {
public:
    explicit LessonKindUpdater(const LessonKind& kind) : _kind(kind) {}
    void RegisterEvents() override;
    void TriggerAfterInitData() override;
    void RecheckProgress() override;
    bool IsPossible() override { return !_kind.isPossible || _kind.isPossible(TutorialData.targetId); }
    bool TriggerCondition() override { return _kind.point && _kind.point(*this, TutorialData.targetId); }
    void TriggerAfterFinish() override {
        if (_kind.hide) _kind.hide(TutorialData.targetId);
    }

private:
    const LessonKind& _kind;
};

// Base of lesson goals that open dialogs. A dialog stays open until it is tapped, even if its goal has ended; its callback is then dropped.
class DialogUpdater : public TutorialUpdater {
public:
    void RegisterEvents() override {}
    void TriggerAfterInitData() override {}
    bool TriggerCondition() override { return false; }
    void TriggerAfterFinish() override {}

protected:
    // Shows the sentence with this translation key. `then` runs when the player has tapped the sentence away.
    void ShowDialog(std::string_view key, BoardPosition position, Action then = {}, float backgroundAlpha = 0);
    void ShowDialogOnce(bool& isShown, std::string_view key, BoardPosition position, Action then = {}, float backgroundAlpha = 0) {
        if (!std::exchange(isShown, true)) ShowDialog(key, position, std::move(then), backgroundAlpha);
    }
    std::weak_ptr<bool> Life() const { return _life; }  // expires together with the goal

private:
    const std::shared_ptr<bool> _life = std::make_shared<bool>();
};

// A kind of lesson goal that is run by the class T, which is derived from DialogUpdater.
template <class T>
LessonKind MakeDialogKind() {
    return {.make = []() -> std::unique_ptr<TutorialUpdater> { return std::make_unique<T>(); }};
}
