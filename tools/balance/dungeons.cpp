// Writes the tables of the four dungeons. How strong the foes of a level are follows from the boss of a campaign stage.
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "balance.h"
#include "campaign/campaign_config_data.h"
#include "campaign/campaign_helper.h"
#include "dungeons/dungeon_modes.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

using namespace Gameplay::Campaign;

int NumberOfStage(int stage) { return 1 + CampaignHelper::GetLevelGap(CampaignHelper::GetFirstDefaultCampaignLevel(), stage); }

namespace {

BossStrength BossOfStage(int number) {
    constexpr int kStages = CampaignConstant::LEVEL_MINI_MAX, kMaps = CampaignConstant::LEVEL_MEDIUM_MAX;
    const int n = number - 1,
              stage = CampaignHelper::CalculateCampaignLevel(1 + n / (kStages * kMaps), 1 + n / kStages % kMaps, 1 + n % kStages);
    auto& tables = Singleton::Of<LoadResourceService>();
    const auto& config = tables.LoadCsvOrEmpty<CampaignConfigData>();
    const bool isPast = stage > config.LastStage();
    const auto& levels = tables.LoadCsvOrEmpty<CampaignSpawnLevelConfig>();
    const CampaignSpawnMessage boss = isPast ? config.GetBossSpawnData(stage) : levels.GetBossSpawnMessage(stage);
    const BigNumber gold = isPast ? config.GetGoldDrop(stage) : tables.LoadCsvOrEmpty<CampaignGoldDropConfig>().GetEnemyGoldDrop(stage);
    const int foes = isPast ? config.TotalEnemyNumber() : levels.GetTotalEnemyNumber(stage);
    return {boss.healthStat.GetValueInDouble(),
        boss.attackStat.GetValueInDouble() /
            SecondsBetweenHits(std::string(engine::EnumName(config.GetSpawnConfigData(stage).bossType)), true),
        gold.GetValueInDouble() * foes};
}

}  // namespace

// For 2.5, returns a strength between those of the second and the third stage's boss.
BossStrength BossBetweenStages(double number) {
    const int below = static_cast<int>(number);
    const BossStrength a = BossOfStage(below), b = BossOfStage(below + 1);
    const auto mix = [share = number - below](double from, double to) { return from * std::pow(to / from, share); };
    return {mix(a.health, b.health), mix(a.attack, b.attack), mix(a.gold, b.gold)};
}

DifficultyByLevel::DifficultyByLevel(const NumbersFile& numbers, const std::string& name) {
    const NumbersFile::Row marks = numbers.Words(name);
    for (size_t i = 0; i < marks.size(); i += 2) _stages[ParseInteger(marks[i])] = NumberOfStage(ParseInteger(marks[i + 1]));
    if (_stages.empty() || _stages.begin()->first != 1) Fail("levels begin with 1");
}

BossStrength DifficultyByLevel::BossAt(int level) const {
    const auto above = _stages.lower_bound(level);
    if (above == _stages.end()) Fail("the levels end too soon");
    if (above->first == level) return BossBetweenStages(above->second);
    const auto below = std::prev(above);
    const double share = static_cast<double>(level - below->first) / (above->first - below->first);
    return BossBetweenStages(below->second + share * (above->second - below->second));
}

namespace {

class Writer {
public:
    explicit Writer(const NumbersFile& numbers) : _numbers(numbers) {}

    // Foes of one kind in a wave. Their health and attack are shares of the boss's.
    struct Group {
        std::string kind;
        int number;
        bool isBoss;
        double health, attack;  // percent of the boss's
    };
    void Write(const std::string& name, int waves, int lastLevel, const std::function<BossStrength(int level)>& bossOf,
        const std::function<std::vector<Group>(int level)>& groupsOf, const std::function<std::string(int level)>& reward, double rewardUp,
        bool isAdded) const {
        const std::string type = "Gameplay.Dungeon.Dungeon" + name + "ConfigData";
        auto spawns = Table(type, "spawns");
        spawns << "level,enemySpawns.enemyType,enemySpawns.enemyNumber,enemySpawns.attack,enemySpawns.health\n";
        auto rewards = Table(type, "rewards");
        rewards << "level,upReward.resourceType,upReward.resourceId,upReward.resourceData,upReward.resource,"
                   "notUpRewards.resourceType,notUpRewards.resourceId,notUpRewards.resourceData,notUpRewards.resource\n";
        for (int level = 1; level <= lastLevel; ++level) {
            const BossStrength boss = bossOf(level);
            std::string first = std::to_string(level);
            for (const Group& group : groupsOf(level))
                spawns << fmt::format("{},{},{},{},{}\n", std::exchange(first, ""), group.kind, group.number,
                    ShortText(boss.attack * group.attack / 100 * SecondsBetweenHits(group.kind, group.isBoss)),
                    ShortText(boss.health * group.health / 100));
            if (level <= DungeonConstant::MAX_LEVE_REWARD) rewards << level << "," << reward(level) << "\n";
        }
        const BossStrength last = bossOf(lastLevel), before = bossOf(lastLevel - 1);
        auto values = Table(type, "values");
        values << fmt::format("name,value\ndungeonTime,{}\nnumberUp,{}\nisNumberUpAdded,{}\nnumberUpAttack,{:.5f}\nnumberUpHealth,{:.5f}\n",
            CampaignConstant::BOSS_FIGHT_TIME + (waves - 1) * Number("way seconds"), rewardUp, isAdded, last.attack / before.attack,
            last.health / before.health);
    }

    double Number(const std::string& name) const { return _numbers.Number(name); }

private:
    const NumbersFile& _numbers;
};

// The table's cells for a reward that is money.
std::string Money(MoneyType money, double amount) { return fmt::format("money,{},,{}", static_cast<int>(money), ShortText(amount)); }
constexpr const char* NO_EXTRA_REWARD = ",,,,";  // the empty cells of `notUpRewards`: the dungeon pays nothing else

const TableWriter dungeons("dungeons", [](const NumbersFile& numbers) {
    using namespace DungeonConstant;
    const Writer w(numbers);
    const auto number = [&w](const char* name) { return w.Number(name); };
    const auto atLevel = [marks = DifficultyByLevel(numbers)](int level) { return marks.BossAt(level); };
    const auto pig = [marks = DifficultyByLevel(numbers, "gold level")](int level) { return marks.BossAt(level); };

    w.Write(
        "Gem", DUNGEON_GEM_WAVE_MAX, MAX_LEVE_REWARD, atLevel,
        [&](int) {
            return std::vector<Writer::Group>{{"e_gem_dungeon", 1, true, number("gem health"), number("gem attack")}};
        },
        [&](int level) { return Money(MoneyType::gem, number("gem reward") + (level - 1) * number("gem reward more")) + NO_EXTRA_REWARD; },
        number("gem reward more"), true);

    w.Write(
        "Gold", 1, MAX_LEVE_REWARD, pig,
        [&](int) {
            return std::vector<Writer::Group>{{"e_gold_dungeon", 1, true, number("gold health"), number("gold attack")}};
        },
        [&](int level) {
            return Money(MoneyType::gold, pig(level).gold * number("gold minutes") * 60 / SECONDS_OF_A_WAVE) + NO_EXTRA_REWARD;
        },
        1, false);

    const auto guards = numbers.Words("relic guards");
    constexpr size_t kGuards = 3;
    w.Write(
        "Relic", DUNGEON_RELIC_WAVE_MAX, MAX_LEVE_REWARD, atLevel,
        [&](int level) {
            return std::vector<Writer::Group>{
                {guards[static_cast<size_t>(level - 1) % kGuards], 3, false, number("relic guard health"), number("relic guard attack")},
                {"e_relic_dungeon", 1, true, number("relic health"), number("relic attack")}};
        },
        [&](int level) {
            return Money(MoneyType::relic, number("relic reward") * std::pow(1 + number("relic reward dearer") / 100, level - 1)) +
                   NO_EXTRA_REWARD;
        },
        1, false);

    w.Write(
        "Trait", 1, DUNGEON_TRAIT_BOSS_MAX_LEVEL,
        [strongman = DifficultyByLevel(numbers, "trait level")](int level) { return strongman.BossAt(level); },
        [&](int) {
            return std::vector<Writer::Group>{{"e_trait_dungeon", 1, true, number("trait health"), number("trait attack")}};
        },
        [&](int level) {
            return Money(MoneyType::trait_key, number("trait reward") + std::floor(level / number("trait reward after"))) + "," +
                   Money(MoneyType::trait_orb, number("trait orbs") + std::floor(level / number("trait orbs after"))) + "\n,,,,," +
                   Money(MoneyType::exp_shard, number("trait shards"));
        },
        0, true);
});

}  // namespace
