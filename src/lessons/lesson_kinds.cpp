#include "lessons/lesson_kinds.h"

#include "foundation/localize_service.h"
#include "sidemodes/land/screen_world_land.h"

bool IsAnyModalOpen() { return UIService::GetModalCountActive(UiConstant::Modals) > 0; }
void HideMapHand() {
    if (auto* map = FindVisible<ScreenWorldLand>()) map->HideTutorial();
}

void LessonKindUpdater::RegisterEvents() {
    for (const LessonKind::CountedMessage& counted : _kind.countedMessages) {
        const auto heard = [this, &counted](const Message& message) {
            if (counted.isRelevant && !counted.isRelevant(message, TutorialData.targetId)) return;
            if (_kind.usesReachedAsCount) UpdateProgressCustom(_kind.reached(TutorialData.targetId).value_or(TutorialProgress));
            else UpdateProgress(1);
        };
        std::visit([&](auto channel) { Listen(channel, heard); }, counted.message);
    }
}

void LessonKindUpdater::TriggerAfterInitData() {
    if (_kind.reached)
        if (const auto reached = _kind.reached(TutorialData.targetId)) UpdateProgressCustom(*reached);
}

// Raises the goal's progress to what LessonKind::reached returns now, but never lowers it.
void LessonKindUpdater::RecheckProgress() {
    if (_kind.reached && _kind.reached(TutorialData.targetId).value_or(0) > TutorialProgress) TriggerAfterInitData();
}

void DialogUpdater::ShowDialog(std::string_view key, BoardPosition position, Action then, float backgroundAlpha) {
    TutorialHelper::ShowTutorialDialog(
        LocalizeService::GetLocalizedString(key),
        [then = std::move(then), life = std::weak_ptr<bool>(_life)] {
            if (then && !life.expired()) then();
            PlayerService::Of<TutorialService>().UpdateHandSoon();
        },
        backgroundAlpha, position);
}
