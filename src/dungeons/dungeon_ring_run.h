#pragma once
#include "dungeons/dungeon_ring_config_data.h"
#include "growth/ring_service.h"

// Part of a saved record that may be missing: null then.
template <class T>
struct SavedOptional : std::optional<T> {
    using std::optional<T>::optional;
    engine::Value Save() const { return this->has_value() ? engine::ToValue(**this) : engine::Value(); }
    bool Load(const engine::Value& saved) {
        this->reset();
        if (!saved.IsNull()) engine::LoadValue(this->emplace(), saved);
        return true;
    }
};

// One choice between three doors. All of them are reported when the climb is over, for those who balance the game.
struct RingTrackingData {
    int32_t Wave = 0;
    std::vector<int32_t> Options;  // the ids of the rooms behind the doors
    int32_t SelectedOption = 0;    // the id of the room that the player chose
    DESCRIBE(RingTrackingData, (Wave, Key("wave")), (Options, Key("options")), (SelectedOption, Key("selected_option")))
};

// A climb of the Ring Maker's Tower that is not over. Its ring grows from floor to floor, and the player gets it however the climb ends.
struct PlayerDungeonRing {
    int32_t EnteredLevel = 1;  // the chosen level: decides how large the doors' bonuses are, and which level a win opens
    int32_t CurrentLevel = 0;  // EnteredLevel plus the extra levels that a paid membership brings: decides how strong the foes are
    int32_t CurrentFloor = 1;
    bool IsSweep = false;              // each floor is won at once, without a fight
    int32_t WatchAdRefreshNumber = 0;  // ads watched on this floor, each to have its doors replaced by others
    bool IsFighting = false;           // a door has been chosen on this floor, and the fight behind it is not won yet
    SavedOptional<RingDungeonCardData> SelectingRingDungeonCard;  // the door that the player has chosen on this floor
    PlayerRing RingCreating;                                      // the ring that the player gets for this climb
    std::vector<EffectDataSave> RingTempBuff;                     // the hero's bonuses, which end with the climb
    std::vector<RingDungeonCardData> RingDungeonCards;            // the doors among which the player chooses on this floor
    std::vector<RingTrackingData> RingTracking;                   // the choices between doors so far, to be reported when the climb is over

    bool CanUpgradeRingRarity() const { return RingCreating.Rarity < RarityEnum::exotic; }
    DESCRIBE(PlayerDungeonRing, (EnteredLevel, Key("entered_level")), (CurrentLevel, Key("current_level")),
        (CurrentFloor, Key("current_floor")), (IsSweep, Key("is_sweep")), (WatchAdRefreshNumber, Key("watch_ad_refresh_number")),
        (IsFighting, Key("dungeon_ring_is_fighting")), (SelectingRingDungeonCard, Key("dungeon_ring_selecting_card")),
        (RingCreating, Key("ring_creating")), (RingTempBuff, Key("dungeon_ring_temp_buff")),
        (RingDungeonCards, Key("dungeon_ring_card_list")), (RingTracking, Key("card_tracking")))
};

// The result of a won floor or of leaving the tower. `ringReward` and `floor` are only set when the climb is over.
struct RingDungeonEndBattleLogicCode : ResultCode {
    using ResultCode::ResultCode;
    PlayerRing ringReward;
    int floor = 0;  // the floor on which the climb ended
};
