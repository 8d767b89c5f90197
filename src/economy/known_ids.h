#pragma once
// Which things of a kind there are. Whoever keeps a kind says so beside ResourceService::SetOwner; of one that nobody speaks for any
// will do. So nothing is promised that would arrive as nothing.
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
