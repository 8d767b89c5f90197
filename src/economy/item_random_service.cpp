#include "economy/item_random_service.h"

#include <algorithm>

#include "engine/game.h"
#include "foundation/log_helper.h"

static bool IsNothing(const ResourceItem& item) { return !item.ResourceBigNumber.IsGreaterThanZero(); }

std::vector<int> ItemRandomService::GetIds(ResourceType kind, RarityEnum rarity) const {
    const auto source = _rarityData.find(kind);
    if (source == _rarityData.end()) return {};
    const RarityData rarities = source->second();
    const auto ids = rarities.find(rarity);
    return ids == rarities.end() ? std::vector<int>() : ids->second;
}

ResourceItem ItemRandomService::RandomOneItem(RarityEnum rarity, int quantity) {
    static constexpr std::array KINDS = {ResourceType::pet, ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::skill};
    std::vector<ResourceType> kinds;
    std::ranges::copy_if(KINDS, std::back_inserter(kinds), [this](ResourceType kind) { return _rarityData.contains(kind); });
    return RandomItemOf(kinds.empty() ? KINDS[0] : engine::Game::Current().GetRandom().Pick(kinds), rarity, quantity);
}

// Returns an item with the amount 0 when there is nothing to draw from.
ResourceItem ItemRandomService::RandomItemOf(ResourceType kind, RarityEnum rarity, int quantity) {
    const auto source = _rarityData.find(kind);
    const RarityData rarities = source == _rarityData.end() ? RarityData() : source->second();
    if (rarities.empty()) {
        LogHelper::LogErrorFormat("[RESOURCE] there is no {0} to draw from", {engine::EnumName(kind)});
        return {kind, 0, 0};
    }
    const auto wanted = rarities.find(rarity);
    const std::vector<int>& ids = wanted == rarities.end() ? rarities.rbegin()->second : wanted->second;
    return {kind, engine::Game::Current().GetRandom().Pick(ids), quantity};
}

std::vector<ResourceItem> ItemRandomService::RandomItems(const std::map<RarityEnum, int>& rarityData) {
    std::vector<ResourceItem> items;
    for (const auto& [rarity, count] : rarityData)
        for (int i = 0; i < count; ++i) items.push_back(RandomOneItem(rarity, 1));
    std::erase_if(items, IsNothing);
    return SortItems(items);
}

std::vector<ResourceItem> ItemRandomService::RandomPetItems(const std::map<RarityEnum, int>& petRarityData) {
    std::vector<ResourceItem> items;
    for (const auto& [rarity, count] : petRarityData)
        for (int i = 0; i < count; ++i) items.push_back(RandomPetItem(rarity, 1));
    std::erase_if(items, IsNothing);
    return items;
}

// Adds up the amounts of equal items, and lists items of one kind next to each other. Kinds, and the items of a kind, keep the order in which
// they first came.
std::vector<ResourceItem> ItemRandomService::SortItems(const std::vector<ResourceItem>& items) {
    std::vector<ResourceItem> sorted;
    for (const ResourceItem& item : items) {
        if (const auto same = std::ranges::find(sorted, item); same != sorted.end()) {
            same->ResourceBigNumber = same->ResourceBigNumber + item.ResourceBigNumber;
            continue;
        }
        const auto last = std::ranges::find(sorted.rbegin(), sorted.rend(), item.ResourceType, &ResourceItem::ResourceType);
        sorted.insert(last == sorted.rend() ? sorted.end() : last.base(), item);
    }
    return sorted;
}
