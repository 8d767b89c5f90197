#pragma once
// Reports what the player earns, buys and pays, by Analytics::Log.
#include <span>

#include "analytics/sources.h"
#include "economy/resource_item.h"

struct FirebaseResourceTracker {
    static void LogEarnResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId);
    // For what the player got for real money, or without the ad that he has paid to remove.
    static void LogBuyResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId);
    static void LogSpendResource(const ResourceItem& cost, SpendSource source, std::string_view sourceId);
};
