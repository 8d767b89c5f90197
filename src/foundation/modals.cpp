// All modals with their numbers. The name is the key of the template, and the number never changes.
#include "foundation/view_types.h"

// clang-format off
#define ALL_MODALS(_) \
    _(modal_cheat, 1) _(modal_gear_weapon, 3) _(modal_gear_armor, 4) _(modal_dungeon_trait_level_select, 5) \
    _(modal_dungeon_level_select, 6) _(modal_login, 8) _(modal_idle_rewards, 9) _(modal_idle_rewards_extra, 10) _(modal_ring, 11) \
    _(modal_dungeon_ring_level_select, 12) _(modal_dungeon_ring_creating_detail, 13) _(modal_booster, 14) _(modal_event_angry_giant, 15) \
    _(modal_event_angry_giant_reward, 16) _(modal_event_angry_end_season, 17) _(modal_event_angry_giant_shop, 18) _(modal_events, 20) \
    _(modal_battle_pass, 21) _(modal_battle_pass_purchase, 22) _(modal_event_angry_giant_instruction, 23) _(modal_on_unlock_feature, 24) \
    _(modal_mini_game_instruction_2, 25) _(modal_membership, 26) _(modal_membership_daily_bonus, 27) _(modal_select_language, 28) \
    _(modal_gacha_ad_confirm, 29) _(modal_ascension, 30) _(modal_fuse_enhance, 31) _(modal_swap_hero, 32) _(modal_miner_market, 33) \
    _(modal_artifact_detail, 34) _(modal_artifact_description_detail, 35) _(modal_artifact_collection, 36) _(modal_artifact_main, 37) \
    _(modal_event_summon, 39) _(modal_land_detail, 40) _(modal_world_x2_boost, 41) _(modal_land_hero_binding, 42) \
    _(modal_world_reward_receive, 43) _(modal_world_level, 44) _(modal_mine_instruction_2, 45) _(modal_zodiac_main, 47) \
    _(modal_zodiac_type, 48) _(modal_zodiac_star, 49) _(modal_zodiac_instruction, 50) _(modal_not_enough_zodiac_ticket, 51) \
    _(modal_zodiac_show_rewards, 52) _(modal_select_customize_reward, 55) _(modal_skill_detail, 96) _(modal_relic_detail, 98) \
    _(modal_relic_description_detail, 99) _(modal_pet_detail, 101) _(modal_dungeon_clear_reward, 102) _(modal_pop_up_confirm, 103) \
    _(modal_pop_up_warning, 105) _(modal_trait_synergy, 106) _(modal_trait_info, 107) _(modal_relic_collection, 108) \
    _(modal_reic_new_unlocked, 109) _(modal_weapon_detail, 110) _(modal_armor_detail, 111) _(modal_gacha_rate_info, 113) \
    _(modal_linking, 114) _(modal_daily_quest, 115) _(modal_show_rewards, 116) _(modal_alchemy, 117) _(modal_diary, 118) \
    _(modal_roulette, 119) _(modal_show_rewards_roulette, 120) _(modal_confirm_watch_ad_idle_reward, 121) _(modal_setting_2, 122) \
    _(modal_coupon, 123) _(modal_account, 124) _(modal_mini_game_clear_floor, 125) _(modal_ring_confirm_dismental, 126) \
    _(modal_mini_game, 127) _(modal_pop_up_confirm_watch_ad, 128) _(modal_mini_game_instruction, 129) _(modal_gacha_show_rewards, 130) \
    _(modal_mail, 132) _(modal_confim_view_movable_ads, 133) _(modal_booster_vip, 134) _(modal_mastery_instruction, 135) \
    _(modal_not_enough_exp_shard, 136) _(modal_not_enough_torch, 137) _(modal_mini_game_auto_rewards, 138) _(modal_rename, 139) \
    _(modal_preview_hero_battle_pass, 140) _(modal_mine_merchant, 141) _(modal_alchemy_completed, 142) _(modal_sweep_confirm, 143) \
    _(modal_preview_weapon, 144) _(modal_preview_armor, 145) _(modal_preview_skill, 146) _(modal_preview_pet, 147) \
    _(modal_preview_rewards, 148) _(modal_mine, 149) _(modal_mine_select_hero, 150) _(modal_mine_merchant_instruction, 151) \
    _(modal_mine_clear_area, 152) _(modal_mine_lose_area, 153) _(modal_mine_area_instruction, 154) _(modal_mine_market_instruction, 155) \
    _(modal_mine_target, 156) _(modal_mine_special_pack, 157) _(modal_mine_confirm_buy_crystal, 158) _(modal_mine_area_info, 159) \
    _(modal_not_enough_dungeon_key, 160) _(modal_not_enough_ore, 161) _(modal_mine_select_area, 164) \
    _(modal_dungeon_ring_select_hero, 165) _(modal_event_new_year, 200) _(modal_event_lunar_new_year, 201) \
    _(modal_event_letter_collect, 202) _(modal_event_letter_gacha, 203) _(modal_not_enough_candy, 204) \
    _(modal_segment_discount_pack, 205) _(modal_leaderboard, 206) _(modal_leaderboard_preview_rewards, 207) _(modal_preview_hero, 208) \
    _(modal_tavern, 209) _(modal_contract_detail, 210) _(modal_contract_select_item, 211) _(modal_contract_waring_use_scroll, 212) \
    _(modal_tavern_instruction, 213) _(modal_tavern_not_enough_crystal, 214) _(modal_tavern_not_enough_scroll, 215) \
    _(modal_pop_up_policy, 216) _(modal_awaken, 217) _(modal_awaken_completed, 218) _(modal_flame_born_pass, 219) \
    _(modal_flame_born_pass_purchase, 220) _(modal_preview_hero_flame_born_pass, 221) _(modal_pass, 222) _(modal_stat_detail, 223) \
    _(modal_mini_game_reward, 224) _(modal_my_info, 225) _(modal_not_enough_elder_stone, 226)
// clang-format on

#define DEFINE_MODAL(name, number) extern const ModalType name{number};
#define MODAL_NAME(name, number) #name " = " #number ","
ALL_MODALS(DEFINE_MODAL)

#define UNIQUE_NUMBER(name, number) modal_with_number_##number,
// Does not compile when two modals have the same number.
enum { ALL_MODALS(UNIQUE_NUMBER) };

const engine::EnumInfo& EnumInfoOf(ModalType) {
    static const engine::EnumInfo info("ModalType", ALL_MODALS(MODAL_NAME));
    return info;
}
