#include <set>

#include "bonuses.h"
#include "foundation/localize_service.h"
#include "growth/relics/artifact_service.h"
#include "growth/relics/relic_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "support/game_test.h"

using enum EffectType;

namespace {

struct RelicTables : testing::Test {
    GameTest game;
    RelicService& relics = PlayerService::Of<RelicService>();
    ArtifactService& artifacts = PlayerService::Of<ArtifactService>();

    template <class Check>
    void ForEachRelicAndArtifact(Check check) {
        for (CurioCollection* things : std::initializer_list<CurioCollection*>{&relics, &artifacts})
            for (const int id : things->Config().GetAllId()) {
                SCOPED_TRACE(testing::Message() << things->GetIdentity().word << " " << id);
                const CurioSkillCsv* row = things->GetSkillData(id);
                ASSERT_TRUE(row);
                check(*things, id, *row);
            }
    }
};

}  // namespace

TEST_F(RelicTables, EachHasItsPictureAndItsNameAndRisesAtAPrice) {
    LocalizeService::Initialize().Forget();
    std::set<std::string> names;
    ForEachRelicAndArtifact([&](const CurioCollection& things, int id, const CurioSkillCsv&) {
        EXPECT_TRUE(things.GetIcon(id));
        EXPECT_TRUE(things.GetIdentity().icon(things.Config().GetTypeById(id), CurioCollection::NONE))
            << "its place is invisible while it is empty";
        EXPECT_FALSE(things.GetName(id).starts_with('#')) << "assets/strings lacks " << things.GetName(id);
        EXPECT_TRUE(names.insert(things.GetName(id)).second) << things.GetName(id);
        BigNumber cost;
        EXPECT_TRUE(things.GetEnhanceCost(id, cost) && cost.IsGreaterThanZero());
    });
    for (const int id : artifacts.Config().GetAllId()) {
        const auto* row = artifacts.ArtifactConfigData().GetUnlockData(id);
        ASSERT_TRUE(row) << id;
        EXPECT_EQ(row->landIdRequire, artifacts.Config().GetTypeById(id)) << "each god has a land of his own";
        EXPECT_TRUE(artifacts.ArtifactConfigData().GetArtifactBuyCost(id).IsGreaterThanZero());
    }
}

TEST_F(RelicTables, EveryBonusCounts) {
    ForEachRelicAndArtifact([&](const CurioCollection& things, int id, const CurioSkillCsv& row) {
        const bool isRelic = &things == &relics, isCasting = row.deed == CurioDeedType::casts || row.deed == CurioDeedType::casts_each_wave,
                   isHelping = !isCasting && row.deed != CurioDeedType::none;
        EXPECT_EQ(row.isPassive, !isCasting && !isHelping);
        ASSERT_FALSE(row.effects.empty());
        EXPECT_LE(row.effects.size(), isRelic ? 1u : 2u) << "its sentence knows no more";
        for (const auto& effect : row.effects) EXPECT_NE(effect.effectTarget, EffectTarget::enemy) << "the hero's own sums would take it";
        const EffectSource source = isRelic ? EffectSource::RELIC : EffectSource::ARTIFACT;
        if (row.isPassive) ExpectEveryBonusCounts(source, "what it does", row.GetEffectsOriginal(1));
        ExpectEveryBonusCounts(source, "what it gives", things.Config().GetOwnedEffect(id, 1));
        const auto& first = row.effects[0];
        if (isCasting) {
            EXPECT_EQ(first.effectType, use_skill);
            SkillEffectDataMessage skill;
            EXPECT_TRUE(PlayerService::Of<SkillService>().TryGetSkillEffectDataMessage(first.effectTargetId, skill));
        }
        if (!isHelping) return;
        constexpr std::array acting{stat_change, base_stat_change, pet_stat_change, cooldown_all_skills, regen_health, move_speed,
            attack_range, hero_dodge, cooldown_longest_skill, pet_type_attack_speed_change, normal_attack_damage_buff};
        EXPECT_TRUE(std::ranges::find(acting, first.effectType) != acting.end()) << "does nothing in a fight";
        EXPECT_EQ(first.effectDuration == EffectConstant::DURATION_ENDLESS, row.deed != CurioDeedType::helps_in_need)
            << "only what helps in need ends by itself";
    });
}

TEST_F(RelicTables, WhatTheyWaitForCanHappen) {
    ForEachRelicAndArtifact([&](const CurioCollection&, int, const CurioSkillCsv& row) {
        if (row.triggerType == CurioTrigger::equip_pet_type) {
            EXPECT_GE(row.triggerValue, 1);
            EXPECT_GE(PlayerService::Of<PetService>().GetPetIdByPetType(static_cast<PetType>(row.triggerTargetId)).size(),
                static_cast<size_t>(row.triggerValue));
        }
        if (row.triggerType == CurioTrigger::equip_pet_id)
            EXPECT_NE(PlayerService::Of<PetService>().GetPetRarity(row.triggerTargetId), RarityEnum::none);
        if (row.triggerType != CurioTrigger::skill_active) return;
        EXPECT_FALSE(row.isPassive) << "its power would pop up twice a cast";
        SkillEffectDataMessage skill;
        ASSERT_TRUE(PlayerService::Of<SkillService>().TryGetSkillEffectDataMessage(row.triggerTargetId, skill));
        EXPECT_LT(row.GetSkillValue(1), skill.skillDuration) << "it is always too late";
    });
}

// In every language, each word with an explanation is found in its sentence, and each linked word has an explanation.
TEST_F(RelicTables, EveryWordThatCanBeTappedStandsAlone) {
    LocalizeService::Initialize().Forget();
    for (const engine::Locale& locale : LocalizeService::AvailableLocales()) {
        LocalizeService::SelectLocalize(locale);
        ForEachRelicAndArtifact([&](const CurioCollection& things, int id, const CurioSkillCsv&) {
            const ClickableTextDescriptionMessage sentence = things.GetSkillDescription(id);
            EXPECT_TRUE(sentence.Content.find('{') == std::string::npos && !sentence.Content.starts_with('#')) << sentence.Content;
            const auto links = TextDetectCharacterHelper::ExtractLinkTagIndices(sentence.Content);
            for (const auto& link : links)
                EXPECT_TRUE(sentence.TextClickableMapping.contains(link.Context))
                    << link.Context << " answers no tap in: " << sentence.Content;
            for (const auto& [word, link] : sentence.TextClickableMapping)
                EXPECT_TRUE(std::ranges::find(links, word, &LinkTagIndices::Context) != links.end())
                    << word << " cannot be tapped in: " << sentence.Content;
        });
    }
}
