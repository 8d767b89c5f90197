#include "shop/passes/battle_pass_service.h"

#include <algorithm>

#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "playerdata/lasting_purchases.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

extern const ModalType modal_battle_pass, modal_battle_pass_purchase, modal_preview_hero_battle_pass, modal_show_rewards;

static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

const BattlePassHeroCsv& BattlePassConfigData::FindUnownedHero(int season, bool startsAfterSeason, const std::vector<int>& owned) const {
    const int slot = heroes.empty() ? season : season % static_cast<int>(heroes.size());
    const auto isNew = [&owned](const BattlePassHeroCsv& row) { return std::ranges::find(owned, row.heroId) == owned.end(); };
    auto row = std::ranges::find_if(
        heroes, [&](const BattlePassHeroCsv& r) { return r.battlePassId >= slot + (startsAfterSeason ? 1 : 0) && isNew(r); });
    if (row == heroes.end()) row = std::ranges::find_if(heroes, isNew);
    return row == heroes.end() ? heroes.at(0) : *row;
}

void PlayerBattlePassCollection::OnNewSeason() {
    if (SeasonIndex >= 0) Past.Keep(*this);
    // Seasons that lie in the future came from a wrong clock, and would cut this one or the next short.
    Past.Forget([](const engine::Value& season) { return season["time_refresh_season"].AsTime() > TimeService::CurrentTime(); });
    for (PaidSeason& paid : PaidSeasons)
        if (paid.End == TimeRefreshNewSeason) paid.IsUsed = true;
    TimeRefresh = TimeService::TodayMidnight();
    TimeRefreshNewSeason = TimeRefresh + Duration::FromDays(BattlePassService::SEASON_DAYS);
    TimeFoundAhead = TimeConstant::TimeBase;
    Level = 1;
    Exp = 0;
    PurchasedPacks.clear();
    NormalRewardClaimed.clear();
    PremiumRewardClaimed.clear();
    Quests.clear();
    PremiumRewardLevel1Claimed = {};
    IsShowPreviewHero = false;
    ++SeasonIndex;
}

// Opens the premium track with the oldest unused purchase, if it is still closed. A purchase counts as unused again if its season is neither
// over nor the present one: that season belonged to another copy of the player's game, or to a clock that was ahead. If the player has claimed
// premium rewards of that season, the purchase stays with it for as long as a later clock can bring the season back.
bool PlayerBattlePassCollection::OpenPremiumTrack() {
    const DateTime now = TimeService::CurrentTime();
    const auto hasBroughtRewards = [this](const PaidSeason& paid) {
        return Past.Has([&paid](const engine::Value& season) {
            return season["time_refresh_season"].AsTime() == paid.End && !season["premium_reward_claimed"].AsList().empty();
        });
    };
    const std::vector<std::string> before = std::exchange(PurchasedPacks, {});
    PaidSeason* oldest = nullptr;
    bool hasChanged = false;
    for (PaidSeason& paid : PaidSeasons) {
        if (paid.End == TimeRefreshNewSeason && PurchasedPacks.empty()) {
            PurchasedPacks = {paid.Product};
        } else if (!paid.IsUsed && (paid.End == TimeRefreshNewSeason || (paid.End > now && !hasBroughtRewards(paid)))) {
            paid.End = {};
            hasChanged = true;
        }
        if (!paid.End.IsSet() && (!oldest || paid.At < oldest->At)) oldest = &paid;
    }
    if (PurchasedPacks.empty() && oldest) {
        oldest->End = TimeRefreshNewSeason;
        PurchasedPacks = {oldest->Product};
    }
    return hasChanged || PurchasedPacks != before;
}

bool PlayerBattlePassCollection::HasUnusedPurchase() const {
    return std::ranges::any_of(PaidSeasons, [](const PaidSeason& paid) { return !paid.End.IsSet(); });
}

void PlayerBattlePassCollection::MarkPremiumPurchaseUnused() {
    PurchasedPacks.clear();
    for (PaidSeason& paid : PaidSeasons)
        if (paid.End == TimeRefreshNewSeason) paid.End = {}, paid.IsUsed = false;
}

// Fills PaidSeasons from a save of an older version, which names only the packs bought for the present season and for the next.
void PlayerBattlePassCollection::ConvertOldPurchases() {
    const auto add = [this, bought = std::exchange(PacksBought, {})](const std::string& product, DateTime end) {
        const size_t i = PaidSeasons.size();
        PaidSeasons.push_back(
            {{{}, i < bought.size() ? bought[i] : TimeRefreshNewSeason + Duration{static_cast<int64_t>(i)}}, product, end});
    };
    if (std::ranges::find(PaidSeasons, TimeRefreshNewSeason, &PaidSeason::End) == PaidSeasons.end())
        for (const std::string& product : PurchasedPacks) add(product, TimeRefreshNewSeason);
    for (const std::string& product : std::exchange(PacksAhead, {})) add(product, {});
}

// Adds the purchases of the other copy of the player's game. The purchase that has opened the present season there can open a season here,
// too, even if it is marked as used because a clock that was ahead had begun a later season. If both copies have used the same purchase, here
// for a season that is over by now and there for the present one, it opens the present season here as well, unless the player had got beyond the
// first level here: the old season's rewards are his then.
bool PlayerBattlePassCollection::Join(PlayerBattlePassCollection& other) {
    ConvertOldPurchases();
    other.ConvertOldPurchases();
    const auto now = TimeService::CurrentTime();
    const auto here = std::ranges::find(PaidSeasons, TimeRefreshNewSeason, &PaidSeason::End);
    const auto there = std::ranges::find(other.PaidSeasons, other.TimeRefreshNewSeason, &PaidSeason::End);
    const bool isSame = here != PaidSeasons.end() && there != other.PaidSeasons.end() && *here == *there;
    const bool isStillOpenThere = isSame && now >= TimeRefreshNewSeason && now < other.TimeRefreshNewSeason;
    const bool isMoved = isStillOpenThere && PremiumRewardClaimed.empty() && Level == 1;
    if (isMoved) MarkPremiumPurchaseUnused();
    std::erase_if(other.PaidSeasons, [&other](const PaidSeason& paid) { return paid.IsUsed && paid.End != other.TimeRefreshNewSeason; });
    for (PaidSeason& paid : other.PaidSeasons) paid.End = {}, paid.IsUsed = false;
    return !AddMissing(PaidSeasons, other.PaidSeasons).empty() || isMoved;
}

BattlePassService::BattlePassService() : PassServiceOf("player_battle_pass") {}

void BattlePassService::Initialize() {
    LoadTable();
    _tracks = {{[] { return true; }, [this]() -> auto& { return GetRecord().NormalRewardClaimed; }},
        {[this] { return std::ranges::any_of(GetPacks(), [this](const PassPackCsv& pack) { return IsPurchased(pack.gameProductId); }); },
            [this]() -> auto& { return GetRecord().PremiumRewardClaimed; }, LogicCode::EVENT_BATTLE_PASS_NOT_PURCHASE_PREMIUM}};
    CreateOrLoadPlayerCollection();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

const Pass::Info& BattlePassService::GetInfo() const {
    static const Info words{FeatureType::battle_pass, EarnSource::battle_pass, NotificationType::event_battle_pass_reward,
        MessageId::battle_pass_quest_claimed, MessageId::battle_pass_claim_rewards, MessageId::battle_pass_premium_pack_purchase_success,
        modal_battle_pass, modal_battle_pass_purchase, modal_preview_hero_battle_pass, LogicCode::EVENT_BATTLE_PASS_NOT_UNLOCK_ENOUGH_LEVEL,
        LogicCode::EVENT_BATTLE_PASS_ALREADY_CLAIMED_REWARD, LogicCode::EVENT_BATTLE_PASS_NOT_HAVE_DATA_BATTLE_PASS_ID};
    return words;
}

// ---------------------------------------------------------------- the season

// Whether the season seems to begin in the future. Either the clock was ahead when it began: then the season must not last for months. Or the
// clock is behind now: then a season that was paid for must not end. As the game can't tell which, the season lasts thirty days from the day
// on which this was noticed. Once the clock is right again, the season ends on its usual day.
bool BattlePassService::IsSeasonInFuture() {
    return TimeService::CurrentTime() < GetRecord().TimeRefreshNewSeason - Duration::FromDays(SEASON_DAYS);
}

DateTime BattlePassService::GetSeasonEnd() {
    if (!IsSeasonInFuture()) return GetRecord().TimeRefreshNewSeason;
    const DateTime today = TimeService::TodayMidnight(), found = GetRecord().TimeFoundAhead;
    return (found == TimeConstant::TimeBase ? today : std::min(found, today)) + Duration::FromDays(SEASON_DAYS);
}

// A season that ended only because the clock was wrong goes on when the clock is right again. If the player has paid for
// the premium track of the season after it and has claimed nothing there, that purchase counts as unused again and opens a later season.
void BattlePassService::ReturnToPastSeason() {
    const DateTime now = TimeService::CurrentTime();
    const auto isNow = [now](const engine::Value& season) {
        const DateTime end = season["time_refresh_season"].AsTime();
        return now < end && now >= end - Duration::FromDays(SEASON_DAYS);
    };
    const bool isOver = now >= GetRecord().TimeRefreshNewSeason;
    if ((!isOver && !IsSeasonInFuture()) || !GetRecord().Past.Has(isNow)) return;
    if (isOver && GetRecord().PremiumRewardClaimed.empty()) GetRecord().MarkPremiumPurchaseUnused();
    if (isOver) GiveUnclaimedRewards();
    std::vector<PaidSeason> paid = GetRecord().PaidSeasons;
    if (!PastSeasons::Restore(GetRecord(), &PlayerBattlePassCollection::Past, isNow)) return;
    MendRecord(GetRecord());
    AddMissing(paid, GetRecord().PaidSeasons);
    GetRecord().PaidSeasons = std::move(paid);
    Save();
    Push();
}

ResultCode BattlePassService::PrepareToEnter() {
    ReturnToPastSeason();
    const DateTime found = IsSeasonInFuture() ? GetSeasonEnd() - Duration::FromDays(SEASON_DAYS) : TimeConstant::TimeBase;
    if (std::exchange(GetRecord().TimeFoundAhead, found) != found) Save();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) GiveUnclaimedRewards();
    _isClosed = !CheckCanOpenBattlePass();
    if (TimeService::CurrentTime() < GetSeasonEnd()) {
        LogHelper::Log("[BATTLE PASS] OLD battle pass");
        if (GetRecord().OpenPremiumTrack()) Save(), Push();
        ReplaceSeasonHeroIfNeeded();
    } else if (_isClosed) {
        _triggerCountTime = false;
        return LogicCode::EVENT_BATTLE_PASS_ALREADY_OWNED_ALL_HEROES;
    } else {
        BeginSeason();
    }
    _triggerCountTime = true;
    return LogicCode::SUCCESS;
}

// Gives out the rewards that the player has reached and not claimed. A hero among them makes other features ask for the season, and that may
// begin the next season: callers have to check GetSeasonEnd() again afterwards.
void BattlePassService::GiveUnclaimedRewards() {
    if (GetRecord().SeasonIndex < 0) return;                                           // there was no season yet
    if (!FeatureGate::IsOpen(FeatureType::battle_pass) && !IsUnlockPremium()) return;  // the player doesn't know of the pass yet
    const std::vector<ResourceItem> rest = ClaimAll();
    if (rest.empty()) return;
    Turns::Wait(
        ViewQueueTurn::Reward, modal_show_rewards, {rest, LocalizeService::GetLocalizedString("pass_rest")}, {.backDropAlpha = 0.85f});
}

void BattlePassService::BeginSeason() {
    LogHelper::Log("[BATTLE PASS] NEW battle pass");
    Heroes().RememberBoughtHeroes({GetRecord().PremiumRewardLevel1Claimed});  // the last season's hero was paid for
    GetRecord().OnNewSeason();
    GetRecord().OpenPremiumTrack();
    GetRecord().HeroShowing = GetTable().GetHeroInSeason(GetRecord().SeasonIndex, Heroes().GetAllHeroesOwned()).heroId;
    Save();
    Push();
}

void BattlePassService::UpdateRealTime(float) {
    const bool isFoundAhead = IsSeasonInFuture() && GetRecord().TimeFoundAhead == TimeConstant::TimeBase;
    const bool isOver = TimeService::CurrentTime() >= GetSeasonEnd();
    // The last case: the season seemed to be over only because the clock was ahead, and can be entered again.
    if ((_triggerCountTime && (isFoundAhead || isOver)) || (_isClosed && !isOver)) Pub(this, MessageId::battle_pass_new_season);
}

// A payment after the season's end opens the next season, even if the player owns all heroes and gets gems instead of the season's hero.
void BattlePassService::NotePurchase(const std::string& gameProductId, const Payment& payment) {
    ReturnToPastSeason();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) GiveUnclaimedRewards();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) BeginSeason();
    GetRecord().PaidSeasons.push_back({payment.ToReceipt(), gameProductId, {}});
    GetRecord().OpenPremiumTrack();
}

void BattlePassService::MendRecord(PlayerBattlePassCollection& record) {
    PassServiceOf::MendRecord(record);
    record.ConvertOldPurchases();
}

// ---------------------------------------------------------------- the season's hero

// Puts the next hero into the season's pass if the player got the present one elsewhere, or if the table no longer lists him.
void BattlePassService::ReplaceSeasonHeroIfNeeded() {
    const bool isThere = std::ranges::find(GetTable().heroes, GetHero(), &BattlePassHeroCsv::heroId) != GetTable().heroes.end();
    if ((isThere && !Heroes().IsHeroOwned(GetHero())) || IsHeroTaken()) return;
    const int next = GetTable().GetNextHeroSeason(GetRecord().SeasonIndex, Heroes().GetAllHeroesOwned()).heroId;
    if (!Heroes().IsHeroOwned(next)) OnChangeHero(next);
}

ResourceItem BattlePassService::GetClaimedHeroReward() {
    const ResourceItem& taken = GetRecord().PremiumRewardLevel1Claimed;
    return taken.ResourceBigNumber.GetValueInInteger() > 0 ? taken : PassServiceOf::GetClaimedHeroReward();
}

std::vector<int> BattlePassService::GetHeroListToSwap() {
    std::vector<int> heroes;
    for (const BattlePassHeroCsv& row : GetTable().heroes)
        if (!Heroes().IsHeroOwned(row.heroId)) heroes.push_back(row.heroId);
    return heroes;
}

bool BattlePassService::CanShowSwapHero() { return !IsHeroTaken() && GetHeroListToSwap().size() > 1; }

ResultCode BattlePassService::OnChangeHero(int heroId) {
    if (std::ranges::find(GetTable().heroes, heroId, &BattlePassHeroCsv::heroId) == GetTable().heroes.end())
        return LogicCode::EVENT_BATTLE_PASS_HERO_NOT_HAVE_TO_CHANGE;
    if (heroId == GetHero()) return LogicCode::SUCCESS;
    GetRecord().HeroShowing = heroId;
    Save();
    Pub(this, MessageId::battle_pass_swap_hero);
    return LogicCode::SUCCESS;
}
