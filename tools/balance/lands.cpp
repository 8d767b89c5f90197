// Writes the tables of the lands where the heroes gather soul.
#include <cmath>

#include <fmt/format.h>

#include "balance.h"
#include "economy/hero_config_data.h"

namespace {

const std::string kTableFolder = "WorldLand.WorldLandConfigData";

struct Land {
    std::string id, homeOfClass;         // homeOfClass: the class of the heroes who gather more in this land
    int worldLevel = 0;                  // the level of the world that opens the land
    int soul = 0;                        // what the land gathers every five seconds at level 0
    double soulPerLevel = 0, price = 0;  // soulPerLevel: what each level adds to `soul`; price: of the land's first level, in soul
    size_t steps = 0;                    // how many quests have asked for a higher level of this land so far
};

std::vector<Land> LandsOf(const NumbersFile& numbers) {
    std::vector<Land> lands;
    for (const NumbersFile::Row& row : numbers.Rows()) {
        if (row[0] != "land") continue;
        Land land{row[1], row[2], ParseInteger(row[3])};
        land.soul = static_cast<int>(std::lround(numbers.Number("soul") * std::pow(numbers.Number("next land"), lands.size())));
        land.soulPerLevel = std::round(land.soul * numbers.Number("soul of a level")) / 100;
        land.price = land.soulPerLevel * numbers.Number("level costs");
        lands.push_back(land);
    }
    return lands;
}

void WriteLands(const std::vector<Land>& lands) {
    Table rows(kTableFolder, "lands"), unlocks(kTableFolder, "unlocks");
    rows << "landId,class,idleSoulBase,idleSoulUp,enhance_cost_base,enhance_cost_up\n";
    unlocks << "landId,worldLevelRequired\n";
    for (const Land& land : lands) {
        rows << fmt::format("{0},{1},{2},{3:.4g},{4:.0f},{4:.0f}\n", land.id, land.homeOfClass, land.soul, land.soulPerLevel, land.price);
        unlocks << fmt::format("{},{}\n", land.id, land.worldLevel);
    }
}

// Writes the table of the world's levels: the experience that each takes, and its reward.
void WriteWorld(const NumbersFile& numbers, const std::vector<Land>& lands) {
    Table levels(kTableFolder, "worldLevels");
    levels << "level,expRequire,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    const NumbersFile::Row gifts = numbers.Words("world brings");
    size_t gift = 0;
    for (int level = 1; level <= numbers.Number("world levels"); ++level) {
        const auto opened = std::ranges::find(lands, level, &Land::worldLevel);
        const Reward reward(opened != lands.end() ? "land/" + opened->id : gifts[gift++ % gifts.size()]);
        levels << fmt::format("{},{:.0f},{}\n", level, numbers.Number("world experience") * std::pow(level, 3), reward.Cells());
    }
}

// Writes the table that says how much more soul each hero gathers: in the lands of his class, and for his rarity.
void WriteHeroes(const NumbersFile& numbers) {
    Table heroes(kTableFolder, "heroes");
    heroes << "heroId,class,bonusSameClass,bonusRarity\n";
    for (const auto& hero : Player::HeroConfigData::Load().GetAllHeroesDetails())
        heroes << fmt::format("{},{},{:.4g},{:.4g}\n", hero.id, engine::EnumName(hero.heroClass), numbers.Number("at home") / 100,
            numbers.Number("hero " + std::string(engine::EnumName(hero.heroRarity))) / 100);
}

// Each quest asks for the cheapest next step of all lands that are open by then. A player has claimed at least the soul that earlier quests
// have cost, and that tells the world's level, which opens lands.
void WriteQuests(const NumbersFile& numbers, std::vector<Land> lands) {
    Table quests(kTableFolder, "quests");
    quests << "id,questData.questType,questData.questTarget,questData.targetId,questData.requireNumber,reward.resourceType,reward."
              "resourceId,reward.resourceData,reward.resource,directionType\n";
    const NumbersFile::Row steps = numbers.Words("quest steps");
    const auto levelOf = [&](size_t step) { return step ? ParseInteger(steps[step - 1]) : 0; };
    double claimed = 0;
    for (int id = 1; id <= numbers.Number("quests"); ++id) {
        int worldLevel = 0;
        for (double soul = claimed; (soul -= 10 * numbers.Number("world experience") * std::pow(worldLevel + 1, 3)) >= 0;) ++worldLevel;
        Land* next = nullptr;
        for (Land& land : lands)
            if (land.worldLevel <= worldLevel && land.steps < steps.size() &&
                (!next || land.price * levelOf(land.steps + 1) < next->price * levelOf(next->steps + 1)))
                next = &land;
        if (!next) return;
        const int before = levelOf(next->steps), level = levelOf(++next->steps);
        const double pays = next->price * level * numbers.Number("quest pays") / 100;
        quests << fmt::format(
            "{},world_land_level_reach,none,{},{},money,{},0,{:.0f},none\n", id, next->id, level, Reward("money/soul").Id(), pays);
        claimed += next->price * (level * (level + 1) - before * (before + 1)) / 2 - pays;
    }
}

const TableWriter lands("lands", [](const NumbersFile& numbers) {
    const std::vector<Land> lands = LandsOf(numbers);
    WriteLands(lands);
    WriteWorld(numbers, lands);
    WriteHeroes(numbers);
    WriteQuests(numbers, lands);
    const auto share = [&](const std::string& name) { return numbers.Number(name) / 100; };
    Table(kTableFolder, "buffs") << "maxPerDay,timePerAd,idleSoulMultiplier,packMaxStorageMultiplier,packIdleSoulMultiplier\n"
                                 << fmt::format("{},{},{},{},{}\n", numbers.Number("ads ahead"), numbers.Number("ad lasts"), share("ad"),
                                        numbers.Number("pack storage"), share("pack"));
});

}  // namespace
