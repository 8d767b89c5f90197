#include "economy/resource_service.h"

#include <algorithm>

#include "economy/item_random_service.h"
#include "economy/known_ids.h"
#include "economy/money_service.h"
#include "economy/resource_config_data.h"
#include "economy/resource_tracker.h"
#include "foundation/load_resource_service.h"
#include "foundation/log_helper.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "playerdata/player_save_load_service.h"

namespace {

// What the features have registered: who takes in each kind of reward and of money, and how random rewards are converted.
struct RewardHandlers {
    std::map<ResourceType, ResourceService::PaymentAwareOwner> byKind;
    std::map<int, ResourceService::PaymentAwareOwner> byMoney;      // by MoneyType
    std::map<ResourceType, ResourceService::Converter> converters;  // they open chests and draw random rewards
};

RewardHandlers& GetRewardHandlers() { return Singleton::Of<RewardHandlers>(); }

// Whether a reward of this kind can only be given while a feature has registered with SetOwner for it.
bool NeedsRegisteredOwner(ResourceType kind) {
    using enum ResourceType;
    static constexpr std::array KINDS = {money, pet, gear_weapon, gear_armor, skill, hero, remove_ads, auto_booster, all_dungeon_key, land,
        zodiac_star, event_letter_letter, battle_pass_exp, flame_born_pass_exp};
    return std::ranges::find(KINDS, kind) != KINDS.end();
}

// Whether a reward of this kind is a chest or a random thing, which has to be replaced by what is in it before it is given.
bool HasToBeOpened(ResourceType kind) {
    using enum ResourceType;
    return kind == gacha_chest || kind == item_random || kind == zodiac_star_random || kind == pet_random;
}

// Gives a reward to the feature that keeps things of its kind. False, with an error in the log, if the kind needs such a feature and none is
// registered, or if the reward is a chest that was never opened.
bool Grant(const ResourceItem& reward, const Payment& payment = {}) {
    if (HasToBeOpened(reward.ResourceType)) {
        LogHelper::LogErrorFormat("[RESOURCE] GetRewardConverted opens {0} before it is given: refused {1}",
            {reward.GetKeyCheckSame(), reward.ResourceBigNumber.GetValueTextInNormal()});
        return false;
    }
    RewardHandlers& owners = GetRewardHandlers();
    const ResourceService::PaymentAwareOwner* owner = nullptr;
    if (const auto it = owners.byKind.find(reward.ResourceType); it != owners.byKind.end()) owner = &it->second;
    if (reward.ResourceType == ResourceType::money) {
        if (const auto it = owners.byMoney.find(reward.ResourceId); it != owners.byMoney.end()) owner = &it->second;
        else if (reward.ResourceId == static_cast<int>(MoneyType::zodiac_exp)) owner = nullptr;
    }
    if (owner && *owner) (*owner)(reward, payment);
    else if (NeedsRegisteredOwner(reward.ResourceType)) {
        LogHelper::LogErrorFormat(
            "[RESOURCE] nothing keeps {0} yet: refused {1}", {reward.GetKeyCheckSame(), reward.ResourceBigNumber.GetValueTextInNormal()});
        return false;
    }
    return true;
}

void Track(const std::vector<ResourceItem>& rewards, EarnSource source, std::string_view sourceId, ResourceFromType from) {
    if (from == ResourceFromType::cheat || rewards.empty()) return;
    const bool isBought = from == ResourceFromType::iap || (from == ResourceFromType::ads && Asked().hasRemovedAds());
    if (isBought) FirebaseResourceTracker::LogBuyResource(rewards, source, sourceId);
    else FirebaseResourceTracker::LogEarnResource(rewards, source, sourceId);
}

}  // namespace

std::string ResourceItem::GetKeyCheckSame() const { return std::string(engine::EnumName(ResourceType)) + "_" + std::to_string(ResourceId); }

ResourceItem ResourceItemCsv2::ToResourceItem() const {
    const ResourceItem item(resourceType, resourceId, resourceValue);
    if (resourceType != ResourceType::select_hero_in_shop) return item;
    const auto converted = ResourceService::GetRewardConverted({item});
    return converted.empty() ? item : converted.front();
}

// Wraps a function that gives out rewards, so that it can be called with the payment, which it ignores.
static ResourceService::PaymentAwareOwner ToPaymentAwareOwner(ResourceService::Owner owner) {
    if (!owner) return nullptr;
    return [owner = std::move(owner)](const ResourceItem& item, const Payment&) { owner(item); };
}
void ResourceService::SetOwner(ResourceType kind, Owner owner) { SetPaymentAwareOwner(kind, ToPaymentAwareOwner(std::move(owner))); }
void ResourceService::SetOwner(MoneyType money, Owner owner) {
    GetRewardHandlers().byMoney[static_cast<int>(money)] = ToPaymentAwareOwner(std::move(owner));
}
void ResourceService::SetPaymentAwareOwner(ResourceType kind, PaymentAwareOwner owner) {
    GetRewardHandlers().byKind[kind] = std::move(owner);
}
void ResourceService::SetConverter(ResourceType kind, Converter converter) { GetRewardHandlers().converters[kind] = std::move(converter); }

bool ResourceService::IsBenefitOfPack(ResourceType kind) {
    return kind >= ResourceType::world_pack_larger_storage && kind <= ResourceType::membership_ring_dungeon_bonus;
}

bool ResourceService::CanGive(const ResourceItemCsv2& reward) {
    const RewardHandlers& owners = GetRewardHandlers();
    if (!KnownIds::Has(reward.resourceType, reward.resourceId)) return false;
    return IsBenefitOfPack(reward.resourceType) || owners.byKind.contains(reward.resourceType) ||
           owners.converters.contains(reward.resourceType);
}

void ResourceService::Add(
    const ResourceItem& reward, EarnSource source, std::string_view sourceId, ResourceFromType from, bool pushTracking) {
    if (Grant(reward) && pushTracking) Track({reward}, source, sourceId, from);
    Singleton::Of<PlayerSaveLoadService>().SaveSoon();
}

void ResourceService::AddMoney(
    MoneyType money, const BigNumber& value, EarnSource source, std::string_view sourceId, ResourceFromType from) {
    Add({money, value}, source, sourceId, from);
}

void ResourceService::AddAll(
    const std::vector<ResourceItem>& rewards, EarnSource source, std::string_view sourceId, ResourceFromType from, const Payment& payment) {
    std::vector<ResourceItem> granted = CombineResources(rewards);
    std::erase_if(granted, [&payment](const ResourceItem& reward) { return !Grant(reward, payment); });
    Track(granted, source, sourceId, from);
    Singleton::Of<PlayerSaveLoadService>().SaveSoon();
}

std::vector<ResourceItem> ResourceService::CombineResources(const std::vector<ResourceItem>& resources) {
    std::vector<ResourceItem> combined;
    for (const ResourceItem& item : resources) {
        const auto same = std::ranges::find(combined, item);
        if (same == combined.end()) combined.push_back(item);
        else same->ResourceBigNumber = same->ResourceBigNumber + item.ResourceBigNumber;
    }
    return combined;
}

std::vector<ResourceItem> ResourceService::GetRewardConverted(const std::vector<ResourceItem>& rawRewards) {
    std::vector<ResourceItem> rewards;
    for (const ResourceItem& raw : rawRewards) {
        const auto converter = GetRewardHandlers().converters.find(raw.ResourceType);
        if (converter == GetRewardHandlers().converters.end()) rewards.push_back(raw);
        else std::ranges::move(converter->second(raw), std::back_inserter(rewards));
    }
    return rewards;
}

ResourceItem ResourceService::VerifyOneRandomItem(const ResourceItem& item, int quantity) {
    return Singleton::Of<ItemRandomService>().RandomOneItem(static_cast<RarityEnum>(item.ResourceId), quantity);
}

bool ResourceService::IsGem(const ResourceItem& item) {
    return item.ResourceType == ResourceType::money && item.ResourceId == static_cast<int>(MoneyType::gem);
}

std::vector<ResourceItem> ResourceService::GetCustomizeRewards(int groupId) {
    const auto* config = Singleton::Of<LoadResourceService>().LoadCsv<Resource::ResourceConfigData>();
    return config ? config->GetCustomizeGroupRewards(groupId) : std::vector<ResourceItem>();
}
