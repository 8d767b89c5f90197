// The climb of the Ring Maker's Tower. A call at the wrong moment, such as the choice of a door during a fight, changes nothing and returns FAILED.
#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "shop/membership/membership_service.h"

using enum GameplayMode;

static MembershipService& Members() { return PlayerService::Of<MembershipService>(); }
static RingService& Rings() { return PlayerService::Of<RingService>(); }

const Gameplay::Dungeon::DungeonRingConfigData& DungeonService::RingConfig() {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gameplay::Dungeon::DungeonRingConfigData>();
}

int DungeonService::RingLevelBonusOfMembership() { return Members().IsInActiveTime() ? Members().GetRingDungeonRingLevelBonus() : 0; }

// Picks the doors to choose from. canHaveRarity: one of them may raise the rarity of the ring that is being won.
static std::vector<RingDungeonCardData> PickCards(int level, bool canHaveRarity) {
    std::vector<RingDungeonCardData> cards;
    for (int i = 0; i < DungeonConstant::RING_DUNGEON_CARD_NUMBER; ++i)
        cards.push_back(DungeonService::RingConfig().GetRandomRingDungeonCard(level, canHaveRarity));
    return cards;
}

// Repairs a saved record. A climb with a fight but no chosen door, or with a choice but no doors, could never be ended.
void DungeonService::MendRecord(PlayerDungeonCollection& record) {
    RekeyById(record.DungeonModes, &PlayerDungeon::DungeonMode);
    // In saves of an older version, levels of the gold dungeon above this one are replaced by the present level that is as hard.
    constexpr int kSame = 60;
    PlayerDungeon* pig = std::exchange(record.HasSteepGoldLevels, true) ? nullptr : record.DungeonModes.Find(gold_dungeon);
    if (pig && pig->Level > kSame) pig->Level = kSame + (pig->Level - kSame) / 2;
    if (!record.DungeonRingDetail) return;
    PlayerDungeonRing& run = *record.DungeonRingDetail;
    run.IsFighting = run.IsFighting && run.SelectingRingDungeonCard;
    if (!run.IsFighting && run.RingDungeonCards.empty()) run.RingDungeonCards = PickCards(run.EnteredLevel, run.CanUpgradeRingRarity());
}

// heroPoint: the points of all chosen heroes together, which give the ring a higher level and rarity.
ResultCode DungeonService::OnEnterRingDungeon(int heroPoint, bool isSweep) {
    if (IsInRingDungeonNotFinish()) return LogicCode::SUCCESS;
    if (CountKeys(ring_dungeon) < 1) return LogicCode::NOT_ENOUGH_RESOURCES;
    if (Rings().IsRingReachedMaxNumber()) return LogicCode::RING_OVER_MAX_NUMBER;
    const int level = GetSelectedDungeonLevel(ring_dungeon);
    const RingBonusValue bonus = RingConfig().GetDungeonRingPointBonusConfig(heroPoint);
    PlayerDungeonRing run;
    run.EnteredLevel = level;
    run.CurrentLevel = level + RingLevelBonusOfMembership();
    run.IsSweep = isSweep;
    run.RingDungeonCards = PickCards(level, true);
    run.RingCreating.Id = Rings().NewRingId();
    run.RingCreating.Rarity = static_cast<RarityEnum>(std::min(bonus.rarity, static_cast<int>(RarityEnum::exotic)));
    run.RingCreating.Level = run.CurrentLevel + bonus.level;
    PlayerService::Of<MoneyService>().SubMoney(
        MoneyType::dungeon_ring_key, BigNumber::One(), SpendSource::ring_dungeon_enter, std::to_string(level));
    GetRecord().DungeonRingDetail.emplace(std::move(run));
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

bool DungeonService::IsRingDungeonCanWatchAdRefreshCard() {
    const PlayerDungeonRing* run = UnfinishedClimb();
    return !run || run->WatchAdRefreshNumber < DungeonConstant::RING_DUNGEON_WATCH_AD_REFRESH_CARD_MAX_NUMBER +
                                                   (Members().IsInActiveTime() ? Members().GetRingDungeonWatchAdBonus() : 0);
}

ResultCode DungeonService::OnRingDungeonRefreshCard() {
    PlayerDungeonRing* run = UnfinishedClimb();
    if (!run || run->IsFighting) return LogicCode::FAILED;
    run->RingDungeonCards = PickCards(run->EnteredLevel, run->CanUpgradeRingRarity());
    ++run->WatchAdRefreshNumber;
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

// Saves which door the player has chosen, and that the fight behind it has begun.
ResultCode DungeonService::OnSelectRingDungeonCard(const RingDungeonCardData& card) {
    PlayerDungeonRing* run = UnfinishedClimb();
    if (!run || run->IsFighting || std::ranges::find(run->RingDungeonCards, card) == run->RingDungeonCards.end()) return LogicCode::FAILED;
    run->SelectingRingDungeonCard.emplace(card);
    run->IsFighting = true;
    if (card.CardType == RingDungeonEnhanceType::enhance_hero) run->RingTempBuff.push_back(card.CardEffect);
    RingTrackingData& pick = run->RingTracking.emplace_back();
    pick.Wave = run->CurrentFloor;
    pick.SelectedOption = card.CardModeId;
    for (const RingDungeonCardData& offered : run->RingDungeonCards) pick.Options.push_back(offered.CardModeId);
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

RingDungeonEndBattleLogicCode DungeonService::OnWinRingDungeonFloor() {
    PlayerDungeonRing* run = UnfinishedClimb();
    if (!IsDungeonRingIsFighting()) return LogicCode::FAILED;
    const RingDungeonCardData card = *run->SelectingRingDungeonCard;
    if (card.CardType == RingDungeonEnhanceType::enhance_reward) {
        if (card.CardEffect.EffectType != EffectType::ring_rarity_up) run->RingCreating.RingEffects.push_back(card.CardEffect);
        else if (run->CanUpgradeRingRarity())
            run->RingCreating.Rarity = static_cast<RarityEnum>(static_cast<int>(run->RingCreating.Rarity) + 1);
    }
    if (run->CurrentFloor >= DungeonConstant::RING_DUNGEON_MAX_FLOOR) return OnDungeonRingFinish(true);
    run->WatchAdRefreshNumber = 0;
    ++run->CurrentFloor;
    run->SelectingRingDungeonCard.reset();
    run->IsFighting = false;
    run->RingDungeonCards = PickCards(run->EnteredLevel, run->CanUpgradeRingRarity());
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

// Ends the climb, and gives the player the ring that was made on the way.
RingDungeonEndBattleLogicCode DungeonService::OnDungeonRingFinish(bool isWin) {
    if (!IsInRingDungeonNotFinish()) return LogicCode::FAILED;
    const PlayerDungeonRing run = *std::exchange(GetRecord().DungeonRingDetail, {});  // removed first, so that a run ends only once
    Analytics::Parameters told{{"level", run.EnteredLevel}, {"max_wave", run.CurrentFloor}};
    for (const RingTrackingData& pick : run.RingTracking) {
        engine::Value::List options(pick.Options.begin(), pick.Options.end());
        engine::Value choice;
        choice.Set("options", std::move(options));
        choice.Set("picked", pick.SelectedOption);
        told.emplace_back("ring_" + std::to_string(pick.Wave), engine::WriteJson(choice));
    }
    Analytics::Log("ring_dungeon", told);
    if (isWin && GetRecord().OnDungeonWin(ring_dungeon, run.EnteredLevel))
        SetSelectedDungeonLevel(ring_dungeon, GetCurrentDungeonLevel(ring_dungeon));
    RingDungeonEndBattleLogicCode result(LogicCode::RING_DUNGEON_FINISH);
    result.floor = run.CurrentFloor;
    result.ringReward = Rings().OnEarnRing(run.RingCreating);
    SavePlayerCollection();
    return result;
}

// Saves which heroes the player has chosen to watch the climb. OnEnterRingDungeon begins the climb.
void DungeonService::OnDungeonRingSelectHeroes(const std::vector<int32_t>& heroSelectedIds) {
    GetRecord().HeroSelectedIds = heroSelectedIds;
    SavePlayerCollection();
}

// The points that a hero of this rarity brings when he is chosen to watch the climb.
int DungeonService::GetRingDungeonHeroPoint(HeroRarityType heroRarity) {
    return RingConfig().GetHeroPoint(
        heroRarity == HeroRarityType::SS || heroRarity == HeroRarityType::SSS ? HeroPointType::ss : HeroPointType::a_s);
}
