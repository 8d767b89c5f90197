#pragma once
#include "foundation/view_types.h"

// Comes with go_to_main_menu_sheet: a place of the bar at the bottom.
struct GotoMainMenuSheet {
    ::SheetType SheetType = ::SheetType::sheet_hero;
    int TargetId = -1;  // what to show there; -1 for nothing in particular
};

// Comes with go_to_shop_sheet: a tab of the shop.
struct GoToShopMessage {
    ::SheetType SheetType = ::SheetType::sheet_summon;
    int TargetId = -1;
};
