// Only one gameplay mode runs at a time, whichever modes are requested and whenever.
#include "app/register.h"
#include "battle/gameplay_mode_controller.h"
#include "engine/templates.h"
#include "foundation/singleton.h"
#include "foundation/ui/navigator.h"
#include "support/bare_assets.h"
#include "support/expect_error.h"
#include "support/game_test.h"

using engine::Scaled;

namespace {

// Shared by the ScriptedModes of a test: the log of what has happened to them, and the functions that they call when they open or close.
struct ModeScript {
    std::vector<std::string> log;
    std::function<void(GameplayMode)> atOpen, atClose;
    double openingSeconds = 0;  // how long a mode takes to open
};
ModeScript& TheScript() { return Singleton::Of<ModeScript>(); }

class ScriptedMode : public ManagerModeBase {
public:
    DESCRIBE(ScriptedMode)
    void OnOpenMode() override {
        ManagerModeBase::OnOpenMode();
        AddToLog("open");
        if (TheScript().atOpen) TheScript().atOpen(gameplayMode);
    }
    engine::Task<> OnOpenModeAsync() override {
        AddToLog("opening");
        if (TheScript().atOpen) TheScript().atOpen(gameplayMode);
        co_await DelayTime(static_cast<float>(TheScript().openingSeconds));
        AddToLog("open");
    }
    void OnCloseMode() override {
        ManagerModeBase::OnCloseMode();
        AddToLog("close");
        if (TheScript().atClose) TheScript().atClose(gameplayMode);
    }

private:
    void AddToLog(const char* what) { TheScript().log.push_back(std::string(what) + " " + std::string(engine::EnumName(gameplayMode))); }
};

class Modes : public testing::Test {
protected:
    Modes() {
        for (const char* mode : {"campaign", "mine", "gold_dungeon"})
            _folder.Write(fmt::format("objects/gameplay_mode_{}.xml", mode),
                fmt::format("<object><has.ScriptedMode gameplayMode='{}'/></object>", mode));
        _folder.Write("objects/gameplay_mode_world_land.xml", "<object/>");
        _game.GetTemplates().Register<ScriptedMode>();
        static_cast<engine::SimulatedDevice&>(_game.GetDevice()).network = false;
        Sub(this, MessageId::on_enter_game_mode,
            [](const Message& m) { TheScript().log.push_back("enter " + std::string(engine::EnumName(m.As<GameplayMode>()))); });
    }
    void Play(double seconds) {
        for (double t = 0; t < seconds; t += 0.02) _game.Step(0.02);
    }
    int CountModesInWorld() {
        std::vector<ManagerModeBase*> found;
        _game.World().GetAllBelow(found);
        return static_cast<int>(found.size());
    }
    GameplayModeController& Controller() { return Singleton::Of<GameplayModeController>(); }

    const FreshFolder _folder;
    engine::Game _game{{.assets = MakeBareAssets(_folder.path), .art = _folder.path}};
};

using Log = std::vector<std::string>;

TEST_F(Modes, OneGivesWayToTheNextAndIsAnnouncedLast) {
    Log told;
    for (const MessageId id : {MessageId::hero_skill_force_end, MessageId::skill_remove_all_active_object,
             MessageId::skill_refresh_cool_down_new_mode, MessageId::on_enter_game_mode})
        Sub(this, id, [&told, id](const Message&) { told.emplace_back(engine::EnumName(id)); });
    Controller().OpenGameplayMode(GameplayMode::campaign);
    Controller().OpenGameplayMode(GameplayMode::campaign);  // the running mode, asked for once more, is closed and begun anew
    EXPECT_EQ(TheScript().log, (Log{"open campaign", "enter campaign", "close campaign", "open campaign", "enter campaign"}));
    EXPECT_EQ(told, (Log{"skill_remove_all_active_object", "skill_refresh_cool_down_new_mode", "on_enter_game_mode", "hero_skill_force_end",
                        "skill_remove_all_active_object", "skill_refresh_cool_down_new_mode", "on_enter_game_mode"}));
    EXPECT_EQ(CountModesInWorld(), 1);
}

TEST_F(Modes, ASwitchEndsAnUnfinishedOpening) {
    TheScript().openingSeconds = 1;
    bool ended = false;
    const auto initialize = [](GameplayModeController& controller, bool& over) -> engine::Task<> {
        try {
            co_await controller.InitializeActive();
        } catch (const engine::Cancelled&) { over = true; }
    };
    initialize(Controller(), ended).Forget();
    Play(0.5);
    Controller().OpenGameplayMode(GameplayMode::mine);
    EXPECT_TRUE(ended);
    Play(2);
    EXPECT_EQ(TheScript().log, (Log{"opening campaign", "close campaign", "open mine", "enter mine"}));
    EXPECT_EQ(CountModesInWorld(), 1);
    EXPECT_EQ(ManagerModeBase::instance->gameplayMode, GameplayMode::mine);
}

TEST_F(Modes, WhatAModeAsksForWhileItOpensOrClosesWaitsItsTurn) {
    TheScript().atClose = [&](GameplayMode mode) {
        if (mode == GameplayMode::campaign) Controller().OpenGameplayMode(GameplayMode::gold_dungeon);
    };
    Controller().OpenGameplayMode(GameplayMode::campaign);
    Controller().OpenGameplayMode(GameplayMode::mine);
    EXPECT_EQ(TheScript().log, (Log{"open campaign", "enter campaign", "close campaign", "open mine", "enter mine", "close mine",
                                   "open gold_dungeon", "enter gold_dungeon"}));
    EXPECT_EQ(CountModesInWorld(), 1);
}

TEST_F(Modes, TwentySwitchesInASecondLeaveOne) {
    TheScript().openingSeconds = 0.3;
    for (int i = 0; i < 20; ++i) {
        if (i % 3) Controller().OpenGameplayModeAsync(i % 2 ? GameplayMode::campaign : GameplayMode::mine).Forget();
        else Controller().OpenGameplayMode(GameplayMode::gold_dungeon);
        Play(0.05);
    }
    Play(1);
    EXPECT_EQ(CountModesInWorld(), 1);
    EXPECT_EQ(Controller().currentModeActive.Get(), ManagerModeBase::instance.Get());
    EXPECT_EQ(TheScript().log.back(), "enter campaign");
}

TEST_F(Modes, OneThatCannotOpenSaysSo) {
    Controller().OpenGameplayMode(GameplayMode::mine);
    EXPECT_THROW(Controller().OpenGameplayMode(GameplayMode::world_land), std::runtime_error);  // has no manager
    EXPECT_EQ(CountModesInWorld(), 0);
    Controller().OpenGameplayMode(GameplayMode::campaign);
    Controller().OpenGameplayMode(GameplayMode::ring_dungeon);  // has no template: the fight goes on
    EXPECT_EQ(CountModesInWorld(), 1);
}

TEST_F(Modes, ADelayEndsWithItsModeOrWithANewerDelay) {
    Controller().OpenGameplayMode(GameplayMode::campaign);
    Log done;
    const auto wait = [&done](float seconds, std::string name) -> engine::Task<> {
        co_await ManagerModeBase::instance->DelayTime(seconds);
        done.push_back(name);
    };
    wait(0.2f, "older").Forget();
    wait(0.3f, "newer").Forget();
    Play(1);
    wait(0.2f, "of a closed mode").Forget();
    Controller().OpenGameplayMode(GameplayMode::campaign);
    _game.SetSpeed(0);
    wait(0.2f, "while time stands still").Forget();
    Play(1);
    EXPECT_EQ(done, Log{"newer"});
}

// Opens the real campaign and the real mine in turn, mostly before the first foe of the other one has come.
TEST(ModesOfTheGame, NoFighterOutlivesHisMode) {
    GameTest game;
    ScreenNavigatorLauncher::Launch();
    auto& controller = Singleton::Of<GameplayModeController>();
    for (int i = 0; i < 21; ++i) {
        controller.OpenGameplayModeAsync(i % 2 ? GameplayMode::mine : GameplayMode::campaign).Forget();
        game.Play(i % 5 ? 0.05 : 4);  // now and then there is time for a fight
    }
    game.Play(4);
    std::vector<CharacterBridge*> fighters;
    game.Game().World().GetAllBelow(fighters, false);
    const ManagerModeBase& mode = *ManagerModeBase::instance;
    EXPECT_EQ(mode.gameplayMode, GameplayMode::campaign);
    EXPECT_GT(fighters.size(), 1u);
    for (CharacterBridge* fighter : fighters)
        EXPECT_TRUE(fighter == mode.Player.Get() || mode.aliveEnemies.Contains(fighter->InstanceId())) << fighter->Owner().Name();
}

}  // namespace
