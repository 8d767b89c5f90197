#include "home/mainmenu/screen_main_menu.h"

#include <cmath>

#include "analytics/trackers.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/idle/idle_reward_service.h"
#include "foundation/logic_code.h"
#include "foundation/singleton.h"
#include "foundation/utility_game.h"
#include "home/mainmenu/side_buttons.h"
#include "social/diary/diary_service.h"
#include "social/leaderboard/leaderboard_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_observer.h"

extern const ModalType modal_roulette, modal_membership, modal_linking, modal_daily_quest, modal_diary, modal_events, modal_booster,
    modal_leaderboard, modal_idle_rewards;

// A button beside the stage: the feature that has to be open for it, the page that it opens, and its name in the reports.
struct ScreenMainMenu::SideButton {
    Button& button;
    FeatureType feature;
    ModalType modal;
    const char* logName;
    bool needsNetwork = false;
};

std::vector<ScreenMainMenu::SideButton> ScreenMainMenu::SideButtons() {
    return {
        {*rouletteBtn, FeatureType::roulette, modal_roulette, "roulette"},
        {*membershipBtn, FeatureType::membership, modal_membership, "membership"},
        {*itemLinkingBtn, FeatureType::item_linking, modal_linking, "item_linking"},
        {*dailyQuestBtn, FeatureType::daily_quest, modal_daily_quest, "daily_quest"},
        {*diaryBtn, FeatureType::diary, modal_diary, "diary"},
        {*eventsBtn, FeatureType::events, modal_events, "events", true},
        {*boosterBtn, FeatureType::booster, modal_booster, "booster"},
        {*leaderboardBtn, FeatureType::leader_board, modal_leaderboard, "leaderboard"},
    };
}

ScreenMainMenu* ScreenMainMenu::FindOpen() { return engine::Game::Current().Interface().GetBelow<ScreenMainMenu>(); }

// In the campaign the back key closes the open tab, and does nothing while one opens or closes. In the world land it returns to the
// campaign. In a dungeon it does nothing: only the dungeon's own button leaves it.
bool ScreenMainMenu::HandleBackKey() {
    auto& modes = Singleton::Of<GameplayModeController>();
    const ManagerModeBase* mode = modes.currentModeActive;
    ScreenMainMenu* screen = FindOpen();
    if (mode && mode->gameplayMode == GameplayMode::campaign)
        return screen && (screen->_sheetMainMenuController->sheetContainer->IsInTransition() || screen->CloseAllSheet());
    if (mode && mode->gameplayMode == GameplayMode::world_land) modes.OpenGameplayMode(GameplayMode::campaign);
    return mode || screen;  // true between two modes, too; false until the home screen exists
}

void ScreenMainMenu::Created() {
    idleRewardBtn->onClick = [this] { OnClickIdleRewardBtn(); };
    firstAdBtn->onClick = [] {
        UIService::OpenActivityAsync(std::string(EnumName(ActivityType::activity_first_ad_bonus)), false).Forget();
    };
    for (const SideButton& side : SideButtons())
        side.button.onClick = [this, feature = side.feature, modal = side.modal, name = side.logName, needsNetwork = side.needsNetwork] {
            if (!FeatureGate::CheckOpen(feature)) return;
            if (feature == FeatureType::leader_board) return void(LeaderboardService::Enter());
            if (needsNetwork && !UtilityGame::CheckInternetConnection())
                return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NEED_CONNECT_INTERNET));
            UIService::OpenModal(modal);
            FirebaseButtonClickTracker::LogButtonClick("main_menu", name);
            Pub(this, TutorialMessageId::main_menu_function_opened, feature);
        };
}

Task<> ScreenMainMenu::Initialize(Args) {
    std::vector<Task<>> steps;
    steps.push_back(_sheetMainMenuController->InitializeAsync());
    steps.push_back(ShowActivityHubMainMenu());
    steps.push_back(InitRows());
    co_await engine::All(std::move(steps));
    _levelProgressUi->Initialize();
    _powerUI->Initialize();
    InitializeUI().Forget();
    Subscribe();
    OnNewFeatureUnlocked();
    SetFirstAdBonusButton();
}

Task<> ScreenMainMenu::ShowActivityHubMainMenu() {
    co_await UIService::ShowActivityHubMainMenu(false);
    UIService::OpenActivityAsync(ActivityType::activity_expand_setting, false, UiConstant::ActivitiesNotification).Forget();
}

Task<> ScreenMainMenu::InitializeUI() {
    _activityContainer->Show({std::string(EnumName(ActivityType::activity_movable_ads)), false}, {});
    if (FeatureGate::HasView(EnumName(ActivityType::activity_toast_power)))
        co_await UIService::OpenActivityAsync(ActivityType::activity_toast_power, false, UiConstant::ActivitiesNotification);
    co_await UIService::OpenActivityAsync(ActivityType::activity_gold_drop, false, UiConstant::ActivitiesHub);
}

Task<> ScreenMainMenu::InitRows() {
    const std::vector<StatRowModel*> models = PlayerService::Of<PlayerStatsService>().GetSortedStatRowModels();
    for (size_t i = 0; i < models.size() && i < _statRowElements.size(); ++i) co_await _statRowElements[i]->Initialize(models[i]);
}

void ScreenMainMenu::Subscribe() {
    Sub(this, MessageId::campaign_fight_boss, [this](const Message& m) { ShowBossFight(m.As<FightBossMessage>()); });
    Sub(this, MessageId::campaign_cancel_fight_boss, [this](const Message& m) {
        const std::string_view key = EnumName(ActivityType::activity_boss_fight);
        // Asks first whether the view is still there, as it may have closed by itself.
        if (ViewRef<Activity> shown; _activityContainer->TryGet(key, shown)) _activityContainer->Hide(std::string(key), m.As<bool>());
    });
    Sub(this, MessageId::player_stat_reach_max_level, [this](const Message&) { InitRows().Forget(); });
    Sub(this, MessageId::close_all_main_menu_sheet, [this](const Message&) { CloseAllSheet(); });
    Sub(this, MessageId::go_to_main_menu_sheet, [this](const Message& m) {
        const auto& target = m.As<GotoMainMenuSheet>();
        _sheetMainMenuController->GoToSheet(target.SheetType, target.TargetId).Forget();
    });
    Sub(this, MessageId::go_to_shop_sheet,
        [this](const Message& m) { _sheetMainMenuController->GoToShopSheet(m.As<GoToShopMessage>()).Forget(); });
    for (const MessageId id : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change})
        Sub(this, id, [this](const Message&) { OnNewFeatureUnlocked(); });
    for (const MessageId id : {MessageId::claim_first_ad_bonus, MessageId::on_earn_hero})
        Sub(this, id, [this](const Message&) { SetFirstAdBonusButton(); });
    Sub(this, MessageId::on_open_diary, [this](const Message&) { diaryBtn->Owner().SetActive(true); });  // CanOpenDiary is not true yet
    Sub(this, MessageId::on_update_diary,
        [this](const Message& m) { diaryBtn->Owner().SetActive(m.As<bool>() && PlayerService::Of<DiaryService>().CanOpenDiary()); });
    Sub(this, MessageId::turn_off_hub_ui, [this](const Message&) { hubUI->SetActive(false); });
}

void ScreenMainMenu::ShowBossFight(const FightBossMessage& message) {
    _activityContainer->Show({std::string(EnumName(ActivityType::activity_boss_fight)), false}, {message.HeroType, message.EnemyType});
}

// ---------------------------------------------------------------- the buttons beside the stage

void ScreenMainMenu::OnNewFeatureUnlocked() {
    for (const SideButton& side : SideButtons())
        side.button.Owner().SetActive(FeatureGate::IsOpen(side.feature) && FeatureGate::HasView(EnumName(side.modal)));
    // The diary's button is not in SideButtons, because the diary is open for thirty days only.
    diaryBtn->Owner().SetActive(PlayerService::Of<DiaryService>().CanOpenDiary());
}

void ScreenMainMenu::SetFirstAdBonusButton() { firstAdBtn->Owner().SetActive(!PlayerService::Of<AdsService>().IsClaimFirstAdBonus()); }

void ScreenMainMenu::OnClickIdleRewardBtn() {
    // While another page opens, the chest's would be refused: the chest stays until it can be opened.
    if (const auto* modals = ModalContainer::TryFind(UiConstant::Modals); modals && modals->IsInTransition()) return;
    _hasChestNews = false;
    idleRewardBtn->Owner().SetActive(false);
    UIService::OpenModal(modal_idle_rewards);
    FirebaseButtonClickTracker::LogButtonClick("main_menu", "idle_reward");
    Pub(this, TutorialMessageId::main_menu_function_opened, FeatureType::idle_reward);
}

void ScreenMainMenu::Enabled() {
    CountTime().Forget();
    WobbleChest().Forget();
}

bool ScreenMainMenu::ShouldChestWobble() const {
    auto& idle = PlayerService::Of<IdleRewardService>();
    return idleRewardBtn->Owner().ActiveSelf() && (_hasChestNews || idle.GetCurrentIdleTime() >= idle.GetIdleTimeMax());
}

Task<> ScreenMainMenu::WobbleChest() {
    for (;;) {
        co_await engine::Delay(engine::Scaled{2.5}, *this);
        if (!ShouldChestWobble()) continue;
        Object& chest = *idleRewardBtn->Owner().Find("icon");
        engine::Animate(chest, 0, 1, engine::Scaled{0.7}, [&chest](float t) { chest.SetRotation(14 * (1 - t) * std::sin(18.85f * t)); },
            {.ease = engine::EaseType::Linear});
    }
}

// Updates the idle chest's button while the screen is there. If the chest has filled by more than kAway seconds since the last look, the
// player was away: the game was closed, in the background or asleep with its machine.
Task<> ScreenMainMenu::CountTime() {
    constexpr double kAway = 300;
    for (;;) {
        auto& idle = PlayerService::Of<IdleRewardService>();
        const double seen = std::exchange(_lastChestTime, idle.GetCurrentIdleTime());
        _hasChestNews = _hasChestNews || _lastChestTime > seen + kAway;
        idleRewardBtn->Owner().SetActive(idle.IsCanActiveIdleReward());
        ShowDot(*idleRewardBtn->Owner().Find("_noti"), ShouldChestWobble() ? ShowNotificationType::dot : ShowNotificationType::none);
        co_await engine::Delay(engine::Scaled{IDLE_TIME_CHECK}, *this);
    }
}

// ---------------------------------------------------------------- for the lessons

Task<> ScreenMainMenu::ShowTutorialEnhanceStat(EnhanceStatType statType, float timeOff) {
    for (const auto& row : _statRowElements) {
        if (row->EnhanceStatType() != statType) continue;
        UtilityGame::ScrollToCenter(*statScroll, row->Owner());
        tutorialHandForEnhanceStat->PointAt(row->TutorialPlace(), TutorialHandDirection::left_up, statScroll->_content);
    }
    _statHandLife.Restart();
    if (timeOff <= 0) co_return;
    co_await engine::Delay(engine::Scaled{timeOff}, _statHandLife);
    HideTutorialEnhanceStat();
}

Task<> ScreenMainMenu::ShowTutorialOpenFunction(FeatureType featureType) {
    co_await engine::Frames(5, *this);
    const bool isEvents = featureType == FeatureType::events, isBooster = featureType == FeatureType::booster;
    if (!isEvents && !isBooster && featureType != FeatureType::item_linking) co_return;
    Object& button = (isEvents ? eventsBtn : isBooster ? boosterBtn : itemLinkingBtn)->Owner();
    const auto* sides = hubUI->Get<::SideButtons>();
    handTutorial->PointAt(
        sides ? sides->WayTo(button) : button, isEvents ? TutorialHandDirection::left_down : TutorialHandDirection::left_up);
}
