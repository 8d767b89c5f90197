#include "home/mainmenu/sheet_expedition.h"

#include "analytics/trackers.h"
#include "battle/gameplay_mode_controller.h"
#include "foundation/ui/helpers.h"
#include "sidemodes/mine/mine_market.h"
#include "uikit/feature_gate.h"

void ExpeditionItem::Created() {
    enterBtn->onClick = [this] { Enter().Forget(); };
    uiUnlock->onUnlock = [this] { enterBtn->Owner().SetActive(true); };
}

void ExpeditionItem::ReloadData() {
    Owner().SetActive(FeatureGate::HasView(page));
    enterBtn->Owner().SetActive(FeatureGate::IsOpen(featureType));
    uiUnlock->ChangeFeatureType(featureType);
}

// Which tab the page opens with. The mine begins with its recruits, and with its market when there are none left.
static Args FirstTabArgs(ExpeditionType door) {
    if (door != ExpeditionType::mine || !PlayerService::Of<MinerService>().HasAllHeroes()) return {};
    return {static_cast<int>(MineSheetType::MARKET_ITEM)};
}

Task<> ExpeditionItem::Enter() {
    const auto type = expeditionType;
    const std::string name = eventName;
    if (mode != GameplayMode::coming_soon) Singleton::Of<GameplayModeController>().OpenGameplayMode(mode);
    else if (const auto modal = EnumValue<ModalType>(page)) co_await UIService::OpenModalAsync(*modal, FirstTabArgs(type));
    // Lessons are not told when the player opens the mine: none has that as its goal, and the one about the mine only points the way there.
    if (type != ExpeditionType::mine) Pub(nullptr, TutorialMessageId::tutorial_expedition_opened, type);
    FirebaseButtonClickTracker::LogButtonClick("tower", name);
}

Task<> SheetExpedition::Initialize(Args) {
    Extension::SetUp(*scroll, 1);
    return {};
}

Task<> SheetExpedition::WillEnter(Args) {
    for (const auto& door : expeditionItems) door->ReloadData();
    return {};
}

Task<> SheetExpedition::ShowTutorialHand(ExpeditionType expeditionType) {
    constexpr float kScrolling = 0.5f;
    co_await engine::Frames(5, *this);
    for (const auto& door : expeditionItems) {
        if (door->expeditionType != expeditionType) continue;
        ScrollRectService::BringIntoView(*scroll, door->Owner(), kScrolling);
        handTutorial->PointAt(door->enterBtn->Owner(), TutorialHandDirection::left_up);
    }
}
