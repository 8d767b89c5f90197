// The tables of the rings and of the tower where they are made.
#include <cmath>
#include <map>

#include "bonuses.h"
#include "campaign/campaign_helper.h"
#include "foundation/rarity_enum.h"

namespace {

// Writes the tables of the rings: their stats and skills, what it costs to enhance them and what dismantling them brings.
void WriteRings(const NumbersFile& numbers) {
    const std::string type = "Ring.RingConfigData";
    auto equipped = Table(type, "equipped");
    equipped << "statType,baseValue,enhanceValue\n";
    for (const char* stat : {"attack", "health"})
        equipped << fmt::format("{},{:.4g},{:.4g}\n", stat, numbers.Number("worn") / 100, numbers.Number("worn more") / 100);

    auto costs = Table(type, "costs");
    costs << "ringStar,enhanceCost,dismantleReward\n";
    const auto cost = [&](int star) { return numbers.Number("star dust") * star; };
    const int stars = static_cast<int>(numbers.Number("stars"));
    for (int star = 0; star <= stars; ++star)
        costs << fmt::format(
            "{},{},{}\n", star, cost(star), numbers.Number("dismantle dust") + star * numbers.Number("dismantle dust more"));
    auto values = Table(type, "values");
    values << fmt::format("name,value\nnumberUpEnhanceCost,{}\nnumberUpDismantleReward,{}\n", cost(stars) - cost(stars - 1),
        numbers.Number("dismantle dust more"));

    auto skills = Table(type, "skills");
    skills << "rarity,ringSkillEffects.ringSkillId,ringSkillEffects.skillBaseValue,ringSkillEffects.skillEnhanceValue,ringSkillEffects."
              "effectType,"
              "ringSkillEffects.effectCalculation,ringSkillEffects.effectTargetId\n";
    for (int rarity = 0; rarity <= static_cast<int>(RarityEnum::exotic); ++rarity) {
        const double stronger = std::pow(numbers.Number("rarer by"), rarity);
        std::string first(engine::EnumName(static_cast<RarityEnum>(rarity)));
        for (const auto& row : RowsOf(numbers, "skill", 6)) {
            CheckEffectExists(row[2]);
            skills << fmt::format("{},{},{:.4g},{:.4g},{},multiply_add,{}\n", std::exchange(first, ""), row[1],
                ParseNumber(row[4]) / 100 * stronger, ParseNumber(row[5]) / 100 * stronger, row[2], ParseTarget(row[3]));
        }
    }
}

// Writes the tables of the ring dungeon, the tower in which rings are won.
void WriteTower(const NumbersFile& numbers) {
    const std::string type = "Gameplay.Dungeon.DungeonRingConfigData";
    auto values = Table(type, "values");
    values << fmt::format("name,value\ndungeonTime,{}\n", numbers.Number("tower seconds"));

    auto rarities = Table(type, "ringRarityConfig");
    rarities << "ringEffectRarity,rate,proportionValue,difficultMode\n";
    for (const auto& row : RowsOf(numbers, "card", 5)) rarities << fmt::format("{},{},{},{}\n", row[1], row[2], row[3], row[4]);

    auto options = Table(type, "ringOptionConfig");
    options << "id,cardType,rate,effectType,limitBaseValue,limitLevelUp,effectCalculation,effectTarget,effectTargetId\n";
    for (const auto& row : RowsOf(numbers, "option", 8)) {
        CheckEffectExists(row[4]);
        // The chance to dodge is 0 without bonuses, so this one is added: multiplied it would stay 0.
        const char* const how = row[4] == "hero_dodge" ? "add" : "multiply_add";
        options << fmt::format("{},enhance_{},{},{},{},{},{},hero,{}\n", row[1], row[2], row[3], row[4], Share(ParseNumber(row[6])),
            Share(ParseNumber(row[7])), how, ParseTarget(row[5]));
    }

    auto rooms = Table(type, "modeConfig");
    rooms << "difficultyMode,modeDetails.id,modeDetails.spawnId,modeDetails.enemyTypes,modeDetails.background\n";
    std::string last;
    std::map<int, double> pauses;  // for each number of foes in a room: seconds between two hits by the same foe
    for (const auto& row : RowsOf(numbers, "room", 6)) {
        std::string kinds;
        for (size_t i = 5; i < row.size(); ++i) {
            kinds += (i > 5 ? ";" : "") + row[i];
            pauses[ParseInteger(row[3])] = SecondsBetweenHits(row[i], false);
        }
        rooms << fmt::format("{},{},{},{},{}\n", row[1] == last ? "" : row[1], row[2], row[3], kinds, row[4]);
        last = row[1];
    }

    auto spawns = Table(type, "spawnDataMap");
    spawns << "spawnId,numberUpAttack,numberUpHealth,spawnData.level,spawnData.attack,spawnData.health\n";
    const DifficultyByLevel climb(numbers);
    const int levels = climb.LastLevel();
    const BossStrength end = climb.BossAt(levels), before = climb.BossAt(levels - 1);
    for (const auto& [foes, pause] : pauses) {
        std::string first = fmt::format("{},{:.5f},{:.5f}", foes, end.attack / before.attack, end.health / before.health);
        for (int level = 1; level <= levels; ++level) {
            const BossStrength boss = climb.BossAt(level);
            spawns << fmt::format("{},{},{},{}\n", std::exchange(first, ",,"), level,
                ShortText(boss.attack * numbers.Number("tower attack") / 100 / foes * pause),
                ShortText(boss.health * numbers.Number("tower health") / 100 / foes));
        }
    }

    auto points = Table(type, "heroPointConfig");
    points << "heroPointType,point\n";
    for (const auto& row : RowsOf(numbers, "points", 3)) points << row[1] << "," << row[2] << "\n";
    auto marks = Table(type, "pointBonusConfig");
    marks << "point,ringBonusType,bonusValue\n";
    for (const auto& row : RowsOf(numbers, "mark", 4)) marks << row[1] << "," << row[2] << "," << row[3] << "\n";
}

const TableWriter rings("rings", [](const NumbersFile& numbers) {
    WriteRings(numbers);
    WriteTower(numbers);
});

}  // namespace
