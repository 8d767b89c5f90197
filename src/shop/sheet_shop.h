#pragma once
#include "uikit/menu_messages.h"
#include "uikit/sheet_custom_menu_bar_controller.h"

// The shop's place in the bar: its tabs stand in its template. Argument: a GoToShopMessage, for one of them.
class SheetShop : public Sheet {
public:
    Task<> Initialize(Args) override { return customMenuBarController->Initialize(false); }
    Task<> WillEnter(Args args) override;
    Ref<SheetCustomMenuBarController> customMenuBarController;
    DESCRIBE(SheetShop, customMenuBarController)
};
