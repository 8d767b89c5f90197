#include "heroes/hero_service.h"

#include <algorithm>
#include <cmath>

#include "analytics/tool_tracking_service.h"
#include "analytics/trackers.h"
#include "economy/resource_service.h"
#include "economy/stat_calculator.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/hero_previews.h"
#include "playerdata/lasting_purchases.h"
#include "uikit/ads_service.h"
#include "uikit/notification_service.h"

using HeroConstant::HERO_LEVEL_MAX;

namespace {

constexpr int MASTERY_LEVELS = 100;  // levels up to this one give mastery points, later ones ascension points

MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
// Updates the red dot of the heroes, which may also hide it.
void PushRedDot() { Singleton::Of<NotificationService>().PushNotification(NotificationType::hero_change); }

}  // namespace

HeroService::HeroService() : PlayerServiceOf("player_heroes", &PlayerHeroCollection::TimeRefresh, NewDayTrigger::OnItsPage) {}

void HeroService::Initialize() {
    _config = &Player::HeroConfigData::Load();
    CreateOrLoadPlayerCollection();
    ReloadHeroOwnedEffects();
    Listen(MessageId::money_change, [](const Message& message) {
        const auto money = message.As<MoneyType>();
        if (money == MoneyType::exp_shard || money == MoneyType::elder_stone) PushRedDot();  // both raise heroes
    });
}

void HeroService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    ReloadHeroOwnedEffects();
}

void HeroService::FillNewRecord(PlayerHeroCollection& record) {
    record.OnEarnNewHero(HeroConstant::HERO_DEFAULT);
    record.TimeRefresh = TimeService::TodayMidnight();
}

// Lets the default hero fight if the record names one who is not owned, or whom the tables lack.
void HeroService::MendRecord(PlayerHeroCollection& record) {
    RekeyById(record.HeroOwned, &PlayerHero::HeroType);
    if (record.IsHeroOwned(record.HeroUsing) && (!_config || _config->heroDetailConfigMap.Contains(record.HeroUsing))) return;
    record.OnEarnNewHero(HeroConstant::HERO_DEFAULT);
    record.HeroUsing = HeroConstant::HERO_DEFAULT;
}

// ---------------------------------------------------------------- owned heroes

std::optional<PlayerHero> HeroService::GetPlayerHeroUsing() {
    const PlayerHero* hero = GetRecord().HeroOwned.Find(GetHeroUsing());
    return hero ? std::optional(*hero) : std::nullopt;
}

int HeroService::GetTotalMasteryPoint() {
    int total = 0;
    for (const auto& [id, hero] : GetRecord().HeroOwned) total += std::min(hero.Level, MASTERY_LEVELS);
    return total;
}

int HeroService::GetTotalAscensionPoint() {
    int total = 0;
    for (const auto& [id, hero] : GetRecord().HeroOwned) total += std::max(hero.Level - MASTERY_LEVELS, 0);
    return total;
}

std::vector<int> HeroService::GetAllHeroesOwned() {
    std::vector<int> ids;
    for (const auto& [id, hero] : GetRecord().HeroOwned) ids.push_back(id);
    return ids;
}

bool HeroService::GetHeroUnlockCondition(int heroId, Player::HeroUnlockConditionCsv& row) const {
    const Player::HeroUnlockConditionCsv* found = _config->heroUnlockConditionMap.Find(heroId);
    row = found ? *found : Player::HeroUnlockConditionCsv();
    return found;
}

// ---------------------------------------------------------------- bonuses and skills of heroes

bool HeroService::TryGetHeroSkillConfig(int heroId, Player::HeroSkillConfigCsv& row) const {
    if (!_config->TryGetHeroSkillConfig(heroId, row)) return false;
    row.skillCooldown = StatCalculator::CalculateAllSkillCooldownReduction(row.skillCooldown);
    return true;
}

int HeroService::GetTimesTrained() {
    int times = 0;
    for (const auto& [id, hero] : GetRecord().HeroOwned) {
        int experience = hero.HeroExpOwned;
        for (int level = HeroConstant::HERO_LEVEL_DEFAULT + 1; level <= hero.Level; ++level)
            experience += _config->GetHeroExpRequireOfLevel(level).expRequire;
        times += 1 + experience / HeroConstant::HERO_EXP_PER_ENHANCE;
    }
    return times;
}

bool HeroService::IsHeroSkillUnlocked(int heroId) {
    const Player::HeroSkillConfigCsv* skill = _config->heroSkillConfigMap.Find(heroId);
    return skill && IsHeroOwned(heroId) && GetHeroLevel(heroId) >= skill->levelUnlock;
}

std::string HeroService::GetHeroSkillDescription(int heroId) const {
    Player::HeroSkillConfigCsv skill;
    if (!TryGetHeroSkillConfig(heroId, skill)) return {};
    const std::array<float, 6> p = skill.GetParam();
    return LocalizeService::GetLocalizedString(
        "hero_skill_des_" + std::to_string(heroId), {p[0], p[1], p[2], UtilityGame::FormatSeconds(p[3]), p[4], p[5]});
}

void HeroService::ReloadHeroOwnedEffects() {
    _ownedEffects.clear();
    if (!_config) return;
    for (const auto& [id, hero] : GetRecord().HeroOwned) {
        std::ranges::copy(_config->GetHeroOwnedEffect(id, hero.Level), std::back_inserter(_ownedEffects));
        if (const auto [hasAscended, ascension] = _config->GetActiveAscension(hero.Level); hasAscended)
            _ownedEffects.push_back(ascension.GetEffectData());
    }
}

void HeroService::CheckCanUnlockNewOwnedEffect(int heroId, int oldLevel, int newLevel) {
    if (!_config->IsHeroUnlockedNewOwnedEffect(heroId, oldLevel, newLevel)) return;
    ReloadHeroOwnedEffects();
    Pub(this, MessageId::hero_owned_effect_unlock);
}

// ---------------------------------------------------------------- raising heroes

bool HeroService::IsHeroInAscensionStatus(int heroId, int& elderStoneRequire) {
    const PlayerHero hero = GetPlayerHero(heroId);
    const auto [isGate, gate] = _config->GetHeroAscensionConfig(hero.Level);
    const bool isReady =
        hero.Level < HERO_LEVEL_MAX && isGate && hero.HeroExpOwned >= _config->GetHeroExpRequireOfLevel(hero.Level + 1).expRequire;
    elderStoneRequire = isReady ? gate.stoneNeed : 0;
    return isReady;
}

bool HeroService::IsNeedElderStone(int heroId, int& elderStoneRequire) {
    const PlayerHero hero = GetPlayerHero(heroId);
    const Player::HeroLevelConfigCsv next = _config->GetHeroExpRequireOfLevel(hero.Level + 1);
    const bool isNeeded = hero.Level < HERO_LEVEL_MAX && next.elderStoneRequire > 0 && hero.HeroExpOwned >= next.expRequire;
    elderStoneRequire = isNeeded ? next.elderStoneRequire : 0;
    return isNeeded;
}

bool HeroService::CanEnhanceHero(int heroId, int elderStoneHave, int expShardHave) {
    if (!IsHeroOwned(heroId) || GetHeroLevel(heroId) >= HERO_LEVEL_MAX) return false;
    int stones = 0;
    if (IsHeroInAscensionStatus(heroId, stones) || IsNeedElderStone(heroId, stones)) return elderStoneHave >= stones;
    return expShardHave > 0;
}

bool HeroService::GetNoti() {
    const int stones = Money().GetMoney(MoneyType::elder_stone).GetValueInInteger();
    const int shards = Money().GetMoney(MoneyType::exp_shard).GetValueInInteger();
    return std::ranges::any_of(GetAllHeroesOwned(), [&](int heroId) { return CanEnhanceHero(heroId, stones, shards); });
}

ResultCode HeroService::OnEquipHero(int heroId) {
    if (!IsHeroOwned(heroId)) return LogicCode::HERO_NOT_OWNED;
    if (IsHeroEquipped(heroId)) return LogicCode::HERO_IS_EQUIPPED;
    GetRecord().HeroUsing = heroId;
    SavePlayerCollection();
    Pub(this, MessageId::hero_change, heroId);
    return LogicCode::SUCCESS;
}

ResultCode HeroService::CheckCanLevelUp(int heroId) {
    if (!IsHeroOwned(heroId)) return LogicCode::HERO_NOT_OWNED;
    if (GetHeroLevel(heroId) >= HERO_LEVEL_MAX) return LogicCode::HERO_ALREADY_MAX_LEVEL;
    return LogicCode::SUCCESS;
}

void HeroService::Spend(MoneyType money, int amount, SpendSource source, int heroId) {
    Money().SubMoney(money, BigNumber(UnitType::normal, amount), source, std::to_string(heroId));
}

HeroService::LevelGain HeroService::CalculateLevelCanEnhance(int level, int expOwnedTotal) const {
    LevelGain rise;
    for (; level < HERO_LEVEL_MAX; ++level) {
        const Player::HeroLevelConfigCsv next = _config->GetHeroExpRequireOfLevel(level + 1);
        const bool isOutOfReach = next.expRequire <= 0;  // the table has no price for the level
        if (isOutOfReach || expOwnedTotal < next.expRequire || next.elderStoneRequire > 0 ||
            _config->heroAscensionConfigMap.Contains(level))
            break;
        expOwnedTotal -= next.expRequire;
        rise.expNeed += next.expRequire;
        ++rise.levelAdd;
    }
    return rise;
}

ResultCode HeroService::OnEnhanceHero(int heroId) {
    if (const ResultCode check = CheckCanLevelUp(heroId); !check.IsSuccess()) return check;
    if (!Money().IsHaveEnoughMoney(MoneyType::exp_shard, HeroConstant::EXP_SHARD_NEED_PER_ENHANCE)) return LogicCode::NOT_ENOUGH_RESOURCES;
    if (IsHeroInAscensionStatus(heroId)) return LogicCode::HERO_IS_IN_ASCENSION_STATUS;

    const PlayerHero hero = GetPlayerHero(heroId);
    const int gained = static_cast<int>(std::ceil(StatCalculator::CalculateHeroExpAcquisition(HeroConstant::HERO_EXP_PER_ENHANCE)));
    const int total = hero.HeroExpOwned + gained;
    const LevelGain rise = CalculateLevelCanEnhance(hero.Level, total);
    GetRecord().OnEnhanceHeroLevel(heroId, rise.levelAdd, total - rise.expNeed);
    if (rise.levelAdd > 0) {
        const int level = hero.Level + rise.levelAdd;
        FirebaseUpgradePowerTracker::LogUpgradeHero(heroId, level);
        ToolTrackingService::TrackingHeroUpdate(heroId, level);
        if (hero.Level >= MASTERY_LEVELS) Asked().earnAscensionPoints(rise.levelAdd);
        else Asked().earnMasteryPoints(rise.levelAdd);
        CheckCanUnlockNewOwnedEffect(heroId, hero.Level, level);
    }
    SavePlayerCollection();
    Spend(MoneyType::exp_shard, HeroConstant::EXP_SHARD_NEED_PER_ENHANCE, SpendSource::hero_enhance, heroId);
    Pub(this, MessageId::hero_enhance_level_success, heroId);
    return LogicCode::SUCCESS;
}

ResultCode HeroService::OnEnhanceHeroByElderStone(int heroId) {
    if (const ResultCode check = CheckCanLevelUp(heroId); !check.IsSuccess()) return check;
    const PlayerHero hero = GetPlayerHero(heroId);
    const Player::HeroLevelConfigCsv next = _config->GetHeroExpRequireOfLevel(hero.Level + 1);
    if (next.elderStoneRequire <= 0) return LogicCode::FAILED;  // the next level is not bought with elder stones
    if (!Money().IsHaveEnoughMoney(MoneyType::elder_stone, next.elderStoneRequire)) return LogicCode::NOT_ENOUGH_RESOURCES;

    GetRecord().OnEnhanceHeroLevel(heroId, 1, std::max(0, hero.HeroExpOwned - next.expRequire));
    Spend(MoneyType::elder_stone, next.elderStoneRequire, SpendSource::hero_enhance, heroId);
    Pub(this, MessageId::hero_enhance_level_success, heroId);
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

ResultCode HeroService::OnAscensionHero(int heroId) {
    if (const ResultCode check = CheckCanLevelUp(heroId); !check.IsSuccess()) return check;
    int stones = 0;
    if (!IsHeroInAscensionStatus(heroId, stones)) return LogicCode::HERO_IS_IN_ASCENSION_STATUS;
    if (!Money().IsHaveEnoughMoney(MoneyType::elder_stone, stones)) return LogicCode::NOT_ENOUGH_RESOURCES;

    const PlayerHero hero = GetPlayerHero(heroId);
    const int level = hero.Level + 1;
    GetRecord().OnEnhanceHeroLevel(heroId, 1, std::max(0, hero.HeroExpOwned - _config->GetHeroExpRequireOfLevel(level).expRequire));
    FirebaseUpgradePowerTracker::LogUpgradeHero(heroId, level);
    Asked().earnAscensionPoints(1);
    CheckCanUnlockNewOwnedEffect(heroId, hero.Level, level);
    SavePlayerCollection();
    Spend(MoneyType::elder_stone, stones, SpendSource::hero_ascension, heroId);
    Pub(this, MessageId::hero_enhance_level_success, heroId);
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- getting heroes and shards

ResultCode HeroService::CanBuyHero(int heroId) {
    Player::HeroUnlockConditionCsv condition;
    if (!GetHeroUnlockCondition(heroId, condition)) return LogicCode::HERO_UNLOCK_CONDITION_NOT_HAVE_DATA;
    if (condition.canBuy <= 0 || IsHeroOwned(heroId)) return LogicCode::HERO_CAN_NOT_BUY;
    if (!Money().IsHaveEnoughMoney(condition.spentMoneyType, condition.spentQuantity)) return LogicCode::NOT_ENOUGH_RESOURCES;
    return LogicCode::SUCCESS;
}

ResultCode HeroService::BuyHero(int heroId) {
    if (const ResultCode check = CanBuyHero(heroId); !check.IsSuccess()) return check;
    Player::HeroUnlockConditionCsv condition;
    GetHeroUnlockCondition(heroId, condition);
    Spend(condition.spentMoneyType, condition.spentQuantity, SpendSource::buy_hero, heroId);
    OnEarnNewHero(heroId);
    return LogicCode::SUCCESS;
}

void HeroService::OnEarnNewHero(int heroId) {
    const bool isNew = GetRecord().OnEarnNewHero(heroId);
    SavePlayerCollection();
    if (!isNew) return;
    Asked().earnMasteryPoints(1);
    Pub(this, MessageId::on_earn_hero);
    ActivityPreviewHero::QueueWelcome(heroId);
    PushRedDot();
    ToolTrackingService::TrackingItemUnlock(EnumName(ResourceType::hero), heroId);
}

void HeroService::RememberBoughtHeroes(const std::vector<ResourceItem>& goods) {
    std::vector<int32_t> heroes;
    for (const ResourceItem& item : goods)
        if (item.ResourceType == ResourceType::hero) heroes.push_back(item.ResourceId);
    if (!AddMissing(GetRecord().HeroesBought, heroes).empty()) SavePlayerCollection();
}

void HeroService::HandleOnWatchAd(std::function<void(bool)> callback) {
    if (!CanWatchAd()) return callback(false);
    PlayerService::Of<AdsService>().ShowAd(
        [this, callback = std::move(callback)](bool isWatched) {
            if (isWatched) {
                Ads().CountAd();
                Money().AddMoney(MoneyType::exp_shard, GetExpShardReward());
                SavePlayerCollection();
            }
            callback(isWatched);
        },
        AdPlacementType::exp_shard, {});
}

bool HeroService::IsGetPreviewHeroGift(int heroId) { return std::ranges::count(GetRecord().PreviewHeroGiftIds, heroId) > 0; }

void HeroService::GetPreviewHeroGift(int heroId) {
    if (IsGetPreviewHeroGift(heroId)) return;
    GetRecord().PreviewHeroGiftIds.push_back(heroId);
    const ResourceItem gift(MoneyType::gem, BigNumber(UnitType::normal, 20));
    ResourceService::Add(gift, EarnSource::preview_hero, std::to_string(gift.ResourceId));
    SavePlayerCollection();
    UIService::ShowReward(gift);
}

void HeroService::CheatLevelHero(int heroId, int level) {
    if (PlayerHero* hero = GetRecord().HeroOwned.Find(heroId)) hero->Level = std::min(level, HERO_LEVEL_MAX);
    SavePlayerCollection();
}
