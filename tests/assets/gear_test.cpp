#include "bonuses.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/gear/gear_config_data.h"
#include "heroes/linking/item_linking_config_data.h"
#include "support/game_test.h"

static bool HasText(const std::string& key) { return LocalizeService::Has(key); }

TEST(Assets, EveryPieceHasItsPicturesItsNameAndBonusesThatCount) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& gear = Gear::GearConfigData::Load();
    for (const GearType type : {GearType::weapon, GearType::armor}) {
        const bool isWeapon = type == GearType::weapon;
        const StatType first = isWeapon ? StatType::attack : StatType::health;  // by this stat the game tells which piece is best
        const auto ids = gear.GetAllId(type);
        ASSERT_FALSE(ids.empty());
        float ownedBefore = 0, wornBefore = 0;
        for (const int id : ids) {
            const std::string row = std::string(engine::EnumName(type)) + " " + std::to_string(id);
            EXPECT_TRUE(isWeapon ? LoadSpriteService::LoadWeaponIcon(id) && LoadSpriteService::LoadWeaponOutline(id)
                                 : LoadSpriteService::LoadArmorIcon(id) && LoadSpriteService::LoadArmorOutline(id))
                << row;
            EXPECT_TRUE(HasText((isWeapon ? "weapon_name_" : "armor_name_") + std::to_string(id))) << row;
            EXPECT_NE(gear.GetRarity(type, id), RarityEnum::none) << row;
            const auto owned = gear.GetOwnedEffect(type, id, 1), worn = gear.GetEquipEffect(type, id, 1);
            ExpectEveryBonusCounts(EffectSource::WEAPON, row, owned);
            ExpectEveryBonusCounts(EffectSource::WEAPON, row, worn);
            ASSERT_FALSE(worn.empty()) << row;
            EXPECT_EQ(worn[0].effectTargetId, static_cast<int>(first)) << row;
            EXPECT_TRUE(owned[0].effectValue > ownedBefore && worn[0].effectValue > wornBefore)
                << row << " is no stronger than the one before: who fuses gains nothing";
            ownedBefore = owned[0].effectValue;
            wornBefore = worn[0].effectValue;
        }
    }
}

TEST(Assets, EverySetJoinsNeighboursAndGivesSomething) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& sets = ItemLinking::ItemLinkingConfigData::Load();
    for (const ItemLinkingType type : ITEM_LINKING_TYPES) {
        EXPECT_EQ(sets.GetDictItemLinkingConfigCsv(type).size(), 12u);
        for (const auto& [id, set] : sets.GetDictItemLinkingConfigCsv(type)) {
            const std::string row = std::string(engine::EnumName(type)) + " set " + std::to_string(id);
            EXPECT_TRUE(HasText("collection_" + std::string(engine::EnumName(type)) + "_" + std::to_string(id) + "_name")) << row;
            ExpectEveryBonusCounts(EffectSource::COLLECTION, row, {set.GetEffectStatData(1)});
            ASSERT_FALSE(set.itemId.empty()) << row << " has no things: it could be raised for ever";
            const int first = type == ItemLinkingType::skill ? 101 : 1, low = (std::ranges::min(set.itemId) - first) / 3,
                      high = (std::ranges::max(set.itemId) - first) / 3;
            EXPECT_TRUE(std::ranges::min(set.itemId) >= first && high < 7 && high - low <= 1)
                << row << " joins what does not rise together";
        }
    }
}
