#pragma once
#include "battle/enemy/enemy_type.h"
#include "battle/gameplay_mode.h"
#include "economy/big_number.h"
#include "engine/draw/geometry.h"

// The data of the campaign's messages:
//   campaign_stage_change   bool, whether the stage was won. The new stage may be any other, not only the next or the one before
//   campaign_wave_change    int, the wave: 1 to 4, CampaignConstant::WAVE_BOSS or WAVE_LOOP
//   campaign_fight_boss     FightBossMessage; campaign_cancel_fight_boss: bool, whether the announcement closes with an animation
//   campaign_gold_drop      GoldDropMessage
//   boss_instance_id        BossInstanceIdMessage
// The others carry no data. CampaignLevelProgressUi sends campaign_click_fight_boss and campaign_boss_fight_run_out_of_time.

// Announces a boss, two seconds before he appears.
struct FightBossMessage {
    int HeroType = 0;  // the hero's id
    ::EnemyType EnemyType = ::EnemyType::e1;
};

// The gold that a defeated foe leaves. The view that shows the coins credits it to the player when they land; nothing else does.
struct GoldDropMessage {
    BigNumber goldEarn;
    engine::Vec2 startPos;  // where the coins appear: a point in the world, not on the screen
};
