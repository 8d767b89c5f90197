#pragma once
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

// Draws pets, weapons, armor and skills by their rarity. The feature that owns a kind sets the ids of each rarity with SetRarityData; a kind
// without them is never drawn. If a kind has nothing of the wanted rarity, its highest rarity is drawn.
class ItemRandomService {
public:
    using RarityData = std::map<RarityEnum, std::vector<int>>;  // the ids of a kind's things, by rarity
    void SetRarityData(ResourceType kind, std::function<RarityData()> get) { _rarityData[kind] = std::move(get); }

    // The ids of a kind that have exactly this rarity; empty for a kind without rarity data.
    std::vector<int> GetIds(ResourceType kind, RarityEnum rarity) const;

    std::vector<ResourceItem> RandomItems(const std::map<RarityEnum, int>& rarityData);  // draws so many items of each rarity
    ResourceItem RandomOneItem(RarityEnum rarity, int quantity);
    std::vector<ResourceItem> RandomPetItems(const std::map<RarityEnum, int>& petRarityData);
    ResourceItem RandomPetItem(RarityEnum rarity, int quantity) { return RandomItemOf(ResourceType::pet, rarity, quantity); }
    // Adds up the amounts of the same thing, and puts things of the same type next to each other.
    static std::vector<ResourceItem> SortItems(const std::vector<ResourceItem>& items);

private:
    // Draws a thing of this kind and rarity. If there is none, it is drawn from the highest rarity that the kind has.
    ResourceItem RandomItemOf(ResourceType kind, RarityEnum rarity, int quantity);

    std::map<ResourceType, std::function<RarityData()>> _rarityData;  // for each kind: returns the ids of its items, by rarity
};
