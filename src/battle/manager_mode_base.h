#pragma once
#include "battle/battle_end_memo.h"
#include "battle/character/battle_widgets.h"
#include "battle/gameplay_mode.h"
#include "foundation/time_update_service.h"
#include "foundation/view_types.h"

// Runs one mode: spawns the hero and his foes, and decides when a fight is won or lost. The root of a mode's template has this component
// or one derived from it. When the mode closes, its waits with DelayTime are cancelled and its fighters return to the pool.
//
//   void ManagerModeDuel::OnOpenMode() {
//       ManagerModeBase::OnOpenMode();
//       SpawnHero();
//       SpawnFoe({EnemyType::e9, health, attack, true}, PlaceOfFoes());
//       BeginAttempt();
//   }
//   void ManagerModeDuel::OnAllFoesDied() { if (EndAttempt(BattleEndResultEnum::win)) GiveThePrize().Forget(); }
class ManagerModeBase : public engine::Component, public IUpdateRealTime {
public:
    // The manager of the live mode, or of the one that closed last.
    struct LiveManagerPointer {
        ManagerModeBase* Get() const;
        ManagerModeBase* operator->() const { return Get(); }
        operator ManagerModeBase*() const { return Get(); }
    };
    static constexpr LiveManagerPointer instance{};

    GameplayMode gameplayMode = GameplayMode::campaign;
    Vec2 playerSpawnPosition;
    float spawnEnemyDistance = 0;  // how far ahead of the hero foes appear, in units
    Ref<BackgroundLoop> backgroundLoader;
    DESCRIBE(ManagerModeBase, gameplayMode, playerSpawnPosition, spawnEnemyDistance, (backgroundLoader, Optional))
    Ref<CharacterBridge> Player;
    engine::Dictionary<int32_t, Ref<CharacterBridge>> aliveEnemies;  // by their ids

    virtual void OnOpenMode();
    virtual engine::Task<> OnOpenModeAsync();
    virtual void OnCloseMode();
    virtual void ClearAllEnemies();
    virtual void StopAllEnemies();  // freezes them where they stand
    virtual void SetImmortalAllEnemies();
    void UpdateRealTime(float dt) override { BringBackFoesLeftBehind(); }

    // ---- the fighters
    void SpawnHero();            // spawns the hero whom the player has chosen
    bool SpawnHero(int heroId);  // false when there is no such hero
    void TeleportHero(Vec2 position);
    struct Foe {  // what SpawnFoe has to know of an enemy
        EnemyType kind = EnemyType::e1;
        BigNumber health, attack;
        bool isBoss = false;
    };
    CharacterBridge* SpawnFoe(const Foe& foe, Vec2 position);
    Vec2 PlaceOfFoes() const { return Player->Position() + Vec2{spawnEnemyDistance, 0}; }
    void PlayerPassStage();  // lets the hero walk to the next wave at double speed

    // ---- the result. Only the first EndAttempt of an attempt counts and is reported. If the mode closes before it, the result is `other`.
    void BeginAttempt() { _isFightDecided = false; }
    bool EndAttempt(BattleEndResultEnum result, bool runOutOfTime = false);  // false if the attempt had already ended
    bool IsFightDecided() const { return _isFightDecided; }

    // Waits for so many seconds of game time. A new wait cancels the one before it.
    engine::TimeWait DelayTime(float timeDelay) { return engine::Delay(engine::Scaled{timeDelay}, _delay.Restart()); }
    // Opens the mode's screen, which closes together with the mode. If the mode closes while the screen still opens, the task is cancelled.
    engine::Task<> OpenScreen(ScreenType screenType);
    void CloseScreen();        // closes the screen that OpenScreen has opened
    void ShowToastDefeated();  // tells the player that his hero has been defeated
    void ShowToastTimeOut();
    void ShowWinActivity();
    void PlayBossMusic();

protected:
    void Created() override;
    virtual void OnHeroDied() {}
    virtual void OnFoeDied(CharacterBridge* foe) {}  // `foe` is no longer in aliveEnemies; null when its object is gone
    virtual void OnAllFoesDied() {}
    virtual void ReportResult(BattleEndResultEnum result, bool runOutOfTime) {}

private:
    void OnCharacterDie(int instanceId);  // calls OnHeroDied, or OnFoeDied and, after the last foe, OnAllFoesDied
    void BringBackFoesLeftBehind();       // puts foes that are far behind the hero in front of him again
    engine::Life _delay{this};            // the wait that DelayTime began last
    std::string _screen;                  // key of the screen that the mode has opened; empty: none
    // _isOpen: the hero fights in this mode now. _isFightDecided: no attempt to win is running.
    bool _isOpen = false, _isFightDecided = true;
};
