#include "battle/gameplay_mode_controller.h"

#include "battle/game_play_helper.h"
#include "engine/scoped_flag.h"
#include "foundation/log_helper.h"

bool GameplayModeController::IsFightingForPrize() const {
    const GameplayMode mode = currentModeActive ? currentModeActive->gameplayMode : GameplayMode::campaign;
    return mode != GameplayMode::campaign && mode != GameplayMode::world_land && !currentModeActive->IsFightDecided();
}

void GameplayModeController::CloseCurrent() {
    ManagerModeBase* manager = currentModeActive;
    if (!manager) return;
    currentModeActive = nullptr;
    try {
        manager->OnCloseMode();
    } catch (...) { engine::ReportTaskError(std::current_exception()); }  // the mode closes even if its hook fails
    Pub(this, MessageId::hero_skill_force_end, -1);
    GamePlayHelper::CloseGameplayMode(&manager->Owner());
}

void GameplayModeController::Announce(GameplayMode gameplayMode) {
    Pub(this, MessageId::skill_remove_all_active_object);
    Pub(this, MessageId::skill_refresh_cool_down_new_mode);
    Pub(this, MessageId::on_enter_game_mode, gameplayMode);
}

void GameplayModeController::OpenWantedMode() {
    if (_isSwitching || !_wantedMode) return;
    WantedMode wanted = std::move(*std::exchange(_wantedMode, std::nullopt));
    if (!wanted.done) return OpenGameplayMode(wanted.mode);
    const auto openNext = [](GameplayModeController& controller, WantedMode next) -> engine::Task<> {
        co_await controller.OpenGameplayModeAsync(next.mode);
        next.done->Set(true);
    };
    openNext(*this, std::move(wanted)).Forget();
}

// Whether the mode has a stage. Asked before the current mode closes, so that a missing stage does not leave the player without a fight.
static bool CanOpen(GameplayMode gameplayMode) {
    if (GamePlayHelper::HasStage(gameplayMode)) return true;
    LogHelper::LogWarning("there is no stage for the mode " + std::string(engine::EnumName(gameplayMode)));
    return false;
}

void GameplayModeController::OpenGameplayMode(GameplayMode gameplayMode) {
    if (!CanOpen(gameplayMode)) return;
    // Drops a mode that was still to be opened. A task that waits for that one is cancelled when `older` is destroyed.
    const auto older = std::exchange(_wantedMode, std::nullopt);
    if (_isSwitching) {
        _wantedMode = WantedMode{gameplayMode, nullptr};
        return;
    }
    ++_switchCount;
    try {
        const engine::ScopedFlag steps(_isSwitching);
        CloseCurrent();
        currentModeActive = GamePlayHelper::OpenGameplayMode(gameplayMode);
        currentModeActive->OnOpenMode();
        Announce(gameplayMode);
    } catch (...) {
        OpenWantedMode();
        throw;
    }
    OpenWantedMode();
}

engine::Task<> GameplayModeController::OpenGameplayModeAsync(GameplayMode gameplayMode) {
    if (!CanOpen(gameplayMode)) co_return;
    auto older = std::exchange(_wantedMode, std::nullopt);
    if (_isSwitching) {
        auto done = std::make_unique<engine::Completion<bool>>();
        auto& announced = *done;
        _wantedMode = WantedMode{gameplayMode, std::move(done)};
        older.reset();
        co_await announced.Wait(engine::Game::Current().Forever());
        co_return;
    }
    const int64_t mine = ++_switchCount;
    try {
        engine::Task<> opening;
        {
            const engine::ScopedFlag steps(_isSwitching);
            CloseCurrent();
            currentModeActive = GamePlayHelper::OpenGameplayMode(gameplayMode);
            opening = currentModeActive->OnOpenModeAsync();
        }
        co_await opening;
        if (mine != _switchCount) throw engine::Cancelled();  // another mode was opened meanwhile
        const engine::ScopedFlag steps(_isSwitching);
        Announce(gameplayMode);
    } catch (...) {
        if (mine == _switchCount) OpenWantedMode();
        throw;
    }
    OpenWantedMode();
}
