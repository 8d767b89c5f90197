#include "campaign/hud/result_activities.h"

#include "battle/enemy/enemy_base_stat_data.h"
#include "battle/enemy/enemy_type.h"
#include "campaign/hero_advice.h"
#include "engine/input.h"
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
    // First the boss plays his attack clip, then the hero.
    for (const auto& [who, at] : {std::pair(bossSpine, bossAttackAfter), {playerSpine, heroAttackAfter}}) {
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

void ActivityCampaignResult::Created() {  // makes the result close when the player opens a page
    Sub(this, TutorialMessageId::tutorial_modal_opened, [this](const Message&) { UIService::CloseActivityAsync(Key()); });
}

void ActivityCampaignResult::DidShow(Args) { HideSoon().Forget(); }

Task<> ActivityCampaignResult::HideSoon() {
    co_await engine::Delay(engine::Scaled{lasts}, *this);
    UIService::CloseActivityAsync(Key());
}

void ActivityCampaignLose::Created() {
    // Closes when the next wave is won, as the advice is no longer needed, and when the next boss fight begins: "Defeated" would stand there until
    // its end, and hold back the "Victory!".
    for (const MessageId next : {MessageId::campaign_wave_win, MessageId::campaign_fight_boss})
        Sub(this, next, [this](const Message&) { CloseOnceRead().Forget(); });
    // Closes at once when the player opens a page: above it the card would be in his way, below it the card would hold back the rewards that he wins
    // there.
    for (const auto page : {TutorialMessageId::main_sheet_opened, TutorialMessageId::tutorial_modal_opened})
        Sub(this, page, [this](const Message&) { Close(); });
    closeBtn->onClick = [this] { Close(); };
    redirectRelicBtn->onClick = [this] { Close(); };
    for (const auto& button : {redirectEnhanceBtn, redirectHealthBtn, redirectRecoveryBtn})
        button->onClick = [this] {
            Close();
            Pub(this, MessageId::close_all_main_menu_sheet);
            Singleton::Of<DirectionService>().GotoFeature(
                DirectionType::enhance_stat, static_cast<int>(HeroAdvice::GetMostHelpfulUpgrade()));
        };
    redirectShopSummonBtn->onClick = [this] {
        Close();
        Singleton::Of<DirectionService>().GotoFeature(DirectionType::summon, -1);
    };
    redirectDungeonBtn->onClick = [this] {
        Close();
        if (FeatureGate::CheckOpen(FeatureType::dungeon)) Singleton::Of<DirectionService>().GotoFeature(DirectionType::dungeon, -1);
    };
}

Task<> ActivityCampaignLose::Initialize(Args) {
    _shownAt = GetGame().UnscaledNow();
    const StatType forgotten = HeroAdvice::GetNeglectedStat();
    redirectEnhanceBtn->Owner().SetActive(forgotten == StatType::none);
    redirectHealthBtn->Owner().SetActive(forgotten == StatType::health);
    redirectRecoveryBtn->Owner().SetActive(forgotten == StatType::health_regen);
    redirectShopSummonBtn->Owner().SetActive(
        FeatureGate::IsOpen(FeatureType::shop) && FeatureGate::HasView(EnumName(SheetType::sheet_shop)));
    redirectDungeonBtn->Owner().SetActive(FeatureGate::HasView(EnumName(SheetType::sheet_dungeon)));
    redirectRelicBtn->Owner().SetActive(false);
    AcceptTapsOnceTappingStops().Forget();
    return {};
}

Task<> ActivityCampaignLose::AcceptTapsOnceTappingStops() {
    constexpr double kSeen = 2, kRest = 0.6, kPatience = 6;
    const engine::Input& hand = GetGame().GetInput();
    const double begun = GetGame().UnscaledNow();
    Owner().blocksInput = false;
    while (hand.IsTouched() || GetGame().UnscaledNow() < std::max(begun + kSeen, hand.LastTouch() + kRest)) {
        if (GetGame().UnscaledNow() > begun + kPatience) co_return Close();
        co_await engine::NextFrame(*this);
    }
    Owner().blocksInput = true;
}

Task<> ActivityCampaignLose::CloseOnceRead() {
    constexpr double kRead = 6;  // seconds for which the card stays open at least
    co_await engine::Delay(engine::Unscaled{std::max(0.0, _shownAt + kRead - GetGame().UnscaledNow())}, *this);
    Close();
}

void ActivityCampaignLose::Close() { UIService::CloseActivityAsync(Key()); }
