#include "growth/zodiac/zodiac_service.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "uikit/notification_service.h"

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static int Tickets() { return Money().GetMoney(MoneyType::zodiac_ticket).GetValueInInteger(); }
static BigNumber ToBigNumber(int value) { return {UnitType::normal, value}; }

// ---------------------------------------------------------------- the record

void PlayerZodiacCollection::OnReceiveStar(int starId, int number, bool& isLevelUp) {
    isLevelUp = Stars.Contains(starId);
    PlayerStar& star = Stars[starId];
    star.Id = starId;
    star.Level += number;
}

ZodiacService::ZodiacService() : PlayerServiceOf("player_zodiac", &PlayerZodiacCollection::TimeRefreshNewDay) {}

void ZodiacService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Zodiac::ZodiacConfigData>();
    CreateOrLoadPlayerCollection();
    using enum MessageId;
    // Updates the red dots after each message that may mean that another thing can be equipped on a star.
    for (const MessageId id :
        {gear_new_owned, gear_weapon_enhanced, gear_weapon_fused, gear_armor_enhanced, gear_armor_fused, skill_new_owned, skill_enhanced,
            skill_fused, pet_new_owned, pet_enhanced, pet_fused, on_earn_hero, hero_enhance_level_success})
        Listen(id, [this](const Message&) { PushNotification(); });
    ReloadEffectSummary();
}

void ZodiacService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    ReloadEffectSummary();
}

void ZodiacService::MendRecord(PlayerZodiacCollection& record) {
    RekeyById(record.Stars, &PlayerStar::Id);
    for (auto& [id, star] : record.Stars) star.Level = std::clamp(star.Level, ZodiacConstant::STAR_LEVEL_DEFAULT, 1'000'000);
    record.ZodiacLevel = std::max(0, record.ZodiacLevel);
    record.ZodiacExp = std::max(0, record.ZodiacExp);
}

void ZodiacService::ReloadEffectSummary() {
    _zodiacEffects.clear();
    _zodiacLevelEffects.clear();
    for (const auto& [id, star] : GetRecord().Stars)
        if (const ZodiacStarBuffCsv* buff = star.HasItem() ? _config->GetStarBuffData(id) : nullptr)
            _zodiacEffects.push_back(buff->GetEffectData(star.Level));
    for (const ZodiacTypeBuffCsv& buff : _config->typeBuffs)
        if (IsUnLockAllStarInZodiacType(buff.zodiacType)) _zodiacEffects.push_back(buff.GetEffectData());
    if (const ZodiacLevelCsv* level = _config->GetZodiacMainBuffByLevel(GetRecord().ZodiacLevel))
        _zodiacLevelEffects = level->GetEffectData();
}

void ZodiacService::PushNotification() {
    Pub(this, MessageId::zodiac_notification_change);
    Singleton::Of<NotificationService>().PushNotification(NotificationType::zodiac);
}

// ---------------------------------------------------------------- tickets

void ZodiacService::OnNewDay() {
    TicketAds().BeginDay();
    const int target =
        ZodiacConstant::ZODIAC_TICKET_NEW_DAY_REFRESH_NUMBER + (IsPackBuffBought() ? ZodiacConstant::ZODIAC_PACK_BUFF_TICKET : 0);
    if (Tickets() < target) Money().SetMoney(MoneyType::zodiac_ticket, ToBigNumber(target));
}

bool ZodiacService::CanWatchAdGetTicket() { return Tickets() < 1 && !TicketAds().IsUsedUp(); }

ResultCode ZodiacService::OnWatchAdGetTicket() {
    if (TicketAds().IsUsedUp()) return LogicCode::ZODIAC_MAX_WATCH_AD_NUMBER;
    TicketAds().CountAd();
    SavePlayerCollection();
    Money().AddMoney(MoneyType::zodiac_ticket, BigNumber::One());
    return LogicCode::SUCCESS;
}

void ZodiacService::OnPurchasePackBuff() {
    GetRecord().PackBuffBought = true;
    SavePlayerCollection();
    Money().AddMoney(MoneyType::zodiac_ticket, ZodiacConstant::ZODIAC_PACK_BUFF_TICKET);
}

void ZodiacService::SetSkipAnim(bool isSkip) {
    GetRecord().IsSkipAnim = isSkip;
    SavePlayerCollection();
}

// ---------------------------------------------------------------- rolling

ResultCodeWithRewards ZodiacService::OnRollZodiac(int numberRoll) {
    if (numberRoll < 1 || !Money().IsHaveEnoughMoney(MoneyType::zodiac_ticket, numberRoll)) return LogicCode::NOT_ENOUGH_RESOURCES;
    std::vector<ResourceItem> lines;
    if (!GetPlayerStar(ZodiacConstant::ROLL_FIRST_STAR_GUARDIAN))
        lines.emplace_back(ResourceType::zodiac_star, ZodiacConstant::ROLL_FIRST_STAR_GUARDIAN, 1);
    const int draws = numberRoll - static_cast<int>(lines.size());
    const std::vector<ResourceItem> drawn = RollZodiac(draws);
    if (draws > 0 && drawn.empty()) return LogicCode::FAILED;  // there is nothing left to draw, so no tickets are taken
    lines.insert(lines.end(), drawn.begin(), drawn.end());

    Money().SubMoney(MoneyType::zodiac_ticket, ToBigNumber(numberRoll), SpendSource::gacha_star);
    lines = ResourceService::GetRewardConverted(lines);
    ResourceService::AddAll(lines, EarnSource::gacha_star, "");
    OnReceiveZodiacExp(ZodiacConstant::ZODIAC_EXP_PER_ROLL * numberRoll);
    ResultCodeWithRewards result;
    result.Rewards = std::move(lines);
    return result;
}

// Draws `count` times. All random stars of one rarity are one item of the result. Returns nothing when there is nothing to draw.
std::vector<ResourceItem> ZodiacService::RollZodiac(int count) {
    std::map<RarityEnum, int> room = _config->TotalStarRarityCanEarn();
    for (const auto& [id, star] : GetRecord().Stars)
        if (_config->GetStarConfigData(id)) room[GetStarRarity(id)] -= std::min(star.Level, ZodiacConstant::STAR_LEVEL_MAX);
    const auto isStar = [](const ZodiacRollRateCsv& row) { return row.reward.resourceType == ResourceType::zodiac_star_random; };
    std::vector<ResourceItem> lines;
    std::vector<float> weights(_config->rollRates.size());
    for (int i = 0; i < count; ++i) {
        std::ranges::transform(_config->rollRates, weights.begin(), [&](const ZodiacRollRateCsv& row) {
            return isStar(row) && room[static_cast<RarityEnum>(row.reward.resourceId)] <= 0 ? 0 : row.rate;
        });
        const int place = engine::Game::Current().GetRandom().PickByWeight(weights);
        if (place < 0) return engine::LogError("[ZODIAC] there is nothing to draw"), std::vector<ResourceItem>();
        const ZodiacRollRateCsv& row = _config->rollRates[static_cast<size_t>(place)];
        const ResourceItem line = row.reward.ToResourceItem();
        const auto same = isStar(row) ? std::ranges::find(lines, line) : lines.end();
        if (same == lines.end()) lines.push_back(line);
        else same->ResourceBigNumber = same->ResourceBigNumber + BigNumber::One();
        if (isStar(row)) --room[static_cast<RarityEnum>(row.reward.resourceId)];
    }
    return lines;
}

std::vector<ResourceItem> ZodiacService::RandomStar(RarityEnum rarity, int number) {
    const std::vector<int> stars = _config->GetStarsByRarity(rarity);
    if (stars.empty()) return engine::LogError("[ZODIAC] there is no {} star", engine::EnumName(rarity)), std::vector<ResourceItem>();
    std::map<int, int> room;
    for (const int id : stars) {
        const PlayerStar* star = GetPlayerStar(id);
        if (const int left = ZodiacConstant::STAR_LEVEL_MAX - (star ? star->Level : 0); left > 0) room[id] = left;
    }
    std::vector<ResourceItem> lines;
    engine::Random& chance = engine::Game::Current().GetRandom();
    for (int i = 0; i < number; ++i) {
        int id = chance.Pick(stars);  // used only when all stars of the rarity have reached STAR_LEVEL_MAX
        if (!room.empty()) {
            const auto one = std::next(room.begin(), chance.Range(0, static_cast<int>(room.size())));
            id = one->first;
            if (--one->second < 1) room.erase(one);
        }
        lines.emplace_back(ResourceType::zodiac_star, id, 1);
    }
    return lines;
}

// ---------------------------------------------------------------- the zodiac's level

std::pair<int, int> ZodiacService::GetZodiacCurrentExpByMaxExp() {
    const ZodiacLevelCsv* next = _config->GetZodiacMainBuffByLevel(GetRecord().ZodiacLevel + 1);
    return {GetRecord().ZodiacExp, next ? next->expRequire : GetRecord().ZodiacExp};
}

void ZodiacService::OnReceiveZodiacExp(int zodiacExp) {
    PlayerZodiacCollection& record = GetRecord();
    record.ZodiacExp += zodiacExp;
    bool hasRisen = false;
    for (const ZodiacLevelCsv* next;
         (next = _config->GetZodiacMainBuffByLevel(record.ZodiacLevel + 1)) && record.ZodiacExp >= next->expRequire; hasRisen = true) {
        ++record.ZodiacLevel;
        record.ZodiacExp -= next->expRequire;
    }
    ReloadEffectSummary();
    SavePlayerCollection();
    Pub(this, hasRisen ? MessageId::zodiac_level_change : MessageId::zodiac_exp_change);
}

// ---------------------------------------------------------------- the stars

RarityEnum ZodiacService::GetStarRarity(int starId) const {
    const ZodiacStarConfigCsv* star = _config->GetStarConfigData(starId);
    return star ? star->starRarity : RarityEnum::common;
}

bool ZodiacService::IsUnLockAllStarInZodiacType(ZodiacType zodiacType) {
    const std::vector<int>& stars = _config->GetStars(zodiacType);
    return !stars.empty() && std::ranges::all_of(stars, [this](int id) { return GetPlayerStar(id) != nullptr; });
}

static void LogZodiacChange(const char* action, const engine::Value& starId) {
    Analytics::Log("zodiac_change", {{"action_type", action}, {"star_id", starId}});
}

void ZodiacService::OnReceiveZodiacStar(int starId, int number) {
    if (number < 1) return;
    bool isLevelUp;
    GetRecord().OnReceiveStar(starId, number, isLevelUp);
    ReloadEffectSummary();
    SavePlayerCollection();
    Pub(this, MessageId::zodiac_star_level_change, starId);
    PushNotification();

    const PlayerStar& star = *GetPlayerStar(starId);
    if (const ZodiacStarBuffCsv* buff = _config->GetStarBuffData(starId)) {
        const EffectData effect = buff->GetEffectData(star.Level);
        ToolTrackingService::TrackEvent("star_upgrade",
            {starId, star.HasItem() ? 1 : 0, star.Level, effect.GetEffectName(), fmt::format("{:.2f}", effect.effectValue)});
    }
    const ZodiacStarConfigCsv* row = _config->GetStarConfigData(starId);
    const ZodiacTypeBuffCsv* whole =
        row && IsUnLockAllStarInZodiacType(row->zodiacType) ? _config->GetZodiacTypeBuffData(row->zodiacType) : nullptr;
    if (whole)
        ToolTrackingService::TrackEvent("constellation_effect",
            {engine::EnumName(row->zodiacType), whole->GetEffectData().GetEffectName(), fmt::format("{:.2f}", whole->effectValue)});
    if (isLevelUp) LogZodiacChange("level_up", "");
}

// ---------------------------------------------------------------- things equipped on stars

// The player's collection of the things that a star of this type accepts; null for heroes, who are not kept in a CollectibleLadder.
static const CollectibleLadder* LadderOf(ZodiacEquipType type) {
    switch (type) {
        using enum ZodiacEquipType;
        case skill_id:
        case skill_rarity: return &PlayerService::Of<SkillService>().Ladder();
        case pet_id:
        case pet_type:
        case pet_rarity: return &PlayerService::Of<PetService>().Ladder();
        case weapon_id:
        case weapon_rarity: return &PlayerService::Of<GearService>().Ladder(GearType::weapon);
        case armor_id:
        case armor_rarity: return &PlayerService::Of<GearService>().Ladder(GearType::armor);
        default: return nullptr;
    }
}

std::vector<int> ZodiacService::GetItemIdStarCanEquip(int starId) const {
    const ZodiacStarConfigCsv* star = _config->GetStarConfigData(starId);
    if (!star) return {};
    switch (star->equipItemType) {
        using enum ZodiacEquipType;
        case skill_id:
        case pet_id:
        case weapon_id:
        case armor_id:
        case hero_id: return {star->equipItemId};
        case pet_type: return PlayerService::Of<PetService>().GetPetIdByPetType(static_cast<PetType>(star->equipItemId));
        default: break;
    }
    std::vector<int> ids;
    if (const CollectibleLadder* ladder = LadderOf(star->equipItemType))
        std::ranges::copy_if(ladder->GetAll(), std::back_inserter(ids),
            [&](int id) { return ladder->GetRarity(id) == static_cast<RarityEnum>(star->equipItemId); });
    return ids;
}

ZodiacService::Item ZodiacService::GetItem(ZodiacEquipType equipType, int itemId) {
    if (const CollectibleLadder* ladder = LadderOf(equipType))
        return {ladder->IsOwned(itemId), ladder->GetLevel(itemId), ladder->GetRarity(itemId)};
    HeroService& heroes = PlayerService::Of<HeroService>();
    return {heroes.IsHeroOwned(itemId), heroes.GetHeroLevel(itemId)};
}

const engine::Sprite* ZodiacService::GetItemEquipSprite(ZodiacEquipType equipType, int itemId) {
    switch (equipType) {
        using enum ZodiacEquipType;
        case skill_id:
        case skill_rarity: return LoadSpriteService::LoadSkillIconCircle(itemId);
        case pet_id:
        case pet_type:
        case pet_rarity: return LoadSpriteService::LoadPetIcon(itemId);
        case weapon_id:
        case weapon_rarity: return LoadSpriteService::LoadWeaponIcon(itemId);
        case armor_id:
        case armor_rarity: return LoadSpriteService::LoadArmorIcon(itemId);
        case hero_id: return LoadSpriteService::LoadHeroIcon(itemId);
    }
    return nullptr;
}

ResultCode ZodiacService::CanEquipItem(int starId, int itemId) {
    if (!GetPlayerStar(starId)) return LogicCode::ZODIAC_STAR_NOT_OWNED;
    const std::vector<int> accepted = GetItemIdStarCanEquip(starId);
    if (std::ranges::find(accepted, itemId) == accepted.end()) return LogicCode::ZODIAC_NOT_HAVE_STAR_DATA;
    const ZodiacStarConfigCsv& star = *_config->GetStarConfigData(starId);
    const Item item = GetItem(star.equipItemType, itemId);
    if (!item.isOwned) return LogicCode::ZODIAC_ITEM_EQUIP_NOT_OWNED;
    return item.level < star.equipItemLevel ? LogicCode::ZODIAC_ITEM_EQUIP_NOT_ENOUGH_LEVEL : LogicCode::SUCCESS;
}

void ZodiacService::PublishEquipChange(int starId) {
    ReloadEffectSummary();
    Pub(this, MessageId::zodiac_equip_change, starId);
    PushNotification();
}

ResultCode ZodiacService::OnEquipItemToStar(int starId, int itemId) {
    if (const ResultCode result = CanEquipItem(starId, itemId); !result.IsSuccess()) return result;
    GetRecord().Stars[starId].EquippedItemId = itemId;
    SavePlayerCollection();
    PublishEquipChange(starId);
    LogZodiacChange("equip", starId);
    return LogicCode::SUCCESS;
}

ResultCode ZodiacService::OnUnEquipItemFromStar(int starId) {
    if (PlayerStar* star = GetRecord().Stars.Find(starId)) {
        star->EquippedItemId = ZodiacConstant::STAR_EQUIPPED_ITEM_NONE;
        SavePlayerCollection();
    }
    PublishEquipChange(starId);
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- red dots

bool ZodiacService::CanNotificationInStar(int starId) {
    const PlayerStar* star = GetPlayerStar(starId);
    if (!star || star->HasItem()) return false;
    return std::ranges::any_of(GetItemIdStarCanEquip(starId), [&](int itemId) { return CanEquipItem(starId, itemId).IsSuccess(); });
}

bool ZodiacService::CanNotificationInZodiac(ZodiacType zodiacType) {
    return std::ranges::any_of(_config->GetStars(zodiacType), [this](int starId) { return CanNotificationInStar(starId); });
}

bool ZodiacService::CanNotificationInZodiacFunction() {
    return std::ranges::any_of(engine::EnumMembers<ZodiacType>(),
        [this](const auto& type) { return CanNotificationInZodiac(static_cast<ZodiacType>(type.value)); });
}
