#pragma once
// Says which ids of a kind of reward exist, so that no reward promises a thing that the game does not have. The feature that owns a kind calls Set
// beside ResourceService::SetOwner. For a kind without such a call, every id is valid.
#include <functional>
#include <map>

#include "economy/resource_item.h"
#include "foundation/singleton.h"

// For each kind of reward a function that tells whether an id exists.
struct KnownIds : std::map<ResourceType, std::function<bool(int id)>> {
    static void Set(ResourceType kind, std::function<bool(int id)> knows) { Singleton::Of<KnownIds>()[kind] = std::move(knows); }
    static bool Has(ResourceType kind, int id) {
        const auto& all = Singleton::Of<KnownIds>();
        const auto knows = all.find(kind);
        return knows == all.end() || knows->second(id);
    }
};
