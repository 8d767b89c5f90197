// Checks that the tables of the passes, and of the packs that are sold together (combos), have all that the code needs.
#include <fstream>
#include <set>

#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "shop/offers/segment_config_data.h"
#include "shop/packs/shop_data_config.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "shop/purchases/iap_products_data.h"
#include "social/quests/quest_config_data.h"
#include "support/game_test.h"

extern const ModalType modal_preview_hero_battle_pass;

namespace {

template <class Table>
const Table& Read() {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Table>();
}

// Checks the table of one pass. Each level needs a reward on each track: otherwise the pass's red dot stays lit, and the Flame Born pass never
// leaves the home screen.
void CheckPass(const PassConfigData& pass, size_t tracks, IAPProductType type) {
    ASSERT_EQ(pass.rewards.size(), static_cast<size_t>(Pass::MAX_LEVEL));
    EXPECT_GT(pass.expPerLevel, 0);
    int heroes = 0;
    for (int level = 1; level <= Pass::MAX_LEVEL; ++level) {
        const PassRewardCsv& row = pass.rewards[static_cast<size_t>(level) - 1];
        EXPECT_EQ(row.level, level);
        EXPECT_EQ(row.rewards.size(), tracks) << level;
        for (size_t track = 0; track < row.rewards.size(); ++track) {
            EXPECT_GT(row.rewards[track].resourceValue, 0) << level;
            const bool isHero = row.rewards[track].resourceType == ResourceType::hero;
            EXPECT_TRUE(!isHero || track == 1) << level;
            heroes += isHero;
        }
    }
    EXPECT_EQ(heroes, 1);
    for (const PassPackCsv& pack : pass.packs) {
        const IAPProductCsv* product = Read<IAP::IAPProductsData>().TryGetProductData(pack.gameProductId);
        EXPECT_TRUE(product && product->gameProductType == type) << pack.gameProductId << " would be paid and never given";
        for (const char* text : {"_0", "_1"}) EXPECT_TRUE(LocalizeService::Has(pack.packDes + text)) << pack.packDes;
    }
}

}  // namespace

// Before a season's hero is sold, the player sees his skill, then his name, then the price.
TEST(PassTables, EachHeroOfASeasonComesOnBeforeHeIsSold) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    ScreenNavigatorLauncher::Launch();
    for (const auto& row : Read<BattlePassConfigData>().heroes) {
        SCOPED_TRACE(row.heroId);
        UIService::OpenModal(modal_preview_hero_battle_pass, {row.heroId});
        const auto alpha = [&](const char* what) { return game.Find(std::string("modal_preview_hero_battle_pass/") + what)->alpha; };
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_preview_hero_battle_pass/skill") && alpha("skill") == 1; }, 4));
        EXPECT_EQ(alpha("heroNameCanvasGroup"), 0);
        ASSERT_TRUE(game.PlayUntil([&] { return alpha("heroNameCanvasGroup") == 1; }, 3));
        EXPECT_EQ(alpha("canvasGroup"), 0);
        EXPECT_TRUE(game.PlayUntil([&] { return alpha("canvasGroup") == 1; }, 2));
        game.Tap("modal_preview_hero_battle_pass/closeBtn");
        game.Play(1);
    }
}

TEST(PassTables, HaveWhatIsAskedOfThem) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& season = Read<BattlePassConfigData>();
    const auto& flame = Read<FlameBornPassConfigData>();
    CheckPass(season, 2, IAPProductType::battle_pass);
    CheckPass(flame, 3, IAPProductType::flame_born_pass);
    EXPECT_EQ(season.rewards[0].rewards[1].resourceType, ResourceType::hero);  // the premium track begins with the season's hero
    std::set<int> heroes;
    for (size_t i = 0; i < season.heroes.size(); ++i) {
        EXPECT_EQ(season.heroes[i].battlePassId, static_cast<int>(i));
        EXPECT_TRUE(heroes.insert(season.heroes[i].heroId).second && season.heroes[i].heroId != flame.heroId);
    }
    EXPECT_GE(heroes.size(), 7u);
    std::set<std::string> packs;
    for (const PassPackCsv& pack : flame.packs) packs.insert(pack.gameProductId);
    using F = FlameBornPassService;
    EXPECT_EQ(packs, (std::set<std::string>{F::PREMIUM_PRODUCT_ID, F::PREMIUM_PLUS_PRODUCT_ID, F::PREMIUM_PLUS_DISCOUNT_PRODUCT_ID}));
    // A daily quest shows the experience that stands in its row, but the passes add what their own tables say: both must be the same.
    for (const QuestDataConfig& quest : Read<Quest::DailyQuestDataConfig>().quests) {
        const RewardDataConfig *ofSeason = quest.FindReward(ResourceType::battle_pass_exp),
                               *ofFlame = quest.FindReward(ResourceType::flame_born_pass_exp);
        EXPECT_TRUE(ofSeason && ofSeason->rewardQuantity == season.expAdd && ofFlame && ofFlame->rewardQuantity == flame.expAdd)
            << quest.id;
    }
}

TEST(ComboTables, HaveWhatIsAskedOfThem) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& table = Read<SegmentConfigData>();
    const auto& catalogue = Read<IAP::IAPProductsData>();
    const auto& shop = Read<Shop::ShopDataConfig>();
    std::set<SegmentChildPackType> used;
    for (const ComboSegmentPackCsv& combo : table.combos) {
        const IAPProductCsv *sale = catalogue.TryGetProductData(combo.saleProductId),
                            *alone = catalogue.TryGetProductData(combo.originProductId);
        ASSERT_TRUE(sale && alone) << combo.productId;
        EXPECT_EQ(sale->gameProductType, IAPProductType::segment) << combo.productId;
        EXPECT_TRUE(LocalizeService::Has(combo.productId)) << combo.productId;
        EXPECT_TRUE(game.Game().GetAtlases().Find("combo/" + combo.backgroundPath)) << combo.productId;
        for (const SegmentChildPackType type : combo.childPackTypes)
            EXPECT_TRUE(table.childPacks.Contains(type) && used.insert(type).second) << combo.productId;
        const bool isWhole = std::ranges::all_of(
            combo.childPackTypes, [&](SegmentChildPackType type) { return !table.childPacks.Find(type)->rewards.empty(); });
        if (isWhole) EXPECT_LT(sale->GetStorePrice(), alone->GetStorePrice()) << combo.productId;
    }
    EXPECT_EQ(used.size(), engine::EnumMembers<SegmentChildPackType>().size());

    // A part of a combo that is also sold alone has to list exactly what that product gives. If a feature gives out the part, the feature's only
    // product must be the one that the part names.
    const std::map<SegmentChildPackType, IAPProductType> features = {{SegmentChildPackType::Market, IAPProductType::mine_special_pack},
        {SegmentChildPackType::Zodiac, IAPProductType::zodiac_pack}, {SegmentChildPackType::World, IAPProductType::world_land_pack},
        {SegmentChildPackType::UltimateGuardian, IAPProductType::ultimate_guardian_pack}};
    for (const SegmentChildPackCsv& part : table.children) {
        EXPECT_TRUE(LocalizeService::Has(part.childPackName)) << part.childPackName;
        if (const auto feature = features.find(part.childPackType); feature != features.end())
            for (const IAPProductCsv& product : catalogue.rows)
                EXPECT_EQ(product.gameProductType == feature->second, product.gameProductId == part.childPackProductId)
                    << part.childPackName;
        if (!part.IsProduct()) continue;
        std::vector<ResourceItemCsv2> given;
        if (const ShopIAPCsv* pack = shop.Find(ShopGroup::special, part.childPackProductId)) given = pack->rewards;
        for (const PassPackCsv& pack : Read<BattlePassConfigData>().packs)
            if (pack.gameProductId == part.childPackProductId) given = pack.rewards;
        const auto isSame = [](const ResourceItemCsv2& a, const ResourceItemCsv2& b) {
            return a.resourceType == b.resourceType && a.resourceId == b.resourceId && a.resourceValue == b.resourceValue;
        };
        EXPECT_TRUE(std::ranges::equal(part.rewards, given, isSame)) << part.childPackName << ": run build/bin/balance";
    }
    // Each combo is offered in some week of the local cloud.
    std::ifstream file(game.Game().GetOptions().assets / "cloud/recommendations/weeks.json");
    const std::string weeks((std::istreambuf_iterator<char>(file)), {});
    for (const ComboSegmentPackCsv& combo : table.combos)
        EXPECT_NE(weeks.find("\"" + combo.productId + "\""), weeks.npos) << combo.productId;
}
