// Buys every pack of the shop as often as it is for sale, and one without a limit once, but only if this kind of player buys everything.
#include "playcurve/feature_player.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/unlock_feature_service.h"

namespace {

class ShopPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        if (person->buysEverything && Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::shop)) BuyEverything();
        if (PlayerService::Of<MembershipService>().CanClaimDailyBonus()) PlayerService::Of<MembershipService>().OnClaimDailyBonus();
        co_return;
    }
    static void BuyEverything() {
        ShopService& shop = PlayerService::Of<ShopService>();
        for (const ShopGroup group : {ShopGroup::bundle, ShopGroup::special, ShopGroup::limited, ShopGroup::gem})
            for (const PlayerShop* pack : shop.GetPacks(group)) {
                const std::string product = pack->PackData.gameProductId;
                const bool isEndless = pack->PackData.limitNumber == ShopConstant::UNLIMIT_NUMBER;
                while (shop.IsForSale(group, *pack) && shop.CanPurchase(group, product).IsSuccess() &&
                       !(isEndless && pack->NumberBought > 0)) {
                    Singleton::Of<IAPService>().GiftCodeIAPPack(product);
                    if (pack->PackData.packType == PackType::membership)
                        break;  // purchases of a membership are not counted, so this loop would never end
                }
            }
        if (shop.CanClaimFirstPurchase()) shop.ClaimFirstPurchase();
    }
};
const RegisterFeaturePlayer<ShopPlayer> shop;

}  // namespace
