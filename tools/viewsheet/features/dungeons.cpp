#include "battle/gameplay_mode.h"
#include "economy/money_type.h"
#include "viewsheet/feature_views.h"

namespace {

const ViewArguments levels("modal_dungeon_level_select", [] { return Args{GameplayMode::gold_dungeon}; });
const ViewArguments keys("modal_not_enough_dungeon_key", [] { return Args{static_cast<int>(MoneyType::dungeon_gold_key)}; });
const ViewArguments reward("modal_dungeon_clear_reward", [] {
    return Args{static_cast<int>(MoneyType::gold), BigNumber(UnitType::B, 48.6f)};
});

}  // namespace
