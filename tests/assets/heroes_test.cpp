#include "economy/hero_config_data.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/singleton.h"
#include "heroes/roster/hero_looks.h"
#include "support/game_test.h"

TEST(Assets, EveryHeroHasHisPictures) {
    GameTest game;
    const auto& heroes = Player::HeroConfigData::Load();
    EXPECT_FALSE(heroes.GetAllHeroesDetails().empty());
    for (const auto& hero : heroes.GetAllHeroesDetails()) {
        EXPECT_TRUE(LoadSpriteService::LoadHeroIcon(hero.id) && LoadSpriteService::LoadHeroSkillIcon(hero.id)) << "hero " << hero.id;
        EXPECT_TRUE(Singleton::Of<LoadResourceService>().LoadCharacterDataAsset(std::to_string(hero.id))) << "hero " << hero.id;
        for (const char* part : {"player_", "hero_skill_"})
            EXPECT_TRUE(game.Game().GetTemplates().Has(part + std::to_string(hero.id))) << "assets/objects lacks " << part << hero.id;
        for (const EffectData& bonus : heroes.GetHeroOwnedEffect(hero.id, 1000))
            EXPECT_TRUE(HeroLooks::EffectIcon(bonus.effectType, bonus.effectTargetId))
                << "hero " << hero.id << ": " << engine::EnumName(bonus.effectType);
    }
}

// An attack lasts as long as its clip: rarer heroes have a shorter one, and heroes of one rarity equally long ones.
TEST(Assets, TheStrengthOfAHeroFollowsHisRarity) {
    GameTest game;
    std::map<HeroRarityType, float> lengths;
    for (const auto& hero : Player::HeroConfigData::Load().GetAllHeroesDetails()) {
        const auto puppet = Singleton::Of<LoadResourceService>().LoadCharacterDataAsset(std::to_string(hero.id));
        ASSERT_TRUE(puppet) << "hero " << hero.id;
        const float length = puppet->FindClip("attack")->length;
        EXPECT_EQ(lengths.emplace(hero.heroRarity, length).first->second, length) << "hero " << hero.id;
    }
    for (auto it = lengths.begin(); std::next(it) != lengths.end(); ++it) EXPECT_GT(it->second, std::next(it)->second);
}
