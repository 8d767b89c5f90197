#include "dungeons/manager_mode_dungeon.h"

#include "analytics/tool_tracking_service.h"
#include "battle/gameplay_mode_controller.h"
#include "foundation/singleton.h"
#include "foundation/ui/navigator.h"
#include "heroes/hero_service.h"

// ---------------------------------------------------------------- plans

namespace {
struct PlanMakers : std::map<GameplayMode, std::function<FightPlan()>> {};
}  // namespace

void FightPlan::SetMaker(GameplayMode mode, std::function<FightPlan()> maker) { Singleton::Of<PlanMakers>()[mode] = std::move(maker); }

FightPlan FightPlan::Make(GameplayMode mode) {
    const auto& makers = Singleton::Of<PlanMakers>();
    const auto maker = makers.find(mode);
    if (maker == makers.end()) throw std::runtime_error(fmt::format("there is no plan for a fight in {}", engine::EnumName(mode)));
    return maker->second();
}

// ---------------------------------------------------------------- the fight

void ManagerModeDungeon::OpenCurtain() {
    if (StageCurtain* curtain = StageCurtain::Find()) curtain->Open(engine::Game::Current().Forever()).Forget();
}

// Spawns the hero at once, because relics look for him when the mode is announced. The foes appear when the screen with the clock is open.
void ManagerModeDungeon::OnOpenMode() {
    ManagerModeBase::OnOpenMode();
    Prepare(FightPlan::Make(gameplayMode));
    SpawnHero();
    PlayBossMusic();
    const auto open = [](ManagerModeDungeon& mode) -> engine::Task<> {
        co_await mode.OpenScreen(mode._plan.screen);
        OpenCurtain();
        mode.BeginFight();
    };
    open(*this).Forget();
}

void ManagerModeDungeon::OnCloseMode() {
    ManagerModeBase::OnCloseMode();
    OpenCurtain();
}

void ManagerModeDungeon::Prepare(FightPlan plan) {
    _plan = std::move(plan);
    _wavesWon = 0;
    _timeOutSubscription.Unsubscribe();
    _winSubscription.Unsubscribe();
    if (_plan.runOutOfTime)
        _timeOutSubscription = Sub(this, *_plan.runOutOfTime, [this](const Message&) { End(BattleEndResultEnum::lose, true).Forget(); });
    if (_plan.win && _plan.cannotBeLost)
        _winSubscription = Sub(this, *_plan.win, [this](const Message&) { End(BattleEndResultEnum::win).Forget(); });
}

void ManagerModeDungeon::Start(FightPlan plan) {
    Prepare(std::move(plan));
    BeginFight();
}

void ManagerModeDungeon::BeginFight() {
    _memo = {};
    _memo.stageId = _plan.stageIdForLog.value_or(_plan.level);
    _memo.lastStartTime = TimeService::CurrentTime();
    _memo.heroUsed = {PlayerService::Of<HeroService>().GetHeroUsing()};
    BeginAttempt();
    SendWave().Forget();
}

engine::Task<> ManagerModeDungeon::SendWave() {
    constexpr float kEmptyWave = 3;  // seconds until a fight without foes is won
    if (_plan.wave.empty()) {
        co_await DelayTime(kEmptyWave);
        co_return co_await End(BattleEndResultEnum::win);
    }
    if (_plan.delay > 0) co_await DelayTime(_plan.delay);
    Vec2 place = PlaceOfFoes() + Vec2{_plan.lead, 0};
    for (const FightPlan::FoeGroup& group : _plan.wave)
        for (int i = 0; i < group.number; ++i, place.x += _plan.step) {
            CharacterBridge* foe = SpawnFoe(group.foe, place + Vec2{0, GetGame().GetRandom().Range(-_plan.depth, _plan.depth)});
            if (foe && group.foe.isBoss && _plan.waves == 1)
                Pub(this, MessageId::boss_instance_id, BossInstanceIdMessage{gameplayMode, foe->InstanceId()});
        }
}

engine::Task<> ManagerModeDungeon::OnWaveWon() {
    if (IsFightDecided()) co_return;
    ++_wavesWon;
    if (_plan.waveChange) Pub(this, *_plan.waveChange, _wavesWon);
    if (_wavesWon >= _plan.waves) co_return co_await End(BattleEndResultEnum::win);
    co_await DelayTime(_plan.pause);
    SendWave().Forget();
    PlayerPassStage();
}

engine::Task<> ManagerModeDungeon::End(BattleEndResultEnum result, bool runOutOfTime) {
    if (_plan.cannotBeLost) result = BattleEndResultEnum::win;
    if (!EndAttempt(result, runOutOfTime)) co_return;
    const bool isWon = result == BattleEndResultEnum::win;
    if (runOutOfTime && Player) Player->StopAction();
    StopAllEnemies();
    SetImmortalAllEnemies();
    if (isWon) {
        ShowWinActivity();
        if (_plan.win && !_plan.cannotBeLost) Pub(this, *_plan.win);
        if (_plan.onWin) _plan.onWin(GetReachedLevel());
    } else if (runOutOfTime) {
        if (!_plan.insteadOfReturn) ShowToastTimeOut();  // otherwise insteadOfReturn shows the result
    } else {
        ShowToastDefeated();
    }
    co_await DelayTime(2);
    if (const auto insteadOfReturn = _plan.insteadOfReturn) co_return insteadOfReturn(isWon);
    const auto pay = isWon ? _plan.onWinReturned : nullptr;  // copied first, because OpenGameplayMode destroys this manager
    const auto onReturned = _plan.onReturned;
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    if (pay) pay();
    if (onReturned) onReturned(result);
}

void ManagerModeDungeon::ReportResult(BattleEndResultEnum result, bool runOutOfTime) {
    _memo.CountPlayTime();
    _memo.maxWave = GetReachedLevel();
    const std::string_view name = engine::EnumName(gameplayMode);
    std::string type(_plan.logName.empty() ? name : _plan.logName);  // becomes "GEM DUNGEON", for example
    for (char& letter : type) letter = letter == '_' ? ' ' : static_cast<char>(std::toupper(letter));
    _memo.Log(type, result, _plan.extraLogParameters);
    if (result == BattleEndResultEnum::win || _plan.cannotBeLost) ToolTrackingService::TrackBattleWin(name, _plan.level);
    else ToolTrackingService::TrackBattleLoss(name, _plan.level, result == BattleEndResultEnum::other ? 3 : runOutOfTime ? 2 : 1);
}
