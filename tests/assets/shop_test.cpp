// Checks that the code and the other pages can work with the shop's tables.
#include <set>

#include "campaign/campaign_service.h"
#include "dungeons/dungeon_modes.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_pack_element.h"
#include "shop/purchases/iap_products_data.h"
#include "support/game_test.h"
#include "uikit/turns.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_not_enough_dungeon_key;

namespace {

bool Has(const ShopIAPCsv* row, ResourceType type, int id = -1) {
    return row && std::ranges::any_of(
                      row->rewards, [&](const ResourceItemCsv2& r) { return r.resourceType == type && (id < 0 || r.resourceId == id); });
}
bool Has(const ShopIAPCsv* row, MoneyType money) { return Has(row, ResourceType::money, static_cast<int>(money)); }

}  // namespace

TEST(ShopTables, HaveWhatIsAskedOfThem) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& shop = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Shop::ShopDataConfig>();
    const auto& catalogue = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>();
    const std::map<ShopGroup, std::set<IAPProductType>> types = {
        {ShopGroup::bundle, {IAPProductType::shop_bundle}},
        {ShopGroup::limited, {IAPProductType::shop_limited}},
        {ShopGroup::gem, {IAPProductType::shop_gems}},
        {ShopGroup::special, {IAPProductType::shop_special, IAPProductType::membership, IAPProductType::mine_special_pack,
                                 IAPProductType::world_land_pack, IAPProductType::zodiac_pack, IAPProductType::ultimate_guardian_pack}},
    };
    std::set<std::string> products;
    for (const auto& [group, allowed] : types) {
        for (const auto& [id, row] : shop.Packs(group)) {
            const auto wrong = [&, id = id](const char* what) { ADD_FAILURE() << engine::EnumName(group) << " " << id << ": " << what; };
            const IAPProductCsv* product = catalogue.TryGetProductData(row.gameProductId);
            if (!product || !allowed.contains(product->gameProductType)) wrong("it would be paid and never given");
            if (!products.insert(row.gameProductId).second) wrong("another pack has its product");
            if (!LocalizeService::Has(row.packName)) wrong("it has no name");
            if ((row.packType == PackType::ad) != row.isFree)
                wrong("an ad pays for it, and its button asks for money, or the other way round");
            if (Has(&row, MoneyType::gold)) wrong("gold soon grows past what a row can say");
            if (row.rewards.empty()) wrong("it is empty");
            const bool isSeason = group == ShopGroup::bundle && row.packType != PackType::none && row.packType != PackType::hero &&
                                  row.packType < PackType::surprise_gift_1;
            if (isSeason && !row.IsHaveTimeLimit()) wrong("without days of its own it would be sold for ever");
            const std::string cover = group == ShopGroup::bundle    ? "bundle_shop/shop_bundle_" + row.backgroundPath
                                      : group == ShopGroup::special ? "special_shop/" + row.backgroundPath
                                      : group == ShopGroup::gem     ? "limited_shop/gem_icon_pack_" + std::to_string(id)
                                                                    : "limited_shop/shop_limited_holder_item_" + row.backgroundPath;
            if (!game.Game().GetAtlases().Find(cover)) wrong("it has no cover");
        }
    }
    // Find a pack by its id. Other pages ask for the packs below by these ids, so each has to contain what its page promises.
    const auto bundle = [&](int id) { return shop.bundlePacks.Find(id); };
    const auto limited = [&](int id) { return shop.limitedPacks.Find(id); };
    EXPECT_TRUE(Has(bundle(1), ResourceType::hero, 108) && bundle(1)->packType == PackType::hero);
    EXPECT_TRUE(Has(bundle(16), MoneyType::elder_stone));
    EXPECT_TRUE(Has(bundle(17), ResourceType::select_hero_in_shop) && Has(bundle(17), MoneyType::exp_shard));
    EXPECT_TRUE(Has(limited(13), MoneyType::event_angry_giant_key) && Has(limited(14), MoneyType::candy));
    EXPECT_TRUE(Has(limited(7), MoneyType::ore) && limited(7)->resetType == ShopResetType::weekly);
    for (const ShopResetType time : {ShopResetType::daily, ShopResetType::weekly})
        EXPECT_TRUE(std::ranges::any_of(shop.limited, [time](const ShopIAPCsv& row) {
            return row.resetType == time && Has(&row, MoneyType::zodiac_ticket);
        })) << engine::EnumName(time);
    // The profit on the pack's badge has to be true even for the cheapest of its heroes. A hundred gems count as a dollar.
    for (const auto& [heroId] : shop.heroIdInHeroPacks) {
        Player::HeroUnlockConditionCsv price;
        ASSERT_TRUE(PlayerService::Of<HeroService>().GetHeroUnlockCondition(heroId, price)) << heroId;
        const float dollars = catalogue.TryGetProductData(bundle(17)->gameProductId)->GetStorePrice();
        EXPECT_GE(static_cast<float>(price.spentQuantity) / (100 * dollars), bundle(17)->packProfit - 0.1f) << heroId;
    }
    const std::map<int, PackType> specials = {{1, PackType::auto_booster}, {7, PackType::membership}, {8, PackType::mine},
        {9, PackType::world_land}, {10, PackType::zodiac}, {11, PackType::event_angry_giant}};
    for (const auto& [id, type] : specials) EXPECT_TRUE(shop.specialPacks.Find(id) && shop.specialPacks.Find(id)->packType == type) << id;
}

// The texts about the club, which is the membership, have to name the numbers of its table.
TEST(ShopTables, TheClubPromisesWhatItGives) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& members = PlayerService::Of<MembershipService>();
    EXPECT_EQ(members.GetRingDungeonRingLevelBonus(), 1);
    EXPECT_EQ(members.GetRingDungeonWatchAdBonus(), 1);
    for (const engine::Locale& locale : LocalizeService::AvailableLocales()) {
        LocalizeService::SelectLocalize(locale);
        const std::string tower = LocalizeService::GetLocalizedString("preview_membership_quick_explore");
        EXPECT_NE(tower.find(" " + std::to_string(members.GetMiniGameUnlockFloor()) + " "), std::string::npos) << tower;
        EXPECT_NE(tower.find(LocalizeService::GetLocalizedString("tower_auto")), std::string::npos)
            << "that is what the button is called: " << tower;
        const std::string gift = LocalizeService::GetLocalizedString("preview_membership_daily_reward");
        for (const ResourceItem& line : members.GetDailyBonusRewards())
            EXPECT_NE(gift.find(" " + std::to_string(line.ResourceBigNumber.GetValueInInteger()) + " "), std::string::npos) << gift;
    }
    EXPECT_EQ(members.GetDaysOfOnePurchase(), 30) << "its pack says a month";
}

// Whoever lacks a key can buy it, from the first day of its dungeon on.
TEST(ShopTables, EveryKeyIsSoldWhereItIsMissing) {
    GameTest game;
    game.Start();
    const auto& features = Singleton::Of<UnlockFeatureService>();
    for (const DungeonFacts& dungeon : DungeonConstant::DUNGEONS) {
        const auto* row = features.Find(dungeon.feature);
        ASSERT_TRUE(row && row->conditions.front().unlockCondition == UnlockConditionType::campaign);
        PlayerService::Of<CampaignService>().CheatState(row->conditions.front().conditionValue);
        Turns::Clear();
        UIService::OpenModal(modal_not_enough_dungeon_key, {static_cast<int>(dungeon.key)}, {.playAnimation = false});
        game.Play(0.5);
        std::vector<ShopPackElement*> packs;
        game.Find("modal_not_enough_dungeon_key")->GetAllBelow(packs, false);
        EXPECT_TRUE(std::ranges::any_of(packs, [&](const ShopPackElement* pack) {
            const PlayerShop* offer = PlayerService::Of<ShopService>().FindPack(ShopGroup::limited, pack->PackId());
            return pack->Owner().IsActive() && offer &&
                   (Has(&offer->PackData, dungeon.key) || Has(&offer->PackData, ResourceType::all_dungeon_key));
        })) << engine::EnumName(dungeon.key);
        UIService::CloseModal(false);
        game.Play(0.2);
    }
}
