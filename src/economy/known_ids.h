#pragma once
// Which ids of a kind there are, so that no reward promises a thing that the game does not have. Whoever keeps a kind sets this beside
// ResourceService::SetOwner; of a kind for which nobody has, every id counts.
#include <functional>
#include <map>

#include "economy/resource_item.h"
#include "foundation/singleton.h"

struct KnownIds : std::map<ResourceType, std::function<bool(int id)>> {
    static void Set(ResourceType kind, std::function<bool(int id)> knows) { Singleton::Of<KnownIds>()[kind] = std::move(knows); }
    static bool Has(ResourceType kind, int id) {
        const auto& all = Singleton::Of<KnownIds>();
        const auto knows = all.find(kind);
        return knows == all.end() || knows->second(id);
    }
};
