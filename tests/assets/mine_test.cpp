// What the rules of the mine need of its tables.
#include "economy/resource_service.h"
#include "heroes/hero_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_products_data.h"
#include "sidemodes/mine/miner_service.h"
#include "support/game_test.h"

TEST(Assets, TheMinePaysRecruitsAndTrades) {
    GameTest game;
    const auto& mine = PlayerService::Of<MinerService>().Config();
    EXPECT_TRUE(mine.maxTimePlayFree > 0 && mine.expMineReceived > 0);
    int level = 0, reward = 0;
    for (const MineIdleConfigCsv& row : mine.idleLevels) {
        EXPECT_EQ(row.level, ++level);
        EXPECT_GT(row.rewardQuantity, std::exchange(reward, row.rewardQuantity)) << level;
        EXPECT_TRUE(row.expRequire > 0 || level == 1) << level;
    }
    EXPECT_GT(level, 0);

    auto& heroes = PlayerService::Of<HeroService>();
    EXPECT_GT(mine.heroRecruits.size(), 1u) << "the page has arrows";
    for (const MinerHeroRecruitCsv& row : mine.heroRecruits) {
        Player::HeroUnlockConditionCsv won;
        EXPECT_TRUE(heroes.GetHeroUnlockCondition(row.heroId, won)) << row.heroId;
        EXPECT_EQ(won.unlockCondition == HeroUnlockConditionType::mine_market, &row == &mine.heroRecruits.front())
            << row.heroId << ": whose page leads here comes first";
        EXPECT_TRUE(row.cost > 0 && row.recruitRequire > 0 && row.timeRecruit > 0) << row.heroId;
    }

    std::map<MinerMarketItemType, int> offers;
    bool hasStones = false;
    for (const MinerMarketItemCsv& row : mine.marketItemList) {
        SCOPED_TRACE(row.reward.ToResourceItem().GetKeyCheckSame());
        ++offers[row.type];
        hasStones = hasStones ||
                    (row.type == MinerMarketItemType::stable && row.reward.ToResourceItem() == ResourceItem(MoneyType::elder_stone, {}));
        EXPECT_TRUE(row.cost > 0 && row.reward.resourceValue > 0 && ResourceService::CanGive(row.reward));
        EXPECT_NE(row.reward.ToResourceItem(), ResourceItem(MoneyType::gold, {})) << "gold soon grows past what a row can say";
        EXPECT_EQ(row.rate > 0, row.type == MinerMarketItemType::random);
    }
    EXPECT_TRUE(hasStones) << "whoever lacks them is sent here";
    EXPECT_GT(offers[MinerMarketItemType::random], 0);
}

TEST(Assets, TheMinesPacksAreSold) {
    GameTest game;
    const auto& shop = PlayerService::Of<ShopService>().ShopData();
    const ShopIAPCsv* special = shop.Find(ShopGroup::special, PlayerService::Of<MinerService>().Config().shopSpecialGameProductId);
    ASSERT_TRUE(special);
    EXPECT_EQ(special->id, 8);
    const IAPProductCsv* product =
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(special->gameProductId);
    EXPECT_TRUE(product && product->gameProductType == IAPProductType::mine_special_pack);
    const auto crystals = std::ranges::find(shop.limited, PackType::mine, &ShopIAPCsv::packType);
    ASSERT_NE(crystals, shop.limited.end());
    EXPECT_EQ(crystals->rewards.front().ToResourceItem(), ResourceItem(MoneyType::crystal, {}));
}
