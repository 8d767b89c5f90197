#include "support/game_test.h"

#include <SDL.h>

#include <chrono>
#include <sstream>
#include <thread>

#include "app/register.h"
#include "engine/draw/canvas.h"
#include "engine/draw/pictures.h"
#include "engine/draw/window.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/templates.h"
#include "foundation/preferences.h"
#include "outside/outside.h"
#include "support/bare_assets.h"

namespace fs = std::filesystem;

fs::path MakeBareAssets(const fs::path& folder) {
    fs::create_directories(folder);
    fs::copy_file(SOURCE_DIR "/assets/fonts.txt", folder / "fonts.txt", fs::copy_options::overwrite_existing);
    fs::copy(SOURCE_DIR "/assets/fonts", folder / "fonts", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    return folder;
}

struct GameTest::Screen {
    // waits: whether each frame waits until all its pictures are loaded.
    Screen(engine::Game& g, bool waits)
        : game(g), window({.offscreen = true, .width = 1080, .height = static_cast<int>(g.GetOptions().screen.y)}) {
        SDL_SetHint("LAMPFOLK_HURRIES", waits ? "0" : "1");
        canvas.emplace(window, g.GetFonts());
        SDL_SetHint("LAMPFOLK_HURRIES", "0");
    }
    void Paint() {
        game.MakeCurrent();
        canvas->Begin();
        engine::Painter(*canvas).Paint(game);
        canvas->End();
    }
    engine::Game& game;
    engine::Window window;
    std::optional<engine::Canvas> canvas;
};

// The frame rates of the options or, if they have none, of the environment variable PACE.
static std::vector<double> FrameRatesOf(const GameTest::Options& options) {
    std::vector<double> pace = options.pace;
    const char* all = std::getenv("PACE");
    std::istringstream numbers(all && pace.empty() ? all : "");
    for (double each = 0; numbers >> each;) pace.push_back(each);
    return pace;
}

GameTest::GameTest(const Options& options) {
    if (options.saves.empty() || options.cloud.empty()) _folder.emplace();
    engine::Game::Options game;
    const char* assets = std::getenv("ASSETS");  // set by hand, to run a test with other assets
    game.assets = assets ? fs::path(assets) : fs::path(SOURCE_DIR) / "assets";
    game.art = fs::path(BINARY_DIR) / "art";
    game.saves = options.saves.empty() ? *_folder / "saves" : options.saves;
    game.cloud = options.cloud.empty() ? *_folder / "cloud" : options.cloud;
    game.seed = options.seed;
    game.sound = options.sound;
    game.screen = options.screen;
    auto device = std::make_shared<engine::SimulatedDevice>();
    const char* culture = std::getenv("CULTURE");
    device->culture = culture ? culture : options.language;
    game.device = std::move(device);
    _game = std::make_unique<engine::Game>(std::move(game));
    _hand = std::make_unique<SimulatedHand>(*_game, [this](double seconds) { Step(seconds); });
    _hand->SetFrameRates(FrameRatesOf(options));
    if (options.window) _window = std::make_unique<Screen>(*_game, false);
    RegisterGame(*_game, options.lessons ? "" : "a test of one thing begins where that is");
}

GameTest::~GameTest() { Close(); }

void GameTest::Start() {
    _game->MakeCurrent();
    const auto ready = std::make_shared<bool>(false);
    Sub(this, MessageId::can_play_game, [ready](const Message&) { *ready = true; });
    BeginGame(*_game);
    ASSERT_TRUE(PlayUntil([ready] { return *ready; }, 60)) << "the game did not become playable";
}

void GameTest::Close() {
    if (std::exchange(_hasGameEnded, true)) return;
    for (const std::string& picture : _game->GetAtlases().MissingSprites()) engine::LogError("assets/art lacks {}", picture);
    _game->RunQuitSteps();
}

void GameTest::Kill() {
    if (std::exchange(_hasGameEnded, true)) return;
    _game->MakeCurrent();
    // The thread that writes saves lives on, unlike in a killed process: it has to finish before the next game uses the folder.
    GetSaveStore().Flush();
}

void GameTest::Step(double seconds) {
    _game->MakeCurrent();
    outside::Outside::Get().http->Update();
    _game->Step(seconds);
    if (_window) {
        _window->Paint();
        // Waits for pictures that are still being read: a real display leaves time for that while it shows a frame.
        while (engine::Pictures::PendingReads() > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (afterStep) afterStep();
}

void GameTest::SavePicture(const fs::path& file) {
    std::unique_ptr<Screen> another;
    if (!_window) another = std::make_unique<Screen>(*_game, true);
    Screen& screen = _window ? *_window : *another;
    screen.Paint();
    std::string error;
    EXPECT_TRUE(screen.canvas->SavePicture(file, &error)) << error;
}
