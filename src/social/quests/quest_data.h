#pragma once
// What a quest asks for, as tables write it. Main quests, daily quests, the diary and the lands use the same rows.
#include <string>
#include <vector>

#include "economy/resource_item.h"
#include "uikit/direction_service.h"
#include "uikit/feature_type.h"

// The names are also parts of the keys of the quests' texts.
ENUM(QuestType, enhance, try_any_mode, clear_mode, clear_any_mode, defeat_enemy, summon, summon_event, watch_ad, complete, daily_login,
    weekly_login, earn_currency, use_currency, obtain_idle_reward, receive_booster, dismantle_item, world_land_level_reach,
    destroy_tower_fog, daily_quest_destroy_rock)

ENUM(QuestTarget, none, stat, campaign, dungeon_gem, dungeon_gold, dungeon_relic, dungeon_trait, dungeon_ring, enemy_campaign, item, skill,
    pet, ring, campaign_wave, daily_quest, money, relic, hero_level, research, movable_ad)

ENUM(QuestState, doing = 1, done_not_claim, done)

ENUM(QuestResetType, none, daily, weekly)

// What the player has to do for a quest, and how often.
struct QuestData {
    QuestType questType = QuestType::enhance;
    QuestTarget questTarget = QuestTarget::none;
    int32_t targetId = 0;  // a stage, a dungeon's level, a stat, a currency or a land, depending on questType and questTarget
    int32_t requireNumber = 0;
    DESCRIBE(QuestData, questType, questTarget, targetId, requireNumber)
};

// A quest as the tables describe it: its task, its rewards and the view in which it is done.
struct QuestDataConfig {
    int32_t id = 0;
    QuestData questData;
    int32_t questAd = 0;  // above 0: claimed after an ad
    std::vector<RewardDataConfig> rewards;
    DirectionType directionType = DirectionType::none;  // the page that the button "Go" opens; none: the page that fits the task
    FeatureType featureType = FeatureType::none;        // has to be open for the button "Go"

    bool IsQuestAd() const { return questAd > 0; }  // whether the reward is claimed after an ad
    std::vector<ResourceItem> GetResourceItemRewards() const;
    const RewardDataConfig* FindReward(ResourceType resourceType) const;
    DESCRIBE(QuestDataConfig, id, questData, questAd, rewards, directionType, featureType)
};
