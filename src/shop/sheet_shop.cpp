#include "shop/sheet_shop.h"

Task<> SheetShop::WillEnter(Args args) {
    if (const auto* target = args.Get<GoToShopMessage>(0)) customMenuBarController->GoToSheet(target->SheetType, target->TargetId);
    else customMenuBarController->GoToFirstSheet();
    return {};
}
