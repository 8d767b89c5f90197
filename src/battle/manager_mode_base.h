#pragma once
#include "battle/character/character_bridge.h"
#include "battle/gameplay_mode.h"
#include "foundation/view_types.h"

// Runs one mode: brings the hero and his foes, and says when it is won or lost. A mode's template has one at its root, of a class of
// its own or this one. Everything it waits for with DelayTime ends when it closes.
//
//   void ManagerModeDungeonGold::OnOpenMode() {
//       ManagerModeBase::OnOpenMode();
//       Player = GamePlayHelper::SpawnPlayer({}, heroId);
//       Player->ReloadData();
//   }
class ManagerModeBase : public engine::Component {
public:
    // The manager of the live mode, or of the one that closed last.
    struct Live {
        ManagerModeBase* Get() const;
        ManagerModeBase* operator->() const { return Get(); }
        operator ManagerModeBase*() const { return Get(); }
    };
    static constexpr Live instance{};

    GameplayMode gameplayMode = GameplayMode::campaign;
    DESCRIBE(ManagerModeBase, gameplayMode)
    Ref<CharacterBridge> Player;
    engine::Dictionary<int32_t, Ref<CharacterBridge>> aliveEnemies;  // by their ids

    virtual void OnOpenMode();
    virtual engine::Task<> OnOpenModeAsync();
    virtual void OnCloseMode();
    virtual void ClearAllEnemies();
    virtual void StopAllEnemies();
    virtual void SetImmortalAllEnemies();

    // Seconds of game time. A newer delay ends an older one.
    engine::TimeWait DelayTime(float timeDelay) { return engine::Delay(engine::Scaled{timeDelay}, _delay.Restart()); }
    void PlayerPassStage();  // the way to the next wave, at double speed
    engine::Task<> OpenScreen(ScreenType screenType);
    void CloseScreen();
    void ShowToastDefeated();
    void ShowToastTimeOut();
    void ShowWinActivity();
    void PlayBossMusic();

protected:
    void Created() override;

private:
    engine::Life _delay;
};
