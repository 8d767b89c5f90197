#include "bonuses.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "growth/boosters/booster_service.h"
#include "support/game_test.h"

TEST(Assets, EveryBouquetHasItsFlowersAndABonusThatCounts) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& config = PlayerService::Of<BoosterService>().BoosterConfig();
    EXPECT_GT(config.duration, 0);
    EXPECT_LT(config.duration, 3600) << "its card knows no hours";
    EXPECT_LE(config.maxLevel, BoosterConstant::MAX_LEVEL);
    EXPECT_EQ(config.buffs.size(), engine::EnumMembers<BoosterType>().size());
    for (const auto& type : engine::EnumMembers<BoosterType>()) {
        const BoosterBuffConfigCsv* row = config.Find(type.value);
        ASSERT_TRUE(row) << type.name;
        EXPECT_TRUE(LocalizeService::Has(row->name) && LoadSpriteService::LoadBoosterIconActive(type.value) &&
                    LoadSpriteService::LoadBoosterIconDeactive(type.value))
            << type.name;
        ExpectEveryBonusCounts(EffectSource::BLESSING, std::string(type.name), {row->ToEffectData(1)});
        EXPECT_GT(row->enhanceEffectValue, 0) << type.name;
    }
}

TEST(Assets, EveryVipLevelAsksForMoreAdsAndGivesWhatCounts) {
    GameTest game;
    const auto& vip = PlayerService::Of<BoosterVipService>();
    for (int level = 1; level < 40; ++level) EXPECT_GT(vip.GetNumberAdsRequired(level), vip.GetNumberAdsRequired(level - 1)) << level;
    const auto& config = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Booster::BoosterVipConfigData>();
    for (const BoosterVipEffectDataCsv& row : config.effects) {
        EXPECT_TRUE(row.statType == StatType::attack || row.statType == StatType::health) << engine::EnumName(row.statType);
        ExpectEveryBonusCounts(EffectSource::AD_VIP, "VIP", {row.GetEffectData(1)});
    }
}
