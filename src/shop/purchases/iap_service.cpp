#include "shop/purchases/iap_service.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "analytics/tool_tracking_service.h"
#include "analytics/tracking_service.h"
#include "engine/scoped_flag.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "shop/packs/shop_service.h"

using engine::Task;

static outside::Store& Store() { return *outside::Outside::Get().store; }
static const IAP::IAPProductsData& Catalogue() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>(); }

// ---------------------------------------------------------------- buying

std::string IAPHelper::GetPrice(const std::string& gameProductId) { return Singleton::Of<IAPService>().GetPriceStringById(gameProductId); }

std::string IAPService::GetPriceStringById(const std::string& gameProductId) const {
    const std::string price = Store().Price(gameProductId);
    return price.empty() ? GetPriceFromCsv(gameProductId) : price;
}

std::string IAPService::GetPriceFromCsv(const std::string& gameProductId) const {
    const IAPProductCsv* product = Catalogue().TryGetProductData(gameProductId);
    return product ? LocalizeService::GetLocalizedString("price_in_dollars", {product->GetStorePrice()}) : std::string();
}

float IAPService::GetBasePriceFromCsv(const std::string& gameProductId) const {
    const IAPProductCsv* product = Catalogue().TryGetProductData(gameProductId);
    return product ? product->GetStorePrice() : -1;
}

std::string IAPService::Notice() { return Store().Notice(); }

namespace {
struct Combos {
    std::function<std::vector<std::string>(const std::string&)> with;  // returns the combos that contain a product
};
}  // namespace

void IAPService::SetComboFinder(std::function<std::vector<std::string>(const std::string&)> combosWith) {
    Singleton::Of<Combos>().with = std::move(combosWith);
}

bool IAPService::IsPurchasePending(const std::string& gameProductId) const {
    const auto& combosWith = Singleton::Of<Combos>().with;
    return Store().IsPurchasePending(gameProductId) ||
           (combosWith &&
               std::ranges::any_of(combosWith(gameProductId), [](const std::string& combo) { return Store().IsPurchasePending(combo); }));
}

Task<> IAPService::PurchasePack(std::string gameProductId, std::string name, engine::Value chosen) {
    if (_isBuying || IsPurchasePending(gameProductId)) co_return;
    const engine::ScopedFlag buying(_isBuying);
    Analytics::Log("purchase_click", {{"product_id", gameProductId}});
    outside::Store::Offer offer{gameProductId, std::move(name), GetPriceFromCsv(gameProductId)};
    if (!chosen.IsNull()) offer.chosen = engine::WriteJson(chosen);
    const auto outcome = co_await Store().Buy(std::move(offer), engine::Game::Current().Forever());
    if (outcome == outside::Store::Outcome::Refused)
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("purchase_refused"));
    if (outcome == outside::Store::Outcome::Pending)
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("purchase_on_its_way"));
}

void IAPService::GiftCodeIAPPack(const std::string& gameProductId, const Payment& payment) {
    if (const IAPProductCsv* product = Catalogue().TryGetProductData(gameProductId))
        IAPConfirmService::OnPurchaseSuccessAction(*product, payment);
}

// ---------------------------------------------------------------- the goods

namespace {
// The functions that give out what was bought, one for each kind of product.
struct Grants {
    std::map<IAPProductType, IAPConfirmService::Grant> byType;
    std::vector<ISubscription> accountChangeListeners;
};
}  // namespace

// The functions that SetGrant was given: each gives out one kind of product.
static Grants& GetGrants() { return Singleton::Of<Grants>(); }

void IAPConfirmService::SetGrant(IAPProductType type, Grant grant) { GetGrants().byType[type] = std::move(grant); }
bool IAPConfirmService::CanGrant(IAPProductType type) { return GetGrants().byType.contains(type); }

// Whether a damaged file has cost the player only the list of purchases, and not the goods themselves.
static bool HasLostPurchaseList() {
    const auto record = PlayerSaveLoadService::Slot<PlayerShopCollection>("player_shop").GetSnapshot();
    return (!record || record->Purchases.empty()) && PlayerService::Of<TrackingService>().GetIAPCount() > 0;
}

void IAPConfirmService::Listen() {
    Store().Listen(PlayerSaveLoadService::CurrentPlayerId(), [hasLostList = HasLostPurchaseList()](const outside::Purchase& purchase) {
        auto& shop = PlayerService::Of<ShopService>();
        if (purchase.given.IsSet() && hasLostList && !shop.FindPurchase(purchase.number))
            shop.KeepPurchase({{purchase.number, purchase.given}, true, true});
        return OnPurchaseSuccess(purchase);
    });
    std::vector<ISubscription>& accountChangeListeners = GetGrants().accountChangeListeners;
    if (!accountChangeListeners.empty()) return;
    for (const MessageId change : {MessageId::select_snapshot_finish, MessageId::on_binding_success})
        accountChangeListeners.push_back(Sub(&GetGrants(), change, [](const Message&) { Listen(); }));
}

// Gives out the goods of a purchase that the store reports, once for each saved game. A game that does not know a purchase whose goods were
// given out before is an older copy that was put back, or a new game in its place: it gets the goods as well.
bool IAPConfirmService::OnPurchaseSuccess(const outside::Purchase& purchase) {
    // The player has signed in to an account and has yet to choose between two saved games: goods in the game that he drops would be lost.
    auto& account = PlayerService::Of<PlayerAuthService>();
    if (!account.IsSelectedConflictData() || account.GetPlayerId() != PlayerSaveLoadService::CurrentPlayerId()) return false;
    auto& shop = PlayerService::Of<ShopService>();
    const PaidPurchase* known = shop.FindPurchase(purchase.number);
    PaidPurchase noted = known ? *known : PaidPurchase{{purchase.number, purchase.given}};
    if (noted.IsDone && purchase.given.IsSet()) return true;
    if (!noted.IsGranted) {
        Payment payment{noted};
        payment.At = purchase.given.IsSet() ? purchase.given : TimeService::CurrentTime();
        engine::ParseJson(purchase.chosen, payment.Chosen);
        if (const IAPProductCsv* product = Catalogue().TryGetProductData(purchase.product)) {
            noted.IsGranted = OnPurchaseSuccessAction(*product, payment);
            LogHelper::Log("[IAP PROCESS] PURCHASE SUCCESS of GAME PRODUCT ID=" + purchase.product);
            ToolTrackingService::TrackEvent("pack_purchase", {purchase.product, fmt::format("{}", product->googlePlayPrice)});
        } else {
            LogHelper::LogError("[IAP PROCESS] Not have data of GAME PRODUCT ID=" + purchase.product);
        }
        if (!known) PlayerService::Of<TrackingService>().IncreaseIAP();
        noted.At = payment.At;
        shop.KeepPurchase(noted);
    }
    // Goods that this version cannot give out stay at the store, for a version that can.
    if (ShopService::SaveToDiskNow() && noted.IsGranted && Store().Acknowledge(noted.Number, noted.At)) {
        noted.IsDone = true;
        shop.KeepPurchase(noted);
    }
    return true;
}

void IAPConfirmService::CorrectPaymentTime(const std::string& number, DateTime at) {
    auto& shop = PlayerService::Of<ShopService>();
    const PaidPurchase* known = shop.FindPurchase(number);
    if (!known) return;
    PaidPurchase corrected = *known;
    corrected.At = at;
    shop.KeepPurchase(corrected);
    if (corrected.IsDone) Store().Acknowledge(number, at);
}

bool IAPConfirmService::OnPurchaseSuccessAction(const IAPProductCsv& product, const Payment& payment) {
    auto& shop = PlayerService::Of<ShopService>();
    if (!shop.IsFirstPurchase()) shop.SetFirstPurchase();
    const auto grant = GetGrants().byType.find(product.gameProductType);
    return grant != GetGrants().byType.end() && grant->second(product.gameProductId, payment);
}
