#include "events/giant/league_views.h"
#include "events/modal_events.h"
#include "lessons/lesson_kinds.h"
#include "sidemodes/mine/modal_mine.h"
#include "sidemodes/tower/modal_mini_game.h"

namespace {

template <ModalType modal>
bool IsModal(const Message& message, int) { return message.As<ModalType>() == modal; }

// Two whispers, each with the hand on what it speaks of.
class TutorialMineInstructionUpdater final : public Talker {
    bool _claimCrystalTutorial = false, _useCrystalTutorial = false, _isSaying = false;
    bool TriggerCondition() override {
        auto* mine = Seen<ModalMine>();
        if (!mine || IsComplete()) return false;
        const bool isFirst = !_claimCrystalTutorial;
        isFirst ? mine->ShowTutorialClaim() : mine->ShowTutorialUseCrystal();
        if (std::exchange(_isSaying, true)) return true;
        Say(isFirst ? "tutorial_mine_play_dialog" : "tutorial_mine_shop_dialog", isFirst ? BoardPosition::middle : BoardPosition::top, [this, isFirst] {
            _isSaying = false;
            (isFirst ? _claimCrystalTutorial : _useCrystalTutorial) = true;
            if (_useCrystalTutorial) UpdateProgress(1);
        });
        return true;
    }
    void TriggerAfterFinish() override { if (auto* mine = Seen<ModalMine>()) mine->HideTutorialHand(); }
};

// A whisper beside the stall, which is where the candy goes.
class TutorialAngryGiantEnterShop final : public Talker {
    bool _isSaid = false;
    void RegisterEvents() override {
        Listen(TutorialMessageId::tutorial_modal_opened, [this](const Message& m) { if (m.As<ModalType>() == ModalType::modal_event_angry_giant_shop) UpdateProgress(1); });
    }
    bool IsPossible() override { return EventService::IsEventOpen(EventType::event_angry_giant); }
    bool TriggerCondition() override {
        auto* league = Seen<ModalEventAngryGiantMain>();
        if (!league || IsComplete()) return false;
        league->ShowTutorialHandShop();
        SayOnce(_isSaid, "tutorial_angry_giant_shop_dialog", BoardPosition::bottom);
        return true;
    }
    void TriggerAfterFinish() override { if (auto* league = Seen<ModalEventAngryGiantMain>()) league->HideTutorialHand(); }
};

}  // namespace

void AddOutsideKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using L = TutorialMessageId;
    kinds[T::show_torch_tutorial] = {.reached = [](int) -> std::optional<int> { return Seen<ModalMiniGame>() != nullptr; }, .goals = {{L::tutorial_modal_opened, IsModal<ModalType::modal_mini_game>}}};  // it explains itself
    kinds[T::mine_instruction] = TalksAs<TutorialMineInstructionUpdater>();
    kinds[T::angry_giant_enter_battle] = {.goals = {{L::event_angry_giant_battle_entered}},
                                          .isPossible = [](int) {
                                              auto& league = PlayerService::Of<EventAngryGiantService>();
                                              return league.IsOpen() && (league.CountKeys() > 0 || league.CanWatchAdToGetKey());
                                          },
                                          .point = [](TutorialUpdater&, int) { auto* league = Seen<ModalEventAngryGiantMain>(); return league && (league->ShowTutorialHandBattle(), true); },
                                          .hide = [](int) { if (auto* league = Seen<ModalEventAngryGiantMain>()) league->HideTutorialHand(); }};
    kinds[T::angry_giant_enter_shop] = TalksAs<TutorialAngryGiantEnterShop>();
    kinds[T::open_event] = {.point = [](TutorialUpdater&, int event) { auto* board = Seen<ModalEvents>(); return board && (board->ShowTutorialHand(static_cast<EventType>(event)), true); },
                            .hide = [](int) { if (auto* board = Seen<ModalEvents>()) board->HideTutorialHand(); }};
}
