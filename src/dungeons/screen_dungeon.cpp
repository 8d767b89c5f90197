#include "dungeons/screen_dungeon.h"

#include "battle/gameplay_mode_controller.h"
#include "dungeons/manager_mode_dungeon.h"
#include "dungeons/strongman.h"
#include "foundation/localize_service.h"

void ScreenDungeon::Created() {
    runAwayBtn->onClick = [this] { ReturnToCampaign(BattleEndResultEnum::other); };
    if (cheatWin) cheatWin->onClick = [this] { ReturnToCampaign(BattleEndResultEnum::win); };
    Sub(this, MessageId::dungeon_trait_level_change, [this](const Message& m) {
        if (namesLevel) ShowReachedLevel(m.As<DungeonTraitBossLevelChangeMessage>().level);
    });
    Sub(this, MessageId::boss_instance_id, [this](const Message& m) {
        const auto& boss = m.As<BossInstanceIdMessage>();
        if (bossHealth && _fight && boss.gameplayMode == _fight->gameplayMode) bossHealth->InitData(boss.bossInstanceId);
    });
}

void ScreenDungeon::ReturnToCampaign(BattleEndResultEnum result) {
    const auto onReturned = _fight ? _fight->Plan().onReturned : nullptr;
    // A fight that cannot be lost has paid as soon as it is decided. The player still has to see what it has paid.
    const auto showPay = _fight && _fight->Plan().cannotBeLost && _fight->IsFightDecided() ? _fight->Plan().onWinReturned : nullptr;
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    if (showPay) showPay();
    if (onReturned) onReturned(result);
}

Task<> ScreenDungeon::Initialize(Args) {
    _fight = dynamic_cast<ManagerModeDungeon*>(ManagerModeBase::instance.Get());
    if (!_fight) throw std::runtime_error("there is no fight to show");
    const FightPlan& plan = _fight->Plan();
    if (namesLevel) _shownLevel = 0, ShowReachedLevel(1);
    else levelTxt->Set(plan.title + " " + std::to_string(plan.level)), prize->Show(plan.prize(0), plan.prizeTitle);
    consolation->Show(plan.consolation, plan.consolationTitle);
    if (plan.waveChange) Sub(this, *plan.waveChange, [this](const Message& m) { ShowWaves(m.As<int>()); });
    ShowWaves(firstWave);
    inGameTimeCount->InitData(plan.seconds, [runOut = plan.runOutOfTime] {
        if (runOut) Pub(nullptr, *runOut, true);
    });
    return {};
}

void ScreenDungeon::ShowWaves(int won) {
    if (waveTxt && _fight) waveTxt->Set(fmt::format("{}/{}", won, _fight->Plan().waves));
    for (int i = 0; i < std::min(_fight ? _fight->WavesWon() : 0, static_cast<int>(waves.size())); ++i)
        waves[static_cast<size_t>(i)]->SetSprite(waveWonSprite);
}

void ScreenDungeon::ShowReachedLevel(int reached) {
    _reachedLevel = reached;
    if (_fight) prize->Show(_fight->Plan().prize(reached));
}

// Raises the level in the title step by step to the one that the hero has reached. Stops the clock when the fight is decided.
void ScreenDungeon::Frame(float) {
    if (namesLevel && _shownLevel < _reachedLevel) {
        _shownLevel += 1 + (_reachedLevel - _shownLevel) / 12;
        levelTxt->Set(LocalizeService::GetLocalizedString("level") + " " + std::to_string(_shownLevel));
        if (auto* player = levelTxt->Owner().Get<engine::ClipPlayer>(); player && !player->IsPlaying()) player->Play("pulse");
    }
    if (_fight && _fight->IsFightDecided()) inGameTimeCount->Stop();
}
