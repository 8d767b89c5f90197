// Writes the tables of the campaign's stages and of the idle reward.
#include <algorithm>
#include <cmath>
#include <vector>

#include <fmt/format.h>

#include "balance.h"
#include "battle/enemy/enemy_base_stat_data.h"
#include "campaign/campaign_helper.h"

double SecondsBetweenHits(const std::string& name, bool isBoss) {
    constexpr double kSwing = 0.35;  // seconds from the start of a blow until it hits
    const auto kind = engine::EnumValue<EnemyType>(name);
    if (!kind) Fail("there is no foe \"" + name + "\"");
    const Stats stats(Enemy::EnemyBaseStatData::Load().GetEnemyBaseStats(*kind).GetStatData(isBoss));
    return kSwing + 1 / stats.GetAttackSpeed();
}

namespace {

// The foes of a stage: how many come in each wave, the health of each, its damage a second, and the gold that it leaves. bossHealth and
// bossAttack: how many times as much the boss has.
struct Stage {
    int id = 0;
    double foes = 0, health = 0, bossHealth = 0, attack = 0, bossAttack = 0, gold = 0;
};

// A place through which the campaign leads: its scenery, its boss and its other foes.
struct Place {
    std::string background, boss, foes;   // names of the scenery and of the boss's type; foes: the other types, separated by ";"
    double bossPause = 0, foesPause = 0;  // seconds from one hit to the next
};

struct Campaign {
    std::vector<Stage> marks;   // the stages that campaign.txt lists; those between them are computed
    std::vector<Place> places;  // the sceneries of the campaign with their foes, in the order in which the player reaches them
    const NumbersFile& numbers;
    const Place& PlaceOf(int stage) const { return places[static_cast<size_t>(CampaignHelper::GetPlaceNumber(stage) - 1)]; }
};

Campaign Read(const NumbersFile& numbers) {
    Campaign campaign{{}, {}, numbers};
    for (const NumbersFile::Row& row : numbers.Rows()) {
        if (std::isdigit(row[0][0])) {
            if (row.size() != 7) Fail("stage " + row[0] + " needs six numbers");
            const auto cell = [&](size_t i) { return ParseAmount(row[i]); };
            campaign.marks.push_back({ParseInteger(row[0]), cell(1), cell(2), cell(3), cell(4), cell(5), cell(6)});
            if (!CampaignHelper::IsStage(campaign.marks.back().id)) Fail(row[0] + " is no stage");
        } else if (row[0].starts_with("bg")) {
            Place place{row[0], row.at(1), ""};
            place.bossPause = SecondsBetweenHits(place.boss, true);
            for (size_t i = 2; i < row.size(); ++i) {
                place.foesPause += SecondsBetweenHits(row[i], false) / static_cast<double>(row.size() - 2);
                place.foes += (i > 2 ? ";" : "") + row[i];
            }
            campaign.places.push_back(place);
        }
    }
    if (campaign.marks.size() < 2 || campaign.places.size() != CampaignConstant::PLACE_COUNT)
        Fail("it takes two marked stages and eleven places");
    return campaign;
}

// Computes a stage between two that campaign.txt lists. From `a` to `b` the number of foes grows by equal steps, all else by the same factor from
// stage to stage.
Stage StageBetween(const Stage& a, const Stage& b, int id) {
    const double share = static_cast<double>(CampaignHelper::GetLevelGap(a.id, id)) / CampaignHelper::GetLevelGap(a.id, b.id);
    const auto mix = [share](double from, double to) { return from * std::pow(to / from, share); };
    return {id, std::floor(a.foes + (b.foes - a.foes) * share), mix(a.health, b.health), mix(a.bossHealth, b.bossHealth),
        mix(a.attack, b.attack), mix(a.bossAttack, b.bossAttack), mix(a.gold, b.gold)};
}

// The listed stages (`marks`) and all stages between them, which are computed.
std::vector<Stage> AllStages(const std::vector<Stage>& marks) {
    std::vector<Stage> stages;
    for (size_t mark = 0; mark + 1 < marks.size(); ++mark)
        for (int id = marks[mark].id; id < marks[mark + 1].id; id = CampaignHelper::GetNextCampaignLevel(id))
            stages.push_back(StageBetween(marks[mark], marks[mark + 1], id));
    stages.push_back(marks.back());
    return stages;
}

void WriteStages(const Campaign& campaign, const std::vector<Stage>& stages) {
    auto levels = Table("Gameplay.Campaign.CampaignSpawnLevelConfig", "levels");
    auto gold = Table("Gameplay.Campaign.CampaignGoldDropConfig", "levels");
    const auto attacks = [&campaign](const Stage& s) {
        const Place& place = campaign.PlaceOf(s.id);
        return std::pair(s.attack * place.foesPause, s.attack * s.bossAttack * place.bossPause);
    };
    levels << "mapId,enemyNumber,attack,health,boss_attack,boss_health\n";
    gold << "mapId,gold_per_enemy\n";
    for (const Stage& s : stages) {
        levels << fmt::format("{},{},{},{},{},{}\n", s.id, s.foes, ShortText(attacks(s).first), ShortText(s.health),
            ShortText(attacks(s).second), ShortText(s.health * s.bossHealth));
        gold << fmt::format("{},{}\n", s.id, ShortText(s.gold));
    }

    auto spawns = Table("Gameplay.Campaign.CampaignConfigData", "spawns");
    spawns << "startMap,endMap,background,bossType,enemies\n";
    for (int id = stages.front().id; id <= stages.back().id;) {
        const Place& place = campaign.PlaceOf(id);
        const int last = id + CampaignConstant::LEVEL_MINI_MAX - 1;
        spawns << fmt::format("{},{},{},{},{}\n", id, last, place.background, place.boss, place.foes);
        id = CampaignHelper::GetNextCampaignLevel(last);
    }

    const Stage &end = stages.back(), &before = stages[stages.size() - 2];
    auto constants = Table("Gameplay.Campaign.CampaignConfigData", "constants");
    constants
        << "timeDelayShowLoseTip,lastMapId,enemyNumber,numberGoldUp,numberUpAttack,numberUpHealth,numberUpBossAttack,numberUpBossHealth,"
           "gold_per_enemy,attack,health,boss_attack,boss_health\n";
    constants << fmt::format("{},{},{},{:.5f},{:.5f},{:.5f},{:.5f},{:.5f},{},{},{},{},{}\n", campaign.numbers.Number("advice minutes") * 60,
        end.id, end.foes, end.gold / before.gold, end.attack / before.attack, end.health / before.health,
        end.attack * end.bossAttack / (before.attack * before.bossAttack),
        end.health * end.bossHealth / (before.health * before.bossHealth), ShortText(end.gold), ShortText(attacks(end).first),
        ShortText(end.health), ShortText(attacks(end).second), ShortText(end.health * end.bossHealth));
}

void WriteIdleReward(const Campaign& campaign, const std::vector<Stage>& stages) {
    const double seconds = campaign.numbers.Number("idle hours") * 3600, share = campaign.numbers.Number("idle share") / 100;
    const int half = stages[stages.size() / 2 - 1].id;
    auto config = Table("IdleReward.IdleRewardConfigData", "configs");
    config << "idleTimeMin,idleTimeMax,idleTimeExtraReward,resourceType,lastCampaignIdFirstHalf\n";
    config << fmt::format("{},{},{},pet;gear_weapon;gear_armor;skill,{}\n", campaign.numbers.Number("idle minutes") * 60, seconds,
        campaign.numbers.Number("idle hours for more") * 3600, half);

    for (const bool isFirst : {true, false}) {
        auto rewards =
            Table(isFirst ? "IdleReward.IdleRewardCampaignFirstHalfConfig" : "IdleReward.IdleRewardCampaignSecondHalfConfig", "rewards");
        rewards << "campaignId,gold,trait,commonReward,uncommonReward,rareReward,epicReward,legendaryReward\n";
        for (size_t i = 0; i < stages.size(); ++i) {
            const Stage& s = stages[i];
            if ((s.id <= half) != isFirst) continue;
            const int map = static_cast<int>(i) / CampaignConstant::LEVEL_MINI_MAX;  // counted from 0; later maps give more and rarer items
            rewards << fmt::format("{},{},{},{},{},{},{},{}\n", s.id, ShortText(s.gold * s.foes * seconds / SECONDS_OF_A_WAVE * share),
                4 + map / 4, 20 + map / 2, 10 + map / 2, 4 + map / 4, map / 8, std::max(0, map - 24) / 8);
        }
    }
}

const TableWriter campaign("campaign", [](const NumbersFile& numbers) {
    const Campaign plan = Read(numbers);
    const std::vector<Stage> stages = AllStages(plan.marks);
    WriteStages(plan, stages);
    WriteIdleReward(plan, stages);
});

}  // namespace
