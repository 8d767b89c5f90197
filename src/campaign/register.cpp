#include "campaign/register.h"

#include "analytics/analytics.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_config_data.h"
#include "campaign/campaign_helper.h"
#include "campaign/campaign_service.h"
#include "campaign/hud/box_garlands.h"
#include "campaign/hud/campaign_level_progress_ui.h"
#include "campaign/hud/gold_drop.h"
#include "campaign/hud/idle_reward_views.h"
#include "campaign/hud/result_activities.h"
#include "campaign/idle/idle_reward_service.h"
#include "campaign/manager_mode_campaign.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "start/start_game.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_service.h"
#include "uikit/turns.h"

void RegisterCampaign(engine::Game& game) {
    game.GetTemplates()
        .Register<ManagerModeCampaign, CloudTransitionEffect, GoldDropFly, UIActivityGoldDrop, BoxGarlands, CampaignLevelProgressUi,
            UIBossHealth, UIInGameTimeCount, ActivityBossFight, ActivityCampaignWin, ActivityCampaignDefeated, ActivityCampaignLose,
            ModalIdleRewards, ModalIdleRewardExtraRewards>();

    PlayerService::Register<CampaignService>(6);
    PlayerService::Register<IdleRewardService>(18);

    Analytics::SetUserProperty("max_stage", [] {
        const auto campaign = PlayerSaveLoadService::Slot<PlayerCampaignCollection>("player_campaign").GetSnapshot();
        return std::to_string(campaign ? campaign->MaxReachedStage : 0);
    });
    Singleton::Of<NotificationService>().SetTest(NotificationType::leaderboard, [] {
        int difficulty = 0;
        return Dot(FeatureGate::IsOpen(FeatureType::leader_board) &&
                   PlayerService::Of<CampaignService>().GetCampaignRewardState(difficulty) == CampaignRewardState::CAN_CLAIM);
    });
    Asked().maxCampaignStage = [] { return PlayerService::Of<CampaignService>().GetMaxStage(); };
    Asked().stageInSave = [](bool isLocal) {
        const auto campaign = PlayerSaveLoadService::Slot<PlayerCampaignCollection>("player_campaign").SnapshotFrom(isLocal);
        return campaign ? campaign->GetCurrentStage() : CampaignHelper::GetFirstDefaultCampaignLevel();
    };
    Asked().stageLabel = [](int stage) { return CampaignHelper::GetLocalizeStage(stage); };

    Turns::HoldWhile([] {  // nothing else opens by itself while a victory or a defeat is announced
        static constexpr ActivityType kResults[] = {
            ActivityType::activity_campaign_win, ActivityType::activity_campaign_lose, ActivityType::activity_campaign_defeated};
        const auto* activities = ActivityContainer::TryFind(UiConstant::Activities);
        return activities && std::ranges::any_of(
                                 kResults, [activities](ActivityType result) { return activities->GetShown<Activity>(EnumName(result)); });
    });
    StartGame::At(StartMoment::Play, [] { return Singleton::Of<GameplayModeController>().InitializeActive(); });

    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Gameplay::Campaign::CampaignConfigData>();
    tables.AddTableToPreload<IdleReward::IdleRewardConfigData>();
}
