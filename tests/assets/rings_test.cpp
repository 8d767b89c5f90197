#include <algorithm>

#include "battle/character/character_behaviour.h"
#include "battle/character/character_effect_bridge.h"
#include "battle/character/character_state_controller.h"
#include "battle/hero/player_bridges.h"
#include "dungeons/dungeon_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "support/arena.h"
#include "support/game_test.h"

using enum EffectType;

// Whether a ring with a bonus of this kind changes anything in the game.
static bool WorksAsRingBonus(EffectType type, int target) {
    if (type == stat_change)
        return target == static_cast<int>(StatType::attack) || target == static_cast<int>(StatType::health) ||
               target == static_cast<int>(StatType::critical_damage);
    constexpr EffectType all[] = {all_skill_change_attack, all_skills_cooldown_change, boss_damaged_change, skill_damage_change,
        campaign_gold_earn, move_speed, hero_dodge};
    return std::ranges::find(all, type) != std::end(all);
}
// All numbers that a fight takes from the hero, so all that a card of the ring dungeon can change. Critical chance and damage come from the player's
// stats instead.
static std::vector<double> FightNumbersOf(const CharacterBridge& hero) {
    std::vector<double> all{hero.CharacterStateController->MoveSpeed, hero.CharacterBehaviour->AttackDistance,
        hero.GetCharacterDamageBridge<PlayerDamageBridge>()->DodgePercent};
    for (const StatType stat : {StatType::attack, StatType::health, StatType::health_regen, StatType::attack_speed})
        all.push_back(hero.CharacterStatsBridge->CurrentStats().GetStat(stat).GetValueInDouble());
    return all;
}

TEST(Assets, EveryRingDoesSomethingAndHasItsPictureAndName) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& rings = PlayerService::Of<RingService>().RingConfigData();
    ASSERT_FALSE(rings.skills.empty());
    for (const auto& rarity : rings.skills)
        for (const auto& skill : rarity.ringSkillEffects) {
            SCOPED_TRACE(fmt::format("ring {}, {}", skill.ringSkillId, engine::EnumName(rarity.rarity)));
            EXPECT_TRUE(WorksAsRingBonus(skill.effectType, skill.effectTargetId)) << engine::EnumName(skill.effectType);
            EXPECT_TRUE(LoadSpriteService::LoadRingIcon(skill.ringSkillId));
            EXPECT_TRUE(LocalizeService::Has("ring_name_" + std::to_string(skill.ringSkillId)));
        }
    ASSERT_FALSE(rings.costs.empty());
    for (size_t star = 0; star < rings.costs.size(); ++star) EXPECT_EQ(rings.costs[star].ringStar, static_cast<int>(star));
}

TEST(Assets, EveryDoorOfTheTowerLeadsSomewhere) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& tower = DungeonService::RingConfig();
    EXPECT_GT(tower.dungeonTime, 0);
    Arena arena(game.Game());
    const auto alone = FightNumbersOf(arena.Hero());
    for (const auto& option : tower.ringOptionConfig) {
        if (option.cardType == RingDungeonEnhanceType::enhance_hero) {
            const EffectData card[] = {option.GetEffectDataSave(1, 1).ToEffectData()};
            arena.Hero().CharacterEffectBridge->AddEffects(card, {EffectGiver::Run, 0});
            EXPECT_NE(FightNumbersOf(arena.Hero()), alone) << "card " << option.id << " changes nothing: " << card[0].GetDescription();
            arena.Hero().CharacterEffectBridge->RemoveAllEffect();
        } else EXPECT_TRUE(option.effectType == ring_rarity_up || WorksAsRingBonus(option.effectType, option.effectTargetId)) << option.id;
    }
    for (const auto& rarity : tower.ringRarityConfig)
        EXPECT_TRUE(std::ranges::any_of(tower.modeConfig, [&](const auto& mode) { return mode.difficultyMode == rarity.difficultMode; }))
            << engine::EnumName(rarity.ringEffectRarity);
    for (const auto& mode : tower.modeConfig)
        for (const auto& room : mode.modeDetails) {
            SCOPED_TRACE(testing::Message() << engine::EnumName(mode.difficultyMode) << " " << room.id);
            EXPECT_TRUE(LoadSpriteService::LoadRingDungeonModeImage(mode.difficultyMode, room.id));
            EXPECT_TRUE(LocalizeService::Has(fmt::format("ring_dungeon_mode_name_{}_{}", engine::EnumName(mode.difficultyMode), room.id)));
            EXPECT_TRUE(std::filesystem::exists(std::filesystem::path(SOURCE_DIR) / "assets/backgrounds" / (room.background + ".xml")));
            EXPECT_FALSE(room.enemyTypes.empty());
            EXPECT_TRUE(std::ranges::any_of(tower.spawnDataMap, [&](const auto& foes) { return foes.spawnId == room.spawnId; }))
                << "so many foes have no strength";
        }
    int rarities = 0;
    for (const auto& mark : tower.pointBonusConfig) {
        EXPECT_TRUE(LocalizeService::Has(fmt::format("ring_dungeon_point_{}_buff_info", mark.point)));
        EXPECT_LE(mark.point, DungeonConstant::RING_DUNGEON_MAX_FLOOR) << "past the last mark of the bar";
        if (mark.ringBonusType == RingBonusType::rarity) rarities += mark.bonusValue;
    }
    EXPECT_LT(rarities, static_cast<int>(RarityEnum::exotic));
}
