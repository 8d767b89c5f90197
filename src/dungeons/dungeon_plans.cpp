// The fights of the four dungeons, and that against the angry giant.
#include "dungeons/dungeon_plans.h"

#include "dungeons/dungeon_service.h"
#include "dungeons/fight_plan.h"
#include "dungeons/strongman.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"

using enum GameplayMode;
using namespace DungeonConstant;

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }

// The part of the plan that is the same for all four dungeons.
static FightPlan Plan(GameplayMode mode, int waves) {
    const DungeonFacts& facts = DungeonFactsOf(mode);
    FightPlan plan;
    plan.waves = waves;
    plan.seconds = Service().GetDungeonTime(mode);
    plan.level = Service().GetSelectedDungeonLevel(mode);
    plan.title = LocalizeService::GetLocalizedString(std::string(engine::EnumName(mode)));
    plan.screen = facts.screen;
    plan.waveChange = facts.waveChange;
    plan.win = facts.win;
    plan.runOutOfTime = facts.runOutOfTime;
    for (const auto& group : DungeonService::Config(mode).GetSpawnMessage(plan.level)) {
        const bool isBoss = engine::EnumName(group.enemyType).ends_with("_dungeon");  // the boss that belongs to this dungeon
        plan.wave.push_back({{group.enemyType, group.healthStat, group.attackStat, isBoss}, group.enemyNumber});
    }
    plan.prize = [mode, level = plan.level](int) { return Service().GetDungeonClearReward(mode, level); };
    plan.onWinReturned = [mode] { Service().OnDungeonWin(mode); };
    plan.onReturned = [mode](BattleEndResultEnum result) {
        if (result == BattleEndResultEnum::lose) Service().OnDungeonLose(mode);
    };
    return plan;
}

// The level that the boss of the trait dungeon has reached. The argument, the number of waves won, does not matter here.
static int GetLevelOfTraitDungeonBoss(int) {
    for (const auto& [id, foe] : ManagerModeBase::instance->aliveEnemies)
        if (const auto* strongman = foe ? foe->GetCharacterBehaviour<EnemyBehaviourDungeonTrait>() : nullptr)
            return strongman->CurrentLevel();
    return DEFAULT_LEVEL;
}

// The fight against the angry giant. It takes a key and pays whether it is won or lost, and after it the league's page opens again.
static FightPlan MakeGiantPlan() {
    auto& league = PlayerService::Of<EventAngryGiantService>();
    const auto say = [](std::string_view key, const EventAngryGiantService::FightReward& pay) {
        return LocalizeService::GetLocalizedString(key, {pay.trophies});
    };
    const auto& stats = league.Data().GetBattleLevelData(league.GetRank(), league.GetBattleLevel());
    const EventAngryGiantService::FightReward win = league.GetFightReward(true), defeat = league.GetFightReward(false);
    FightPlan plan;
    plan.wave = {{{EnemyType::e_angry_event, BigNumber(stats.healthStat), BigNumber(stats.attackStat), true}, 1}};
    plan.depth = 0;
    plan.seconds = league.GetBattleTime();
    plan.title = LocalizeService::GetLocalizedString("level");
    plan.level = league.GetBattleLevel();
    plan.screen = ScreenType::screen_event_angry_giant;
    plan.win = MessageId::event_angry_giant_win;
    plan.runOutOfTime = MessageId::event_angry_giant_battle_run_out_of_time;
    plan.prize = [win](int) { return win.rewards; };
    plan.prizeTitle = say("giant_win_pays", win);
    plan.consolation = defeat.rewards;
    plan.consolationTitle = say("giant_defeat_pays", defeat);
    plan.reached = [](int) { return 1; };
    plan.logName = "ANGRY EVENT";
    plan.stageIdForLog = Service().GetSelectedDungeonLevel(event_angry_giant);
    plan.extraLogParameters = {{"battle_info", engine::WriteJson(engine::Value::Map{{"player_rank", engine::EnumName(league.GetRank())}})}};
    plan.onReturned = [&league](BattleEndResultEnum result) {
        if (result == BattleEndResultEnum::win) league.OnBattleWin();
        else if (result == BattleEndResultEnum::lose) league.OnBattleLose();
        else league.ShowPage();
    };
    return plan;
}

void RegisterDungeonPlans() {
    FightPlan::SetMaker(event_angry_giant, &MakeGiantPlan);
    FightPlan::SetMaker(gem_dungeon, [] {
        FightPlan plan = Plan(gem_dungeon, DUNGEON_GEM_WAVE_MAX);
        plan.delay = 1;
        plan.depth = 0;
        return plan;
    });
    FightPlan::SetMaker(gold_dungeon, [] {
        FightPlan plan = Plan(gold_dungeon, 1);
        plan.depth = 0;
        return plan;
    });
    FightPlan::SetMaker(relic_dungeon, [] {
        FightPlan plan = Plan(relic_dungeon, DUNGEON_RELIC_WAVE_MAX);
        plan.lead = 2;
        return plan;
    });
    FightPlan::SetMaker(trait_dungeon, [] {
        FightPlan plan = Plan(trait_dungeon, 1);
        plan.depth = 0;
        plan.cannotBeLost = true;
        plan.reached = GetLevelOfTraitDungeonBoss;
        plan.prize = [](int reached) { return Service().GetDungeonClearReward(trait_dungeon, reached); };
        auto rewards = std::make_shared<std::vector<ResourceItem>>();
        plan.onWin = [rewards](int reached) { Service().OnDungeonTraitFinish(reached, *rewards); };
        plan.onWinReturned = [rewards] { UIService::ShowRewards(*rewards); };
        return plan;
    });
}
