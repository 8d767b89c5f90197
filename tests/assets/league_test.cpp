// What the angry giant's league needs of its tables.
#include <set>

#include "economy/resource_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_products_data.h"
#include "support/game_test.h"

using namespace EventAngryGiant;
using Rank = EventAngryGiantRankType;

namespace {

// Checks that a table has every level from `first` to 60. A missing one would be easier than all others.
template <class Row, class Check>
void CheckLevels(const std::map<int, Row>& levels, int first, Check check) {
    ASSERT_FALSE(levels.empty());
    EXPECT_EQ(levels.begin()->first, first);
    EXPECT_EQ(levels.rbegin()->first, 60);
    EXPECT_EQ(levels.size(), static_cast<size_t>(60 - first + 1)) << "a gap";
    const Row* before = nullptr;
    for (const auto& [level, row] : levels) {
        SCOPED_TRACE(level);
        check(row, std::exchange(before, &row));
    }
}

void CheckRewards(const std::vector<ResourceItemCsv2>& rewards) {
    for (const ResourceItemCsv2& reward : rewards) {
        const ResourceItem item = reward.ToResourceItem();
        // A random item needs no icon: the player sees the item that he gets instead.
        const bool isRandomItem = item.ResourceType == ResourceType::item_random;
        EXPECT_TRUE(reward.resourceValue > 0 && ResourceService::CanGive(reward) &&
                    (isRandomItem || LoadSpriteService::LoadIcon(item.ResourceType, item.ResourceId)))
            << item.GetKeyCheckSame();
        EXPECT_NE(item, ResourceItem(MoneyType::gold, {})) << "gold soon grows past what a row can say";
    }
}

}  // namespace

TEST(Assets, TheGiantsLeagueIsComplete) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& data = PlayerService::Of<EventAngryGiantService>().Data();
    EXPECT_TRUE(data.config.battleDuration > 0 && data.config.maxKeyReset > 0 && data.config.numberRefreshShopFree > 0);
    EXPECT_GE(data.specialPackBonus.bonusCandyBattle, 1) << "a factor";
    for (const auto& member : engine::EnumMembers<Rank>()) {
        SCOPED_TRACE(member.name);
        const Rank rank = static_cast<Rank>(member.value);
        ASSERT_TRUE(data.battleConfigMap.contains(rank) && data.battleRewardMap.contains(rank) && data.rankConfigMap.contains(rank));
        CheckLevels(data.battleConfigMap.at(rank), 1, [](const AngryGiantBattleLevelCsv& row, const AngryGiantBattleLevelCsv* before) {
            EXPECT_GT(BigNumber(row.healthStat), before ? BigNumber(before->healthStat) : BigNumber());
            EXPECT_GT(BigNumber(row.attackStat), BigNumber());
        });
        CheckLevels(data.battleRewardMap.at(rank), 0,
            [&data](const AngryGiantBattleRewardLevelCsv& row, const AngryGiantBattleRewardLevelCsv* before) {
                for (const ResourceItemCsv2& reward : row.rewards) {
                    const double withPack = reward.resourceValue * static_cast<double>(data.specialPackBonus.bonusCandyBattle);
                    EXPECT_EQ(withPack, std::floor(withPack)) << "half a sweet is shown and never counted";
                }
                EXPECT_GT(row.trophyReward, before ? before->trophyReward : 0);
                EXPECT_FALSE(row.rewards.empty());
                CheckRewards(row.rewards);
            });
        int place = 0;
        for (const AngryGiantRankPositionCsv& row : data.rankConfigMap.at(rank)) {
            EXPECT_EQ(row.rankPosition, ++place);
            EXPECT_FALSE(row.promotion == EventAngryGiantPromotion::demote && rank == Rank::tin) << place;
            EXPECT_FALSE(row.promotion == EventAngryGiantPromotion::promote && rank == Rank::diamond) << place;
            EXPECT_TRUE(place > 3 || !row.rewards.empty()) << "its chest is empty";
            CheckRewards(row.rewards);
        }
        EXPECT_EQ(place, 10);
        const AngryGiantRankPlayerCsv& rivals = data.GetAngryGiantRankBot(rank);
        EXPECT_EQ(rivals.rankType, rank);
        EXPECT_TRUE(rivals.easyPlayerPlayTime > 0 && rivals.easyPlayerPlayTime <= rivals.normalPlayerPlayTime &&
                    rivals.normalPlayerPlayTime <= rivals.hardPlayerPlayTime);
        EXPECT_TRUE(LoadSpriteService::LoadAngryGiantRankIcon(rank) && LocalizeService::Has(member.name));
    }
    const std::set<std::string> names(data.botNames.begin(), data.botNames.end());
    EXPECT_EQ(names.size(), 60u);
    for (const std::string& name : names) EXPECT_TRUE(!name.empty() && name.size() <= 12) << name;
}

TEST(Assets, TheSweetShopSellsWhatItMay) {
    GameTest game;
    const auto& data = PlayerService::Of<EventAngryGiantService>().Data();
    for (const AngryGiantShopRewardCsv& row : data.shopDailyRewards) {
        SCOPED_TRACE(row.id);
        EXPECT_TRUE(row.rate > 0 && row.candyCost > 0);
        CheckRewards({row.reward});
        if (row.reward.resourceType == ResourceType::money)
            EXPECT_FALSE(engine::EnumName(static_cast<MoneyType>(row.reward.resourceId)).starts_with("dungeon_")) << "no keys for candy";
    }
    Player::HeroUnlockConditionCsv won;
    EXPECT_TRUE(PlayerService::Of<HeroService>().GetHeroUnlockCondition(data.angryGiantShopHeroCsv.heroId, won) &&
                won.unlockCondition == HeroUnlockConditionType::guardian_domain)
        << "whose page leads here";
    EXPECT_GT(data.angryGiantShopHeroCsv.cost, 0);

    const auto& shop = PlayerService::Of<ShopService>().ShopData();
    const ShopIAPCsv* pack = shop.Find(ShopGroup::special, "special_ultimate_guardian");
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->packType, PackType::event_angry_giant);
    EXPECT_EQ(
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(pack->gameProductId)->gameProductType,
        IAPProductType::ultimate_guardian_pack);
    EXPECT_EQ(std::ranges::count(shop.limited, PackType::event_angry_giant, &ShopIAPCsv::packType), 2);
}

// A pause between two seasons would cost every player a rank.
TEST(Assets, TheLeaguesSeasonsFollowEachOther) {
    GameTest game;
    auto load = EventService::GetActiveEventTimes();
    ASSERT_TRUE(game.PlayUntil([&] { return load.IsDone(); }, 5));
    const EventTime* league = Singleton::Of<ServerAdminLoadService>().EventTimes().Find(EventType::event_angry_giant);
    ASSERT_TRUE(league);
    EXPECT_EQ(league->Interval, league->SeasonDuration);
    EXPECT_EQ(league->FirstSeason.DayOfWeek(), 1);
}
