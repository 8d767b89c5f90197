#include "shop/passes/battle_pass_service.h"

#include <algorithm>

#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "playerdata/bought_for_good.h"
#include "uikit/turns.h"

extern const ModalType modal_battle_pass, modal_battle_pass_purchase, modal_preview_hero_battle_pass;

static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

const BattlePassHeroCsv& BattlePassConfigData::FindHero(int season, bool isAfter, const std::vector<int>& owned) const {
    const int slot = heroes.empty() ? season : season % static_cast<int>(heroes.size());
    const auto isNew = [&owned](const BattlePassHeroCsv& row) { return std::ranges::find(owned, row.heroId) == owned.end(); };
    auto row =
        std::ranges::find_if(heroes, [&](const BattlePassHeroCsv& r) { return r.battlePassId >= slot + (isAfter ? 1 : 0) && isNew(r); });
    if (row == heroes.end()) row = std::ranges::find_if(heroes, isNew);
    return row == heroes.end() ? heroes.at(0) : *row;
}

void PlayerBattlePassCollection::OnNewSeason() {
    if (SeasonIndex >= 0) Left.Leave(*this);
    // Those that lie ahead came from a wrong clock, and would cut this one or the next short.
    Left.Forget([](const engine::Value& season) { return season["time_refresh_season"].AsTime() > TimeService::CurrentTime(); });
    TimeRefresh = TimeService::TodayMidnight();
    TimeRefreshNewSeason = TimeRefresh + Duration::FromDays(BattlePassService::SEASON_DAYS);
    TimeFoundAhead = TimeConstant::TimeBase;
    Level = 1;
    Exp = 0;
    PurchasedPacks = std::exchange(PacksAhead, {});
    PacksBought.clear();
    NormalRewardClaimed.clear();
    PremiumRewardClaimed.clear();
    Quests.clear();
    PremiumRewardLevel1Claimed = {};
    IsShowPreviewHero = false;
    ++SeasonIndex;
}

// The golden side stays open for as long as it would have. Where no season runs, that of the other game does.
bool PlayerBattlePassCollection::KeepBought(const PlayerBattlePassCollection& other) {
    const DateTime now = TimeService::CurrentTime(), latest = now + Duration::FromDays(BattlePassService::SEASON_DAYS);
    bool isAhead = !AddMissing(PacksAhead, other.PacksAhead).empty();
    if (other.PurchasedPacks.empty() || now >= other.TimeRefreshNewSeason) return isAhead;
    if (now >= TimeRefreshNewSeason) {
        OnNewSeason();
        HeroShowing = other.HeroShowing;
        TimeRefreshNewSeason = now;
    }
    if (!AddMissing(PacksBought, other.PacksBought).empty() && !PurchasedPacks.empty())  // in both games, without knowledge of each other
        isAhead = !AddMissing(PacksAhead, {other.PurchasedPacks.front()}).empty() || isAhead;
    const DateTime end = std::max(TimeRefreshNewSeason, std::min(other.TimeRefreshNewSeason, latest));
    const bool isLonger = std::exchange(TimeRefreshNewSeason, end) < end;
    return !AddMissing(PurchasedPacks, other.PurchasedPacks).empty() || isLonger || isAhead;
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

const Pass::Words& BattlePassService::GetWords() const {
    static const Words words{FeatureType::battle_pass, EarnSource::battle_pass, NotificationType::event_battle_pass_reward,
        MessageId::battle_pass_quest_claimed, MessageId::battle_pass_claim_rewards, MessageId::battle_pass_premium_pack_purchase_success,
        modal_battle_pass, modal_battle_pass_purchase, modal_preview_hero_battle_pass, LogicCode::EVENT_BATTLE_PASS_NOT_UNLOCK_ENOUGH_LEVEL,
        LogicCode::EVENT_BATTLE_PASS_ALREADY_CLAIMED_REWARD, LogicCode::EVENT_BATTLE_PASS_NOT_HAVE_DATA_BATTLE_PASS_ID};
    return words;
}

// ---------------------------------------------------------------- the season

// It begins in days to come: the clock was ahead then, and must not make a season of months; or it is behind now, and must not end one
// that was paid for. Only time will tell: such a season lasts thirty days from the day on which that was found, and when the clock is
// right again, as long as it always would have.
bool BattlePassService::IsSeasonAhead() {
    return TimeService::CurrentTime() < GetRecord().TimeRefreshNewSeason - Duration::FromDays(SEASON_DAYS);
}

DateTime BattlePassService::GetSeasonEnd() {
    if (!IsSeasonAhead()) return GetRecord().TimeRefreshNewSeason;
    const DateTime today = TimeService::TodayMidnight(), found = GetRecord().TimeFoundAhead;
    return (found == TimeConstant::TimeBase ? today : std::min(found, today)) + Duration::FromDays(SEASON_DAYS);
}

// One that he has left while his clock was wrong goes on. What he has paid meanwhile counts for it, or for the next.
void BattlePassService::ReturnToSeason() {
    const DateTime now = TimeService::CurrentTime();
    const bool isAhead = IsSeasonAhead();
    if (!isAhead && now < GetRecord().TimeRefreshNewSeason) return;
    const std::vector<std::string> packs = isAhead ? GetRecord().PurchasedPacks : std::vector<std::string>();
    const bool isThere = LeftSeasons::Return(GetRecord(), &PlayerBattlePassCollection::Left, [now](const engine::Value& season) {
        const DateTime end = season["time_refresh_season"].AsTime();
        return now < end && now >= end - Duration::FromDays(SEASON_DAYS);
    });
    if (!isThere) return;
    MendRecord(GetRecord());
    GetRecord().PacksAhead.clear();
    if (!packs.empty()) (IsUnlockPremium() ? GetRecord().PacksAhead : GetRecord().PurchasedPacks) = packs;
    Save();
    Push();
}

ResultCode BattlePassService::OnEnterCalculate() {
    ReturnToSeason();
    const DateTime found = IsSeasonAhead() ? GetSeasonEnd() - Duration::FromDays(SEASON_DAYS) : TimeConstant::TimeBase;
    if (std::exchange(GetRecord().TimeFoundAhead, found) != found) Save();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) HandOverRest();
    _isAway = !CheckCanOpenBattlePass();
    if (TimeService::CurrentTime() < GetSeasonEnd()) {
        LogHelper::Log("[BATTLE PASS] OLD battle pass");
        ReplaceOwnedHero();
    } else if (_isAway) {
        _triggerCountTime = false;
        return LogicCode::EVENT_BATTLE_PASS_ALREADY_OWNED_ALL_HEROES;
    } else {
        BeginSeason();
    }
    _triggerCountTime = true;
    return LogicCode::SUCCESS;
}

// What he has reached is his, also when he was away as the season ended. A hero among it makes others look at the season, too.
void BattlePassService::HandOverRest() {
    if (GetRecord().SeasonIndex < 0) return;  // there was none
    const std::vector<ResourceItem> rest = ClaimAll();
    if (rest.empty()) return;
    Turns::Wait(Turn::Reward, []() -> Task<> {
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("pass_rest"));
        return {};
    });
    UIService::ShowRewards(rest);
}

void BattlePassService::BeginSeason() {
    LogHelper::Log("[BATTLE PASS] NEW battle pass");
    Heroes().NoteBought({GetRecord().PremiumRewardLevel1Claimed});  // the present one comes with the golden side
    GetRecord().OnNewSeason();
    GetRecord().HeroShowing = GetTable().GetHeroInSeason(GetRecord().SeasonIndex, Heroes().GetAllHeroesOwned()).heroId;
    Save();
    Push();
}

void BattlePassService::UpdateRealTime(float) {
    const bool isFoundAhead = IsSeasonAhead() && GetRecord().TimeFoundAhead == TimeConstant::TimeBase;
    const bool isOver = TimeService::CurrentTime() >= GetSeasonEnd();
    // Also when it was over only by a clock that was ahead.
    if ((_triggerCountTime && (isFoundAhead || isOver)) || (_isAway && !isOver)) Pub(this, MessageId::battle_pass_new_season);
}

// What is paid after the season's end counts for the next one, even if its hero is only worth gems by now.
void BattlePassService::NotePurchase(const std::string& gameProductId) {
    ReturnToSeason();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) HandOverRest();
    if (TimeService::CurrentTime() >= GetSeasonEnd()) BeginSeason();
    PassServiceOf::NotePurchase(gameProductId);
    GetRecord().PacksBought.push_back(TimeService::CurrentTime());
}

// ---------------------------------------------------------------- its hero

// He came to the player some other way, or is in no table any more: the next one takes his place.
void BattlePassService::ReplaceOwnedHero() {
    const bool isThere = std::ranges::find(GetTable().heroes, GetHero(), &BattlePassHeroCsv::heroId) != GetTable().heroes.end();
    if ((isThere && !Heroes().IsHeroOwned(GetHero())) || IsHeroTaken()) return;
    const int next = GetTable().GetNextHeroSeason(GetRecord().SeasonIndex, Heroes().GetAllHeroesOwned()).heroId;
    if (!Heroes().IsHeroOwned(next)) OnChangeHero(next);
}

ResourceItem BattlePassService::GetTakenHero() {
    const ResourceItem& taken = GetRecord().PremiumRewardLevel1Claimed;
    return taken.ResourceBigNumber.GetValueInInteger() > 0 ? taken : PassServiceOf::GetTakenHero();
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
