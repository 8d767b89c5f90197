// What the code relies on in the tables of prices and heroes, whatever a designer makes of them.
#include "economy/resource_config_data.h"
#include "economy/resource_service.h"
#include "economy_test.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"

class EconomyTables : public EconomyTest {
protected:
    const Player::HeroConfigData& heroes = Player::HeroConfigData::Load();
};

TEST_F(EconomyTables, TheHeroHasEveryStat) {
    for (const StatType stat : PlayerStatsService::GetStatTypes())
        EXPECT_TRUE(heroes.heroBaseStatMap.Contains(stat)) << engine::EnumName(stat);
    EXPECT_EQ(*heroes.heroBaseStatMap.Find(StatType::damage_bonus_enemy), 1) << "at 0 nothing on the road can be hurt";
    EXPECT_NEAR(*heroes.heroBaseStatMap.Find(StatType::attack_speed), 1, 0.5);
    EXPECT_GT(*heroes.heroBaseStatMap.Find(StatType::critical_damage), 1);
    EXPECT_GT(heroes.heroStatConstantCsv.moveSpeed, 50) << "written fifty times as much as he runs in a second";
}

TEST_F(EconomyTables, EveryLineCanBeBoughtAndOpened) {
    const auto costs = Player::LoadEnhanceCosts();
    std::map<EnhanceStatType, int> opensAt;
    for (const auto& member : engine::EnumMembers<EnhanceStatType>()) {
        const auto line = static_cast<EnhanceStatType>(member.value);
        if (line == EnhanceStatType::NONE) continue;
        const Player::HeroUpgradeStatsCsv row = heroes.GetUpgradeStatsCsv(line);
        EXPECT_GT(row.maxLevel, 0) << member.name;
        EXPECT_GT(row.statUp, 0) << member.name;
        const auto lines = heroes.GetStatChildCsv(StatHelper::GetParentStatType(line)).GetEnhanceStatTypes();
        EXPECT_EQ(std::ranges::count(lines, line), 1) << member.name;

        const auto* cost = costs[static_cast<size_t>(line)];
        ASSERT_NE(cost, nullptr) << member.name;
        BigNumber before;
        for (int level = 1; level < row.maxLevel; level += level < 150 ? 1 : 50) {
            EXPECT_GE(cost->GetCost(level), before) << member.name << " " << level;
            before = cost->GetCost(level);
        }

        if (row.enhanceStatTypeUnlock == EnhanceStatType::NONE) continue;
        EXPECT_LE(row.levelUnlock, heroes.GetUpgradeStatsCsv(row.enhanceStatTypeUnlock).maxLevel) << member.name;
        EXPECT_TRUE(opensAt.emplace(row.enhanceStatTypeUnlock, row.levelUnlock).second)
            << member.name << ": that line opens another already";
        const std::string key = "required_" + std::string(engine::EnumName(row.enhanceStatTypeUnlock)) + "_reach_level";
        EXPECT_TRUE(LocalizeService::GetLocalizedString(key).ends_with("Lv." + std::to_string(row.levelUnlock))) << key;
    }
}

TEST_F(EconomyTables, EveryHeroLevelCanBeReached) {
    for (int level = 1; level <= HeroConstant::HERO_LEVEL_MAX; ++level) {
        const Player::HeroLevelConfigCsv* row = heroes.heroLevelConfigMap.Find(level);
        ASSERT_NE(row, nullptr) << level;
        EXPECT_GT(row->expRequire, 0) << level;
        EXPECT_FALSE(row->elderStoneRequire > 0 && heroes.heroAscensionConfigMap.Contains(level - 1))
            << level << ": two prices for one level";
    }
    ASSERT_FALSE(heroes.heroAscensionConfigMap.empty());
    EXPECT_EQ(heroes.GetActiveAscension(0).second.heroLevel, 100) << "the first gate";
}

TEST_F(EconomyTables, EveryHeroIsWhole) {
    EXPECT_EQ(heroes.GetAllHeroesDetails().size(), 12u) << "more would be taken for cheats when all have reached their last level";
    for (const Player::HeroDetailConfigCsv& hero : heroes.GetAllHeroesDetails()) {
        const std::string id = std::to_string(hero.id);
        for (const std::string& key : {"hero_name_" + id, "hero_info_" + id, "hero_skill_des_" + id})
            EXPECT_TRUE(LocalizeService::Has(key)) << key;
        EXPECT_TRUE(heroes.heroSkillConfigMap.Contains(hero.id)) << id;
        EXPECT_TRUE(heroes.heroUnlockConditionMap.Contains(hero.id)) << id;
        for (const Player::HeroOwnedEffectLevelCsv& effect : hero.ownedEffects) {
            EXPECT_EQ(heroes.GetHeroExpRequireOfLevel(effect.ownedEffectLevel).elderStoneRequire, 0)
                << id << ": a level that is bought with elder stones shows no new bonus";
        }
    }
}

TEST_F(EconomyTables, EveryChoiceHasRewards) {
    const auto* config = Singleton::Of<LoadResourceService>().LoadCsv<Resource::ResourceConfigData>();
    ASSERT_NE(config, nullptr);
    for (const auto& group : config->customizeGroups)
        EXPECT_GE(ResourceService::GetCustomizeRewards(group.groupId).size(), 2u) << group.groupId;
    EXPECT_TRUE(ResourceService::GetCustomizeRewards(-1).empty());
}
