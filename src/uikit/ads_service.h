#pragma once
#include <functional>
#include <string_view>

#include "engine/describe.h"
#include "playerdata/player_service.h"

// Where the player is offered an ad for a reward.
ENUM(AdPlacementType, default_, moving_ad, idle_reward, booster, angry_giant_event_enter_battle, gacha_item, gacha_skill, gacha_pet, daily_quest,
    research_reduce_time, roulette, shop_daily_free, ring_dungeon_refresh_card, dungeon_get_key, x2_speed, exp_shard, tower_torch, mail_ad,
    mine, land, mine_retry_level, zodiac_ad_ticket, angry_giant_refresh_shop, first_ad_bonus)

// Rewarded ads, and the time without them that a player can buy. There are none yet: every wish for one is answered "not watched",
// and the player reads that there is none.
class AdsService : public ServedByPlayerService {
public:
    void Initialize() {}
    void ShowAd(const std::function<void(bool isWatched)>& callback, AdPlacementType placement, std::string_view placementParam);
    bool CanActiveRemoveAd() { return false; }
    double GetRemoveAdRemainTime() { return 0; }  // in seconds; below 0: for ever
};
