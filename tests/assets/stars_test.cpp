#include <set>

#include "bonuses.h"
#include "economy/resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "growth/zodiac/zodiac_figure.h"
#include "support/game_test.h"

static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }

TEST(Assets, EveryStarHasItsNameItsPlaceInTheSkyAndSomethingThatItLikes) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& config = Stars().ZodiacConfig();
    EXPECT_EQ(config.stars.size(), 60u);
    for (const ZodiacStarConfigCsv& star : config.stars) {
        const std::string row = "star " + std::to_string(star.id);
        EXPECT_TRUE(LocalizeService::Has("zodiac_star_name_" + std::to_string(star.id))) << row;
        EXPECT_TRUE(LocalizeService::Has(engine::EnumName(star.equipItemType))) << row;
        EXPECT_TRUE(LoadSpriteService::LoadZodiacStar(star.id)) << row;
        const auto things = Stars().GetItemIdStarCanEquip(star.id);
        EXPECT_FALSE(things.empty()) << row << " likes nothing that there is";
        for (const int thing : things) {
            EXPECT_TRUE(ZodiacService::GetItemEquipSprite(star.equipItemType, thing)) << row << ", " << thing;
            EXPECT_TRUE(star.equipItemType == ZodiacEquipType::hero_id ||
                        ZodiacService::GetItem(star.equipItemType, thing).rarity != RarityEnum::none)
                << row << ", " << thing;
        }
        EXPECT_TRUE(star.equipItemLevel >= 1 && star.equipItemLevel <= 100) << row;
        const ZodiacStarBuffCsv* buff = config.GetStarBuffData(star.id);
        ASSERT_TRUE(buff) << row;
        ExpectEveryBonusCounts(EffectSource::ZODIAC, row, {buff->GetEffectData(1)});
    }
    for (const auto& type : engine::EnumMembers<ZodiacType>()) {
        const auto zodiac = static_cast<ZodiacType>(type.value);
        engine::Object* made = game.Game().GetTemplates().Make(std::string(type.name) + "_type", &game.Game().Interface());
        ASSERT_TRUE(made) << type.name;
        std::set<int> drawn;
        for (const auto& star : made->Get<ZodiacTypeElement>()->stars) drawn.insert(star->starId);
        EXPECT_EQ(drawn, std::set<int>(config.GetStars(zodiac).begin(), config.GetStars(zodiac).end())) << type.name;
        const ZodiacTypeBuffCsv* whole = config.GetZodiacTypeBuffData(zodiac);
        ASSERT_TRUE(whole) << type.name;
        ExpectEveryBonusCounts(EffectSource::ZODIAC, std::string(type.name), {whole->GetEffectData()});
    }
}

TEST(Assets, TicketsAlwaysFindSomething) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& config = Stars().ZodiacConfig();
    bool hasOther = false;
    for (const ZodiacRollRateCsv& row : config.rollRates) {
        EXPECT_GT(row.rate, 0) << row.id;
        EXPECT_TRUE(
            LocalizeService::Has(std::string(engine::EnumName(row.reward.resourceType)) + "_" + std::to_string(row.reward.resourceId)))
            << row.id;
        EXPECT_TRUE(LoadSpriteService::LoadIcon(row.reward.resourceType, row.reward.resourceId)) << row.id;
        if (row.reward.resourceType != ResourceType::zodiac_star_random) {
            hasOther = true;
            EXPECT_TRUE(ResourceService::CanGive(row.reward)) << row.id;
            continue;
        }
        EXPECT_EQ(row.reward.resourceValue, 1) << "the room for stars is counted one by one";
        EXPECT_FALSE(config.GetStarsByRarity(static_cast<RarityEnum>(row.reward.resourceId)).empty()) << row.id;
    }
    EXPECT_TRUE(hasOther) << "once all stars are full there would be nothing";
    for (size_t i = 1; i < config.levels.size(); ++i) EXPECT_GT(config.levels[i].attackBuff, config.levels[i - 1].attackBuff);
    for (const ZodiacLevelCsv& level : config.levels) EXPECT_GT(level.expRequire, 0);
    ExpectEveryBonusCounts(EffectSource::ZODIAC_LEVEL, "level 1", config.levels.front().GetEffectData());
}
