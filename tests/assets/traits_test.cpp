#include <set>

#include "bonuses.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "growth/traits/trait_service.h"
#include "support/game_test.h"

TEST(Assets, EveryMaskAndEverySetBringsWhatCounts) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& config = PlayerService::Of<TraitService>().TraitConfig();
    std::set<std::pair<EffectType, int>> kinds;
    for (const TraitBuffCsv& mask : config.buffs) {
        const std::string row = "mask " + std::to_string(mask.id);
        ASSERT_EQ(mask.buffDetails.size(), 8u) << row << " needs a line for each rank";
        kinds.emplace(mask.buffDetails[0].effectType, mask.buffDetails[0].effectTargetId);
        for (const auto& rank : engine::EnumMembers<TraitRarity>()) {
            const auto* detail = mask.GetTraitBuffDetail(static_cast<TraitRarity>(rank.value));
            ExpectEveryBonusCounts(EffectSource::TRAIT, row, {detail->GetEffectData(detail->maxEffectValue)});
            EXPECT_LE(detail->minEffectValue, detail->maxEffectValue) << row;
            if (rank.value == 0) continue;
            EXPECT_LT(detail->maxEffectValue, mask.GetTraitBuffDetail(static_cast<TraitRarity>(rank.value - 1))->minEffectValue)
                << row << ": a worse rank may bring more";
        }
        // All five masks may be of the same kind, so the best one is limited.
        const float best = mask.GetTraitBuffDetail(TraitRarity::SS)->maxEffectValue;
        if (mask.buffDetails[0].effectTargetId == static_cast<int>(StatType::critical_chance)) EXPECT_LE(best * 5, 0.1801f);
        if (mask.buffDetails[0].effectTargetId == static_cast<int>(StatType::attack_speed)) EXPECT_LE(best, 0.0501f);
    }
    EXPECT_EQ(kinds.size(), config.buffs.size()) << "two masks bring the same";

    ASSERT_EQ(config.synergyBuffs.size(), engine::EnumMembers<TraitSynergy>().size());
    for (const TraitSynergyBuffCsv& race : config.synergyBuffs) {
        const std::string name(engine::EnumName(race.traitSynergy));
        EXPECT_TRUE(LoadSpriteService::LoadTraitSynergyIcon(race.traitSynergy) && LoadSpriteService::LoadSprite(name, "masks")) << name;
        for (const auto& set : race.buffRequired) {
            EXPECT_LE(set.setRequired, TraitConstant::TRAIT_SLOT_MAX) << name;
            ExpectEveryBonusCounts(EffectSource::TRAIT_SYNERGY, name, set.GetEffectData());
        }
    }
    for (const auto& rank : engine::EnumMembers<TraitRarity>())
        EXPECT_TRUE(LoadSpriteService::LoadTraitRarityIcon(static_cast<TraitRarity>(rank.value))) << rank.name;
}

TEST(Assets, EachLevelOfTheMaskTableOpensTheStandThatSaysSo) {
    GameTest game;
    const auto& config = PlayerService::Of<TraitService>().TraitConfig();
    int level = 0;
    for (const TraitRarityRateCsv& row : config.rarityRates) {
        EXPECT_EQ(row.traitLevel, ++level);
        EXPECT_EQ(row.slotUnlock, std::min(level, TraitConstant::TRAIT_SLOT_MAX));
        EXPECT_GT(row.traitPointRequire, 0);
    }
    EXPECT_GE(level, TraitConstant::TRAIT_SLOT_MAX);
    EXPECT_LE(config.oldUserLevel, TraitConstant::TRAIT_SLOT_MAX) << "perfect masks for everybody who has just filled the fifth stand";
    EXPECT_GT(config.traitPointRequire, 0);
    EXPECT_GT(config.traitOrbRequire, 0);
}
