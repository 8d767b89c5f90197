#include "shop/passes/pass.h"

#include <algorithm>

#include "economy/resource_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"

Pass& Pass::Of(FeatureType feature) {
    if (feature == FeatureType::flame_born_pass) return PlayerService::Of<FlameBornPassService>();
    return PlayerService::Of<BattlePassService>();
}

// ---------------------------------------------------------------- levels

void Pass::AddExp(int exp) {
    if (IsMaxLevel()) return;
    PlayerPassCollection& record = Progress();
    const int total = record.Exp + exp, levels = total / GetExpPerLevel();
    record.Level = std::min(record.Level + levels, MAX_LEVEL);
    record.Exp = total % GetExpPerLevel();
    Save();
    if (levels > 0) Push();
    Pub(this, GetInfo().risen);
}

void Pass::CheatLevel(int level) {
    Progress().Level = std::clamp(level, 1, MAX_LEVEL);
    Save();
    Push();
    Pub(this, GetInfo().risen);
}

void Pass::Mend(PlayerPassCollection& record) const {
    record.Level = std::clamp(record.Level, 1, MAX_LEVEL);
    record.Exp = std::clamp(record.Exp, 0, GetExpPerLevel() - 1);
    // Removes levels that are listed twice: as the taken rewards are counted, the pass would end too early.
    for (const Track& track : _tracks) {
        std::vector<int32_t>& taken = track.taken();
        std::ranges::sort(taken);
        taken.erase(std::ranges::unique(taken).begin(), taken.end());
        std::erase_if(taken, [](int32_t level) { return level < 1 || level > MAX_LEVEL; });
    }
}

// ---------------------------------------------------------------- rewards

bool Pass::IsTaken(PassTrack track, int level) const {
    const std::vector<int32_t>& taken = GetTrack(track).taken();
    return std::ranges::find(taken, level) != taken.end();
}

PassRewardState Pass::GetRewardState(PassTrack track, int level) {
    if (IsTaken(track, level)) return PassRewardState::claimed;
    if (!IsOpen(track)) return PassRewardState::locked;
    return level > GetLevel() ? PassRewardState::not_claimable : PassRewardState::claimable;
}

ResourceItem Pass::GetResourceItem(PassTrack track, int level) {
    const auto row = std::ranges::find(Config().rewards, level, &PassRewardCsv::level);
    const size_t column = static_cast<size_t>(track);
    if (row == Config().rewards.end() || column >= row->rewards.size()) return {};
    const ResourceItem item = row->rewards[column].ToResourceItem();
    if (item.ResourceType != ResourceType::hero) return item;
    // The table only says that a hero comes here. Which one it is, the pass decides.
    if (IsTaken(track, level)) return GetClaimedHeroReward();
    if (PlayerService::Of<HeroService>().IsHeroOwned(GetHero()))
        return {MoneyType::gem, BigNumber(UnitType::normal, Config().heroToGemValue)};
    return {ResourceType::hero, GetHero(), 1};
}

bool Pass::BringsHero() {
    for (const PassRewardCsv& row : Config().rewards)
        for (size_t track = 0; track < row.rewards.size(); ++track)
            if (GetResourceItem(static_cast<PassTrack>(track), row.level).ResourceType == ResourceType::hero) return true;
    return false;
}

int Pass::GetFirstRewardClaimableAtLevel() {
    for (int level = 1; level <= GetLevel(); ++level)
        for (int track = 0; track < GetTrackCount(); ++track)
            if (GetRewardState(static_cast<PassTrack>(track), level) == PassRewardState::claimable) return level;
    return GetLevel();
}

bool Pass::IsHaveClaimableReward() {
    if (!FeatureGate::IsOpen(GetInfo().feature)) return false;
    const int level = GetFirstRewardClaimableAtLevel();
    for (int track = 0; track < GetTrackCount(); ++track)
        if (GetRewardState(static_cast<PassTrack>(track), level) == PassRewardState::claimable) return true;
    return false;
}

bool Pass::IsEverythingTaken() const {
    return std::ranges::all_of(_tracks, [](const Track& track) { return track.taken().size() >= static_cast<size_t>(MAX_LEVEL); });
}

// Marks the reward as taken and returns what is in it. The caller gives it out afterwards: a new hero sets off a check of the season,
// which must find the reward marked.
std::vector<ResourceItem> Pass::TakeReward(PassTrack track, int level) {
    const ResourceItem item = GetResourceItem(track, level);
    if (item.ResourceBigNumber.GetValueInInteger() <= 0) return {};
    GetTrack(track).taken().push_back(level);
    if (track != PassTrack::normal && level == 1) NoteHero(item);
    return ResourceService::GetRewardConverted({item});
}

ResultCode Pass::OnClaimReward(PassTrack track, int level) {
    if (level > GetLevel()) return GetInfo().tooEarly;
    if (!IsOpen(track)) return GetTrack(track).refusal;
    if (IsTaken(track, level)) return GetInfo().taken;
    const std::vector<ResourceItem> rewards = TakeReward(track, level);
    if (rewards.empty()) return GetInfo().empty;
    Save();
    ResourceService::AddAll(
        rewards, GetInfo().source, std::to_string(level), track == PassTrack::normal ? ResourceFromType::normal : ResourceFromType::iap);
    UIService::ShowRewards(rewards);
    Pub(this, GetInfo().claimed);
    Push();
    return LogicCode::SUCCESS;
}

// Sorts rewards for the list that the player sees: heroes first, then money by importance, then gear, skills and pets.
static std::vector<ResourceItem> SortRewards(const std::vector<ResourceItem>& rewards) {
    static constexpr std::array kMoneys = {MoneyType::ore, MoneyType::exp_shard, MoneyType::gem, MoneyType::mini_game_torch,
        MoneyType::mini_game_light_sphere, MoneyType::mini_game_magic_wand, MoneyType::dungeon_gold_key, MoneyType::dungeon_gem_key,
        MoneyType::dungeon_relic_key, MoneyType::dungeon_trait_key, MoneyType::trait_key, MoneyType::ring_key,
        MoneyType::event_angry_giant_key, MoneyType::dungeon_ring_key};
    static constexpr std::array kThings = {ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::skill, ResourceType::pet};
    const auto place = [](const ResourceItem& item) {
        if (item.ResourceType == ResourceType::hero) return std::pair<ptrdiff_t, int>(-1, 0);
        const auto money =
            item.ResourceType == ResourceType::money ? std::ranges::find(kMoneys, static_cast<MoneyType>(item.ResourceId)) : kMoneys.end();
        if (money != kMoneys.end()) return std::pair<ptrdiff_t, int>(money - kMoneys.begin(), 0);
        const auto thing = std::ranges::find(kThings, item.ResourceType);
        return std::pair<ptrdiff_t, int>(std::ssize(kMoneys) + (thing - kThings.begin()), thing == kThings.end() ? 0 : -item.ResourceId);
    };
    std::vector<ResourceItem> sorted = ResourceService::CombineResources(rewards);
    std::ranges::stable_sort(sorted, {}, place);
    return sorted;
}

std::vector<ResourceItem> Pass::ClaimAll() {
    std::vector<ResourceItem> rewards;
    for (int level = 1; level <= GetLevel(); ++level)
        for (int i = 0; i < GetTrackCount(); ++i) {
            const auto track = static_cast<PassTrack>(i);
            if (GetRewardState(track, level) == PassRewardState::claimable)
                std::ranges::move(TakeReward(track, level), std::back_inserter(rewards));
        }
    if (rewards.empty()) return rewards;
    Save();
    ResourceService::AddAll(
        rewards, GetInfo().source, std::to_string(GetLevel()), IsUnlockPremium() ? ResourceFromType::iap : ResourceFromType::normal);
    Pub(this, GetInfo().claimed);
    Push();
    return SortRewards(rewards);
}

void Pass::OnClaimAllRewards() { UIService::ShowRewards(ClaimAll()); }

void Pass::OnShowPreviewHero() {
    Progress().IsShowPreviewHero = true;
    Save();
}

// ---------------------------------------------------------------- packs

bool Pass::IsPurchased(const std::string& gameProductId) {
    const auto& packs = Progress().PurchasedPacks;
    return std::ranges::find(packs, gameProductId) != packs.end();
}

bool Pass::IsPurchaseOnItsWay() const {
    return std::ranges::any_of(
        GetPacks(), [](const PassPackCsv& pack) { return Singleton::Of<IAPService>().IsPurchasePending(pack.gameProductId); });
}

bool Pass::OnPurchasePack(const std::string& gameProductId, const Payment& payment) {
    const auto pack = std::ranges::find(GetPacks(), gameProductId, &PassPackCsv::gameProductId);
    if (pack == GetPacks().end()) return false;
    NotePurchase(gameProductId, payment);
    Save();
    const std::vector<ResourceItem> rewards = ResourceService::GetRewardConverted(ToResourceItems(pack->rewards));
    ResourceService::AddAll(rewards, GetInfo().source, gameProductId, ResourceFromType::iap);
    UIService::ShowRewards(rewards);
    Push();
    Pub(this, GetInfo().purchased);
    return true;
}
