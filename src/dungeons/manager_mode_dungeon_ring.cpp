#include "dungeons/manager_mode_dungeon_ring.h"

#include "analytics/tool_tracking_service.h"
#include "battle/character/character_effect_bridge.h"
#include "dungeons/dungeon_service.h"
#include "dungeons/screen_dungeon_ring.h"

static DungeonService& Service() { return PlayerService::Of<DungeonService>(); }

void ManagerModeDungeonRing::Created() {
    ManagerModeDungeon::Created();
    _workshopAt = workshop->Position();
}

void ManagerModeDungeonRing::ReturnToTower() {
    if (Player) Player->DeSpawnCharacter();
    if (backgroundLoader) backgroundLoader->LoadBackground("bg_ring_dungeon");
    if (const auto* camera = engine::Camera::Of(GetGame())) workshop->JumpTo(_workshopAt + Vec2{camera->Owner().WorldPosition().x, 0});
    workshop->SetActive(true);
}

void ManagerModeDungeonRing::OnOpenMode() {
    ManagerModeBase::OnOpenMode();
    PlayBossMusic();
    const auto open = [](ManagerModeDungeonRing& mode) -> engine::Task<> {
        co_await mode.OpenScreen(ScreenType::screen_dungeon_ring);
        mode.OpenCurtain();
    };
    open(*this).Forget();
}

void ManagerModeDungeonRing::InitData(ScreenDungeonRing& screenDungeonRing) {
    const RingDungeonCardData* card = Service().GetRingDungeonCardSelecting();
    if (!card) return;
    Pub(this, MessageId::skill_remove_all_active_object);
    Pub(this, MessageId::skill_refresh_cool_down_new_mode);
    Pub(this, MessageId::dungeon_ring_start_wave);

    const auto& config = DungeonService::RingConfig();
    FightPlan plan;
    plan.level = Service().GetDungeonRingCurrentSelectedLevel();
    plan.seconds = Service().GetDungeonTime(gameplayMode);
    plan.step = 1;
    plan.depth = 1.5f;
    plan.win = MessageId::dungeon_ring_win;
    plan.runOutOfTime = MessageId::dungeon_ring_run_out_of_time;
    for (const RingDungeonSpawnMessage& foe : config.GetEnemySpawnData(card->CardEffectRarity, card->CardModeId, plan.level))
        plan.wave.push_back({{foe.enemyType, foe.healthStat, foe.attackStat}, 1});
    plan.insteadOfReturn = [this, screen = Ref<ScreenDungeonRing>(&screenDungeonRing)](bool isWon) {
        if (isWon) ReturnToTower();
        if (!screen) return;
        if (isWon) screen->OnWinBattle();
        else screen->OnLoseBattle(RingBattleResult::lose);
    };

    workshop->SetActive(false);
    if (backgroundLoader)
        backgroundLoader->LoadBackground(config.GetDungeonRingModeDetail(card->CardEffectRarity, card->CardModeId).background);
    if (Player) Player->DeSpawnCharacter();
    SpawnHero();
    std::vector<EffectData> buffs;
    for (const EffectDataSave& buff : Service().GetDungeonRingTempBuff()) buffs.push_back(buff.ToEffectData());
    if (Player->CharacterEffectBridge) Player->CharacterEffectBridge->AddEffects(buffs, {EffectGiver::Run, 0});
    Start(std::move(plan));
}

void ManagerModeDungeonRing::StopBattle() {
    if (Player) Player->DeSpawnCharacter();
    StopAllEnemies();
    SetImmortalAllEnemies();
}

// Reports a floor as won or lost. The run as a whole is logged once, when it is over, by DungeonService::OnDungeonRingFinish.
void ManagerModeDungeonRing::ReportResult(BattleEndResultEnum result, bool runOutOfTime) {
    const std::string_view name = engine::EnumName(gameplayMode);
    const int level = Service().GetCurrentDungeonLevel(gameplayMode);
    if (result == BattleEndResultEnum::win) ToolTrackingService::TrackBattleWin(name, level);
    else if (result == BattleEndResultEnum::lose) ToolTrackingService::TrackBattleLoss(name, level, runOutOfTime ? 2 : 1);
}
