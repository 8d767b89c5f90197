#pragma once
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

// Draws pets, weapons, armor and skills by their rarity. Each kind brings its own list of what is common and what is rare;
// one that has not joined yet is never drawn. A rarity that a kind does not have counts as its highest.
class ItemRandomService {
public:
    using RarityData = std::map<RarityEnum, std::vector<int>>;
    void SetRarityData(ResourceType kind, std::function<RarityData()> get) { _rarityData[kind] = std::move(get); }

    // The ids of a kind that are of this very rarity; none for a kind that has not joined.
    std::vector<int> GetIds(ResourceType kind, RarityEnum rarity) const;

    std::vector<ResourceItem> RandomItems(const std::map<RarityEnum, int>& rarityData);
    ResourceItem RandomOneItem(RarityEnum rarity, int quantity);
    std::vector<ResourceItem> RandomPetItems(const std::map<RarityEnum, int>& petRarityData);
    ResourceItem RandomPetItem(RarityEnum rarity, int quantity) { return RandomItemOf(ResourceType::pet, rarity, quantity); }
    static std::vector<ResourceItem> SortItems(const std::vector<ResourceItem>& items);

private:
    ResourceItem RandomItemOf(ResourceType kind, RarityEnum rarity, int quantity);

    std::map<ResourceType, std::function<RarityData()>> _rarityData;
};
