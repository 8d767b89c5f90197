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

}  // namespace

void AddOutsideKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using L = TutorialMessageId;
    kinds[T::show_torch_tutorial] = {.reached = [](int) -> std::optional<int> { return Seen<ModalMiniGame>() != nullptr; }, .goals = {{L::tutorial_modal_opened, IsModal<ModalType::modal_mini_game>}}};  // it explains itself
    kinds[T::mine_instruction] = TalksAs<TutorialMineInstructionUpdater>();
    kinds[T::open_event] = {.point = [](TutorialUpdater&, int event) { auto* board = Seen<ModalEvents>(); return board && (board->ShowTutorialHand(static_cast<EventType>(event)), true); },
                            .hide = [](int) { if (auto* board = Seen<ModalEvents>()) board->HideTutorialHand(); }};
}
