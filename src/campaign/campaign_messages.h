#pragma once
#include "battle/enemy/enemy_type.h"
#include "battle/gameplay_mode.h"
#include "economy/big_number.h"
#include "engine/draw/geometry.h"

// What comes with the campaign's messages:
//   campaign_stage_change   bool, whether the stage was won. What depends on the stage is to be shown anew: it may have leapt over many
//   campaign_wave_change    int, the wave: 1 to 4, CampaignConstant::WAVE_BOSS or WAVE_LOOP
//   campaign_fight_boss     FightBossMessage; campaign_cancel_fight_boss: bool, whether the announcement goes with animation
//   campaign_gold_drop      GoldDropMessage
//   boss_instance_id        BossInstanceIdMessage
// The others bring nothing. The view answers with campaign_click_fight_boss and campaign_boss_fight_run_out_of_time.

// The boss is about to come on.
struct FightBossMessage {
    int HeroType = 0;
    ::EnemyType EnemyType = ::EnemyType::e1;
};

// A fallen foe leaves gold. Whoever shows the coins credits them when they land: nothing else does.
struct GoldDropMessage {
    BigNumber goldEarn;
    engine::Vec2 startPos;  // in the world
};
