#pragma once
// A game for tests, in fresh folders, played by hand in simulated time.
//
//   GameTest game;
//   game.Start();                              // the real start, up to the home screen
//   game.PlayUntil(MessageId::hero_die, 60);
//   game.Tap("screen_main_menu/_heroButton");
//   EXPECT_EQ(game.TextOf("modal_ring/_title"), "Ring");
//
// Without Start it is an empty game with everything registered: enough for services and widgets.
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>

#include "app/hand.h"
#include "app/options.h"
#include "app/session.h"
#include "engine/game.h"
#include "support/fresh_folder.h"

class GameTest {
public:
    struct Options {
        std::filesystem::path saves, cloud;  // fresh ones unless given: give the same to restart a player
        std::string language = "en-US";
        uint64_t seed = 1;
        engine::Vec2 screen{1080, 1920};
        bool lessons = false;      // with the story and the lessons, as players have them: for tests of a whole session
        bool sound = false;        // through the loudspeaker, if there is one
        std::vector<double> pace;  // frames a second: see SimulatedHand::SetFrameRates. PACE="60 12 100" sets it for all tests that don't
        bool window = false;       // every frame is painted, and none waits for its pictures: as a player sees it
    };
    GameTest() : GameTest(Options{}) {}
    explicit GameTest(const Options& options);
    ~GameTest();

    engine::Game& Game() { return *_game; }
    SimulatedHand& GetSimulatedHand() { return *_hand; }
    engine::SimulatedDevice& Device() { return static_cast<engine::SimulatedDevice&>(_game->GetDevice()); }
    const std::filesystem::path& Saves() const { return _game->GetOptions().saves; }

    void Start();  // opens the start scene and waits until the player can play
    void Close();  // saves and leaves, as when the window is closed
    void Kill();   // ends the game without saving, as when its process is killed

    void Step(double seconds);
    std::function<void()> afterStep;  // for tests that paint the frames or measure them
    void Play(double seconds) { _hand->Play(seconds); }
    bool PlayUntil(MessageId message, double seconds = 60) { return _hand->PlayUntil(message, seconds); }
    bool PlayUntil(const std::function<bool()>& holds, double seconds = 60) { return _hand->PlayUntil(holds, seconds); }
    engine::Object* Find(std::string_view name) { return _hand->Find(name); }
    template <class T>
    T* Find(std::string_view name) {
        return _hand->Find<T>(name);
    }
    std::vector<SimulatedHand::ReachableWidget> FindReachableWidgets() { return _hand->FindReachableWidgets(); }
    bool IsShown(std::string_view name) { return _hand->IsShown(name); }
    std::string TextOf(std::string_view name) { return _hand->TextOf(name); }
    void Tap(std::string_view name) { EXPECT_EQ(_hand->Tap(name), "") << "tapping " << name; }
    void Hold(std::string_view name, double seconds) { EXPECT_EQ(_hand->Hold(name, seconds), "") << "holding " << name; }
    void Drag(std::string_view name, engine::Vec2 by) { EXPECT_EQ(_hand->Drag(name, by), "") << "dragging " << name; }
    void Type(std::string_view name, std::string_view text) { EXPECT_EQ(_hand->Type(name, text), "") << "writing into " << name; }
    void Back() { _hand->Back(); }
    std::string DoNextStep() { return _hand->DoNextStep(); }
    void Touch(engine::InputEvent::Kind kind, engine::Vec2 at, int finger = 0) { _hand->Touch(kind, at, finger); }
    void SavePicture(const std::filesystem::path& file);  // draws the present frame

private:
    struct Screen;
    std::optional<FreshFolder> _folder;
    std::unique_ptr<engine::Game> _game;
    std::unique_ptr<Screen> _window;
    std::unique_ptr<SimulatedHand> _hand;
    bool _hasGameEnded = false;  // whether Close or Kill has run
};
