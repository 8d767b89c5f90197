#pragma once
#include "uikit/menu_messages.h"
#include "uikit/sheet_custom_menu_bar_controller.h"

// The shop, which opens from the menu bar. Its tabs are listed in its template. Optional argument: a GoToShopMessage that names one.
class SheetShop : public Sheet {
public:
    Task<> Initialize(Args) override { return customMenuBarController->Initialize(false); }
    Task<> WillEnter(Args args) override;
    Ref<SheetCustomMenuBarController> customMenuBarController;
    DESCRIBE(SheetShop, customMenuBarController)
};
