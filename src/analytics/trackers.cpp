#include "analytics/trackers.h"

#include "campaign/battle_end_memo.h"
#include "economy/player_stats_service.h"
#include "foundation/log_helper.h"
#include "outside/outside.h"
#include "playerdata/player_service.h"

namespace {

constexpr size_t MAX_CHARACTER = 100;  // the most that one parameter may hold

void Send(std::string_view event, const outside::EventLog::Parameters& parameters) {
    if (PlayerService::IsCheating()) return;
    try {
        outside::Outside::Get().events->Log(event, parameters);
    } catch (const std::exception& error) {
        LogHelper::LogException(error);
    }
}

std::string ValueText(const ResourceItem& item) {
    const bool isCompact = item.ResourceType == ResourceType::money && item.ResourceId <= static_cast<int>(MoneyType::gem);
    return isCompact ? item.ResourceBigNumber.GetValueTextInNormal() : std::to_string(item.ResourceBigNumber.GetValueInInteger());
}

// A list that is longer than one parameter goes on in the next: "item_id_1", "item_id_2" ...
template <class Text>
void AddList(outside::EventLog::Parameters& parameters, const char* name, std::span<const ResourceItem> items, Text text) {
    std::string chunk;
    int number = 0;
    const auto close = [&] {
        if (!chunk.empty()) parameters.emplace_back(std::string(name) + "_" + std::to_string(++number), std::exchange(chunk, {}));
    };
    for (const ResourceItem& item : items) {
        const std::string next = text(item);
        if (chunk.size() + next.size() >= MAX_CHARACTER) close();
        else if (!chunk.empty()) chunk += ',';
        chunk += next;
    }
    close();
}

void SendResources(std::string_view event, std::span<const ResourceItem> items, std::string_view source, std::string_view sourceId) {
    outside::EventLog::Parameters parameters{{"source", source}, {"source_id", sourceId}};
    AddList(parameters, "item_category", items, [](const ResourceItem& item) { return std::to_string(static_cast<int>(item.ResourceType)); });
    AddList(parameters, "item_id", items, [](const ResourceItem& item) { return std::to_string(item.ResourceId); });
    AddList(parameters, "value", items, ValueText);
    Send(event, parameters);
}

}  // namespace

void FirebaseTracker::LogLoadingScreen(std::string_view eventName) { Send(eventName, {}); }

void FirebaseResourceTracker::LogEarnResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId) {
    SendResources("earn_resource", items, engine::EnumName(source), sourceId);
}

void FirebaseResourceTracker::LogBuyResource(std::span<const ResourceItem> items, EarnSource source, std::string_view sourceId) {
    SendResources("buy_resource", items, engine::EnumName(source), sourceId);
}

void FirebaseResourceTracker::LogSpendResource(const ResourceItem& cost, SpendSource source, std::string_view sourceId) {
    SendResources("spend_resource", {&cost, 1}, engine::EnumName(source), sourceId);
}

void FirebaseUpgradePowerTracker::LogUpgradeHero(int heroId, int newLevel) {
    Send("upgrade_power", {{"power_type", "HERO"}, {"power_id", std::to_string(heroId)}, {"level", newLevel}});
}

void FirebaseBattleEndTracker::LogBattleEndCampaign(BattleEndResultEnum battleResult, const CampaignTrackingBattleEndMemo& memo) {
    Send("battle_end", {{"battle_type", "CAMPAIGN"}, {"stage_id", memo.stageId}, {"win", static_cast<int>(battleResult)},
                        {"play_time", static_cast<int64_t>(memo.playTime)}, {"hero_used", memo.GetHeroUsed()}, {"max_wave", memo.maxWave},
                        {"battle_info", memo.GetBattleInfo()}});
    if (battleResult != BattleEndResultEnum::win) return;
    outside::EventLog::Parameters stats{{"stage_id", memo.stageId}};
    for (const auto& [stat, level] : PlayerService::Of<PlayerStatsService>().GetStatLevel()) stats.emplace_back(engine::EnumName(stat), level);
    Send("battle_stats", stats);
}

void FirebaseButtonClickTracker::LogButtonClick(std::string_view category, std::string_view name) {
    Send("button_click", {{"category", category}, {"name", name}});
}

void FirebaseButtonClickTracker::LogBattle(int campaignStageId) { LogButtonClick("battle", std::to_string(campaignStageId)); }

void AppsFlyerService::LogEventCompleteCampaign(int number) { Send("af_complete_stage_" + std::to_string(number), {}); }

static void Record(std::string_view event, const outside::EventLog::Parameters& parameters) {
    if (PlayerService::IsCheating()) outside::Outside::Get().events->Log(event, parameters);
}

void ToolTrackingService::TrackingFeatureUnlock(FeatureType feature) { Record("feature_unlock", {{"param_1", engine::EnumName(feature)}}); }

void ToolTrackingService::TrackingItemUnlock(ResourceType itemType, int itemId) {
    Record("item_unlock", {{"param_1", engine::EnumName(itemType)}, {"param_2", itemId}});
}

void ToolTrackingService::TrackingItemEquip(ResourceType itemType, int itemId, int itemLevel, int slotId) {
    Record("item_equip", {{"param_1", engine::EnumName(itemType)}, {"param_2", itemId}, {"param_3", itemLevel}, {"param_4", slotId}});
}

void ToolTrackingService::TrackingHeroUpdate(int heroId, int level) {
    if (level % 20 == 0) Record("hero_upgrade", {{"param_1", heroId}, {"param_2", level}});
}

void ToolTrackingService::TrackBattleWin(GameplayMode mode, int campaignId) {
    Record("battle_win", {{"param_1", engine::EnumName(mode)}, {"param_2", campaignId}});
}

void ToolTrackingService::TrackBattleLoss(GameplayMode mode, int campaignId, int loseType) {
    Record("battle_lose", {{"param_1", engine::EnumName(mode)}, {"param_2", campaignId}, {"param_3", loseType}});
}
