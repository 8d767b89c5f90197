// Sets up the shop for pictures of its pages: the player has bought a few things before.
#include "playerdata/player_auth_service.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_service.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress shop([] {
    PlayerSaveLoadService::AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    ShopService& service = PlayerService::Of<ShopService>();
    service.OnActiveSurprisePack(PackType::surprise_gift_2);
    service.OnPurchaseShopLimitedPack("limited_free");
    service.OnPurchaseShopGemsPack("gem_gem_2");
    PlayerService::Of<MembershipService>().OnPurchaseMembershipPack(UiConstant::Modals);
    Turns::Clear();  // drops the pages that these purchases would open
});

}  // namespace
