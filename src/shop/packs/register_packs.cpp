#include "shop/packs/register_packs.h"

#include "engine/templates.h"
#include "foundation/questions.h"
#include "outside/local_settings.h"
#include "playerdata/lasting_purchases.h"
#include "shop/membership/membership_views.h"
#include "shop/packs/shop_sheets.h"
#include "shop/purchases/first_purchase_service.h"
#include "shop/purchases/first_purchase_views.h"
#include "shop/purchases/iap_service.h"
#include "start/start_game.h"
#include "uikit/ads_service.h"
#include "uikit/turns.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

// Sets the functions that give the player the goods of a paid product, one for each kind of product.
static void SetHowPurchasesAreGivenOut() {
    const auto set = [](IAPProductType type, ShopGroup group) {
        IAPConfirmService::SetGrant(
            type, [group](const std::string& id, const Payment& payment) { return Packs().OnPurchase(group, id, payment); });
    };
    set(IAPProductType::shop_bundle, ShopGroup::bundle);
    set(IAPProductType::shop_special, ShopGroup::special);
    set(IAPProductType::shop_limited, ShopGroup::limited);
    set(IAPProductType::shop_gems, ShopGroup::gem);
    IAPConfirmService::SetGrant(
        IAPProductType::mine_market, [](const std::string&, const Payment&) { return true; });  // the mine's market gives out its own goods
    IAPConfirmService::SetGrant(IAPProductType::membership, [](const std::string&, const Payment& payment) {
        PlayerService::Of<MembershipService>().OnPurchaseMembershipPack(UiConstant::Modals, payment);
        return true;
    });
}

// Sets which packs are sold only once a feature is open, and which only until the player owns for good what they bring.
static void SetPackRules() {
    for (const PackType season : {PackType::honey_moon, PackType::mid_autumn, PackType::halloween, PackType::black_friday,
             PackType::christmas, PackType::valentine, PackType::woman_day, PackType::easter, PackType::may_day, PackType::children_day})
        ShopService::SetRule(season, {.feature = FeatureType::event_bundles});
    ShopService::SetRule(PackType::membership, {.feature = FeatureType::membership});
    ShopService::SetRule(PackType::trait, {.feature = FeatureType::trait});
    ShopService::SetRule(PackType::mini_game, {.feature = FeatureType::mini_game});
    ShopService::SetRule(PackType::remove_ad, {.isOwned = [] { return PlayerService::Of<AdsService>().GetRemoveAdRemainTime() < 0; }});
}

void RegisterPacks(engine::Game& game) {
    game.GetTemplates()
        .Register<ShopPackElement, ShopItemRewardUI, ShopCounter, SheetShopPacks, SheetShopLimited, ShopPackBlock, FirstPurchaseActivity,
            FirstPurchaseBtn, ModalMembership, MembershipBonus, ActivityMembershipDailyBonus, ModalMembershipDailyBonus,
            UIMembershipIcon>();
    PlayerService::Register<ShopService>(5);
    PlayerService::Register<MembershipService>(9);
    KeepLastingPurchase<PlayerMembershipCollection>("player_membership",
        [](PlayerMembershipCollection& chosen, PlayerMembershipCollection& other) { return chosen.Time().Join(other.Time()); });
    // The present for the first purchase is given only once, whichever save the player chooses.
    KeepLastingPurchase("player_shop", &PlayerShopCollection::IsFirstPurchase);
    KeepLastingPurchase("player_shop", &PlayerShopCollection::IsClaimedFirstPurchase);
    // Goods that can be used up are not copied from the other saved game: the chosen one only notes that they were given out.
    KeepLastingPurchase<PlayerShopCollection>("player_shop", [](PlayerShopCollection& chosen, PlayerShopCollection& other) {
        bool isAny = false;
        for (const PaidPurchase& purchase : other.Purchases)
            if (purchase.IsGranted && std::ranges::find(chosen.Purchases, purchase) == chosen.Purchases.end())
                chosen.KeepPurchase(purchase), isAny = true;
        return isAny;
    });
    // The server may have marked a code as used although its answer never came. So the claim goes on in the chosen saved game, unless that has
    // received the same gift already.
    KeepLastingPurchase<PlayerShopCollection>("player_shop", [](PlayerShopCollection& chosen, PlayerShopCollection& other) {
        bool isAny = false;
        for (const GiftClaim& claim : other.GiftClaims)
            if (std::ranges::find(chosen.ReceivedGifts, claim.Code) == chosen.ReceivedGifts.end() &&
                std::ranges::find(chosen.GiftClaims, claim.Code, &GiftClaim::Code) == chosen.GiftClaims.end())
                chosen.GiftClaims.push_back(claim), isAny = true;
        return isAny;
    });
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<IAP::IAPProductsData>();
    tables.AddTableToPreload<Shop::ShopDataConfig>();
    tables.AddTableToPreload<Membership::MembershipDataConfig>();
    SetHowPurchasesAreGivenOut();
    SetPackRules();
    outside::SetLineCheck("prices.txt", [](const std::string& product, const std::string&) {
        return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(product) ? std::string()
                                                                                                                      : product;
    });
    ResourceService::SetConverter(ResourceType::select_hero_in_shop, [](const ResourceItem& item) {
        return std::vector<ResourceItem>{{ResourceType::hero, Packs().GetSelectedHeroInHeroPack(), item.ResourceBigNumber}};
    });

    // Purchases whose goods never arrived come first of all, then presents, then offers.
    StartGame::At(StartMoment::Playing, []() -> engine::Task<> { return IAPConfirmService::Listen(), engine::Task<>(); });
    // The present for the first purchase waits until the player has seen the goods that have just come.
    Turns::AddDailyStep(ViewQueueTurn::Reward, []() -> engine::Task<> {
        const auto thank = []() -> engine::Task<> {
            if (FirstPurchaseService::IsPresentWaiting()) co_await Turns::Open(ActivityType::activity_first_purchase);
        };
        return Turns::WaitForHomeScreen(ViewQueueTurn::Reward, thank), engine::Task<>();
    });
    Turns::AddDailyStep(ViewQueueTurn::Offer, &FirstPurchaseService::CheckShowFirstPurchase);
    Sub(&game, MessageId::unlock_feature_has_new_unlocked,
        [](const Message&) { Turns::Wait(ViewQueueTurn::Offer, &FirstPurchaseService::CheckShowFirstPurchase); });

    Singleton::Of<NotificationService>().SetTest(
        NotificationType::shop_limited, [] { return Packs().GetShowNotificationTypeShopLimted(); });
    Asked().setPaymentTime = &IAPConfirmService::CorrectPaymentTime;
    Asked().hasClaimedFirstPurchase = [] { return Packs().IsClaimedFirstPurchase(); };
    Asked().isHeroInShopBundle = [](int heroId) { return Packs().IsHeroInShopBundle(heroId); };
    Asked().surpriseGiftSeconds = []() -> std::optional<double> {
        for (const PackType type : {PackType::surprise_gift_1, PackType::surprise_gift_2, PackType::surprise_gift_3})
            if (Packs().GetSurprisePackRemainTime(type) > 0 && Packs().CheckCanShowSurprisePack(type))
                return Packs().GetSurprisePackRemainTime(type);
        return std::nullopt;
    };
}

// Makes the membership's daily gift open at the start of the game and of each day, if it can be claimed.
void RegisterMembersGift() {
    Turns::AddDailyStep(ViewQueueTurn::Reward, []() -> engine::Task<> {
        if (PlayerService::Of<MembershipService>().CanClaimDailyBonus())
            co_await Turns::Open(ActivityType::activity_membership_daily_bonus);
    });
}
