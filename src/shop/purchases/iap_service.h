#pragma once
// Purchases for money: prices, buying, and how the goods arrive. The store keeps a purchase until its goods are on the disk: if the game is
// killed in between, they arrive at the next start, once.
#include <functional>
#include <string>

#include "outside/store.h"
#include "playerdata/payment.h"
#include "shop/purchases/iap_products_data.h"

class IAPService {
public:
    std::string GetPriceStringById(const std::string& gameProductId) const;
    std::string GetPriceFromCsv(const std::string& gameProductId) const;
    float GetBasePriceFromCsv(const std::string& gameProductId) const;  // -1 for what is not in the catalogue
    // Asks the store for the purchase, and ends when it has answered. IAPConfirmService gives out the goods, now or later. Does nothing
    // while another purchase is being made or this product is on its way. `chosen` is what the player has chosen of the contents; it comes
    // back as Payment::Chosen.
    engine::Task<> PurchasePack(std::string gameProductId, std::string name, engine::Value chosen = {});
    // Whether the product, or a combo with it, is paid and not delivered yet.
    bool IsPurchasePending(const std::string& gameProductId) const;
    // Set by the feature that sells combos: which of them contain a product.
    static void SetComboFinder(std::function<std::vector<std::string>(const std::string& partProductId)> combosWith);
    // Gives out the product of a gift code, or a part of a combo.
    void GiftCodeIAPPack(const std::string& gameProductId, const Payment& payment = {});
    static std::string Notice();  // the store's note, which the shop page shows on a sign; empty: there is none

private:
    bool _isBuying = false;
};

// Gives views the prices of products, as text.
struct IAPHelper {
    static std::string GetPrice(const std::string& gameProductId);
};

// Gives out what was paid. The feature that owns a kind of product sets how, once, in its Register function:
//
//   IAPConfirmService::SetGrant(IAPProductType::battle_pass,
//       [](const std::string& id, const Payment& payment) { return PlayerService::Of<BattlePassService>().On…(id, payment); });
class IAPConfirmService {
public:
    // Gives out the goods of a product. False: the feature does not know the product.
    using Grant = std::function<bool(const std::string& gameProductId, const Payment& payment)>;
    static void SetGrant(IAPProductType type, Grant grant);  // sets the function that gives out products of this kind
    static bool CanGrant(IAPProductType type);  // whether the game can give out products of this kind: SetGrant was called for it
    static void Listen();                       // from now on the store reports purchases to OnPurchaseSuccess

    static bool OnPurchaseSuccess(const outside::Purchase& purchase);  // false: the player has yet to choose the saved game that gets it
    static void CorrectPaymentTime(const std::string& number, engine::DateTime at);  // sets a purchase's time of payment, also in the store
    // Gives the player the goods of the product. False: no feature gives out products of this kind, or the feature does not know this one.
    static bool OnPurchaseSuccessAction(const IAPProductCsv& product, const Payment& payment = {});
};
