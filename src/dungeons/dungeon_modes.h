#pragma once
#include <optional>

#include "analytics/sources.h"
#include "battle/gameplay_mode.h"
#include "economy/money_type.h"
#include "foundation/message_id.h"
#include "foundation/view_types.h"
#include "uikit/feature_type.h"

extern const ModalType modal_dungeon_level_select, modal_dungeon_trait_level_select, modal_dungeon_ring_level_select;

// What sets the dungeons apart: their keys, what they pay and which views and messages are theirs.
struct DungeonFacts {
    GameplayMode mode = GameplayMode::coming_soon;
    MoneyType key = MoneyType::none, pays = MoneyType::none;  // what a fight costs, and the kind of money that it brings
    int keysADay = 0, adsADay = 0;  // up to how many keys the player gets each day, and how many ads for a further key may be watched
    EarnSource earnSource = EarnSource::dungeon;
    FeatureType feature = FeatureType::none;
    ModalType levelSelectModal = modal_dungeon_level_select;
    ScreenType screen{};
    std::optional<MessageId> waveChange, win, runOutOfTime;  // the messages for these events of a fight
};

namespace DungeonConstant {
inline constexpr int DEFAULT_LEVEL = 1;
// The waves of foes in one fight of the gem dungeon and of the relic dungeon.
inline constexpr int DUNGEON_GEM_WAVE_MAX = 5;
inline constexpr int DUNGEON_RELIC_WAVE_MAX = 5;
inline constexpr float DEFAULT_DUNGEON_BOSS_TIME = 30;
inline constexpr int RING_DUNGEON_CARD_NUMBER = 3;  // doors to choose from on each floor, with a card on each
inline constexpr int RING_DUNGEON_MAX_FLOOR = 15;
inline constexpr int RING_DUNGEON_WATCH_AD_REFRESH_CARD_MAX_NUMBER = 1;  // ads for other doors on each floor; members get more
inline constexpr int DUNGEON_TRAIT_BOSS_MAX_LEVEL = 400;
inline constexpr int MAX_LEVE_REWARD = 100;  // higher levels pay what this one does

inline constexpr GameplayMode MAIN_DUNGEON_MODES[] = {GameplayMode::gem_dungeon, GameplayMode::gold_dungeon, GameplayMode::relic_dungeon};
inline constexpr GameplayMode EVENT_DUNGEON_MODES[] = {GameplayMode::trait_dungeon, GameplayMode::ring_dungeon};

inline const DungeonFacts DUNGEONS[] = {
    {GameplayMode::gem_dungeon, MoneyType::dungeon_gem_key, MoneyType::gem, 2, 2, EarnSource::gem_dungeon, FeatureType::gem_dungeon,
        modal_dungeon_level_select, ScreenType::screen_dungeon_gem, MessageId::dungeon_gem_wave_change, MessageId::dungeon_gem_win,
        MessageId::dungeon_gem_run_out_of_time},
    {GameplayMode::gold_dungeon, MoneyType::dungeon_gold_key, MoneyType::gold, 2, 2, EarnSource::gold_dungeon, FeatureType::gold_dungeon,
        modal_dungeon_level_select, ScreenType::screen_dungeon_gold, {}, MessageId::dungeon_gold_win,
        MessageId::dungeon_gold_run_out_of_time},
    {GameplayMode::relic_dungeon, MoneyType::dungeon_relic_key, MoneyType::relic, 2, 2, EarnSource::relic_dungeon,
        FeatureType::relic_dungeon, modal_dungeon_level_select, ScreenType::screen_dungeon_relic, MessageId::dungeon_relic_wave_change,
        MessageId::dungeon_relic_win, MessageId::dungeon_relic_run_out_of_time},
    {GameplayMode::trait_dungeon, MoneyType::dungeon_trait_key, MoneyType::trait_key, 2, 2, EarnSource::trait_dungeon,
        FeatureType::trait_dungeon, modal_dungeon_trait_level_select, ScreenType::screen_dungeon_trait, {}, MessageId::dungeon_trait_win,
        MessageId::dungeon_trait_run_out_of_time},
    {GameplayMode::ring_dungeon, MoneyType::dungeon_ring_key, MoneyType::none, 1, 1, EarnSource::dungeon, FeatureType::ring_dungeon,
        modal_dungeon_ring_level_select, ScreenType::screen_dungeon_ring, {}, MessageId::dungeon_ring_win,
        MessageId::dungeon_ring_run_out_of_time},
};
}  // namespace DungeonConstant

// The facts of a dungeon. Those of any other mode are empty: no key, no views.
inline const DungeonFacts& DungeonFactsOf(GameplayMode mode) {
    static const DungeonFacts NONE;
    for (const DungeonFacts& facts : DungeonConstant::DUNGEONS)
        if (facts.mode == mode) return facts;
    return NONE;
}
