#include "campaign/hud/result_activities.h"

#include "battle/enemy/enemy_base_stat_data.h"
#include "battle/enemy/enemy_type.h"
#include "economy/player_stats_service.h"
#include "foundation/localize_service.h"
#include "uikit/direction_service.h"
#include "uikit/feature_gate.h"

Task<> ActivityBossFight::Initialize(Args args) {
    playerSpine->SetPuppet(fmt::format("character_spine_{}", args.Or(0, 101)));
    playerSpine->Player().Play(0, "idle", true);
    const EnemyType kind = args.Or(1, EnemyType::e1);
    bossName->Set(LocalizeService::GetLocalizedString("foe_" + std::string(EnumName(kind))));
    const auto& look = Enemy::EnemySpineNameData::Load().GetEnemySpineName(kind);
    bossSpine->SetPuppet(fmt::format("character_spine_{}", EnumName(kind)));
    if (!look.skinName.empty()) bossSpine->Player().SetSkin(look.skinName);
    bossSpine->Player().Play(0, look.idleAnimName.empty() ? "idle" : look.idleAnimName, true);
    // He threatens, and the hero gives the answer.
    for (const auto& [who, at] : {std::pair(bossSpine, threatAfter), {playerSpine, answerAfter}}) {
        who->Player().Queue(0, "attack", false, at);
        who->Player().Queue(0, "idle", true);
    }
    HideSoon().Forget();
    return {};
}

Task<> ActivityBossFight::HideSoon() {
    co_await engine::Delay(engine::Scaled{lasts}, *this);
    if (auto* container = ActivityContainer::Of(Owner())) container->Hide(Key(), false);
}

void ActivityCampaignResult::Created() {  // nobody cheers over a page that is being read
    Sub(this, TutorialMessageId::tutorial_modal_opened, [this](const Message&) { UIService::CloseActivityAsync(Key()); });
}

void ActivityCampaignResult::DidShow(Args) { HideSoon().Forget(); }

Task<> ActivityCampaignResult::HideSoon() {
    co_await engine::Delay(engine::Scaled{lasts}, *this);
    UIService::CloseActivityAsync(Key());
}

void ActivityCampaignLose::Created() {
    // He needs no advice any more, or has gone to a page: below it the card would keep back what he wins there.
    Sub(this, MessageId::campaign_wave_win, [this](const Message&) { Close(); });
    Sub(this, TutorialMessageId::tutorial_modal_opened, [this](const Message&) { Close(); });
    closeBtn->onClick = [this] { Close(); };
    redirectRelicBtn->onClick = [this] { Close(); };
    for (const auto& [button, stat] : {std::pair(redirectEnhanceBtn, StatType::attack), {redirectHealthBtn, StatType::health},
             {redirectRecoveryBtn, StatType::health_regen}})
        button->onClick = [this, stat] {
            Close();
            Pub(this, MessageId::close_all_main_menu_sheet);
            const EnhanceStatType line = PlayerService::Of<PlayerStatsService>().GetEnhanceStatType(stat);
            Singleton::Of<DirectionService>().GotoFeature(DirectionType::enhance_stat, static_cast<int>(line));
        };
    redirectShopSummonBtn->onClick = [this] {
        Close();
        Singleton::Of<DirectionService>().GotoFeature(DirectionType::summon, -1);
    };
    redirectDungeonBtn->onClick = [this] {
        Close();
        if (FeatureGate::Passes(FeatureType::dungeon)) Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, -1);
    };
}

StatType ActivityCampaignLose::GetForgotten() {
    auto& stats = PlayerService::Of<PlayerStatsService>();
    const auto bought = [&stats](StatType stat) {  // in levels of its first line: a later one's count for more
        double worth = 0;
        for (const EnhanceStatType line : stats.GetEnhanceStatTypes(stat)) worth += stats.GetEnhanceStatValue(line).GetValueInDouble();
        return worth / stats.GetHeroUpgradeStatsCsv(stats.GetEnhanceStatTypes(stat).front()).statUp;
    };
    const double attack = bought(StatType::attack);
    return bought(StatType::health) < attack / 2          ? StatType::health
           : bought(StatType::health_regen) < attack / 15 ? StatType::health_regen
                                                          : StatType::none;
}

Task<> ActivityCampaignLose::Initialize(Args) {
    const StatType forgotten = GetForgotten();
    redirectEnhanceBtn->Owner().SetActive(forgotten == StatType::none);
    redirectHealthBtn->Owner().SetActive(forgotten == StatType::health);
    redirectRecoveryBtn->Owner().SetActive(forgotten == StatType::health_regen);
    redirectShopSummonBtn->Owner().SetActive(
        FeatureGate::IsOpen(FeatureType::shop) && FeatureGate::HasView(EnumName(SheetType::sheet_shop)));
    redirectDungeonBtn->Owner().SetActive(FeatureGate::HasView(EnumName(SheetType::sheet_dungeon)));
    redirectRelicBtn->Owner().SetActive(false);
    return {};
}

void ActivityCampaignLose::Close() { UIService::CloseActivityAsync(Key()); }
