#pragma once
#include "foundation/view_types.h"

// The payload of go_to_main_menu_sheet, which opens a page of the bar at the bottom.
struct GotoMainMenuSheet {
    ::SheetType SheetType = ::SheetType::sheet_hero;
    int TargetId = -1;  // the item to show on that page; -1: none in particular
};

// The payload of go_to_shop_sheet, which opens a tab of the shop.
struct GoToShopMessage {
    ::SheetType SheetType = ::SheetType::sheet_summon;
    int TargetId = -1;
};
