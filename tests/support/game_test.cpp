#include "support/game_test.h"

#include "app/register.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/http.h"
#include "engine/painter.h"
#include "engine/templates.h"
#include "foundation/preferences.h"
#include "outside/outside.h"
#include "support/bare_assets.h"

namespace fs = std::filesystem;

fs::path BareAssets(const fs::path& folder) {
    fs::create_directories(folder);
    fs::copy_file(SOURCE_DIR "/assets/fonts.txt", folder / "fonts.txt", fs::copy_options::overwrite_existing);
    fs::copy(SOURCE_DIR "/assets/fonts", folder / "fonts", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    return folder;
}

GameTest::GameTest(const Options& options) {
    if (options.saves.empty() || options.cloud.empty()) _folder.emplace();
    engine::Game::Options game;
    const char* assets = std::getenv("ASSETS");  // by hand: the same evening with other tables
    game.assets = assets ? fs::path(assets) : fs::path(SOURCE_DIR) / "assets";
    game.art = fs::path(BINARY_DIR) / "art";
    game.saves = options.saves.empty() ? *_folder / "saves" : options.saves;
    game.cloud = options.cloud.empty() ? *_folder / "cloud" : options.cloud;
    game.seed = options.seed;
    game.sound = options.sound;
    game.screen = options.screen;
    auto device = std::make_shared<engine::PaperDevice>();
    const char* culture = std::getenv("CULTURE");
    device->culture = culture ? culture : options.language;
    game.device = std::move(device);
    _game = std::make_unique<engine::Game>(std::move(game));
    _hand = std::make_unique<Hand>(*_game, [this](double seconds) { Step(seconds); });
    RegisterGame(*_game, options.lessons ? "" : "a test of one thing begins where that is");
}

GameTest::~GameTest() { Close(); }

void GameTest::Start() {
    _game->Use();
    bool ready = false;
    Sub(this, MessageId::can_play_game, [&ready](const Message&) { ready = true; });
    BeginGame(*_game);
    ASSERT_TRUE(PlayUntil([&ready] { return ready; }, 60)) << "the game did not become playable";
}

void GameTest::Close() {
    if (std::exchange(_killed, true)) return;
    _game->RunQuitSteps();
}

void GameTest::Kill() {
    if (std::exchange(_killed, true)) return;
    _game->Use();
    SaveFiles().Flush();  // its writing thread lives on, unlike a dead process's: it must not meet the next game's in one folder
}

void GameTest::Step(double seconds) {
    _game->Use();
    outside::Outside::Get().http->Update();
    _game->Step(seconds);
    if (afterStep) afterStep();
}

void GameTest::Picture(const fs::path& file) {
    engine::Window::Options options;
    options.offscreen = true;
    options.width = 1080;
    options.height = static_cast<int>(_game->GetOptions().screen.y);
    engine::Window window(options);
    engine::Canvas canvas(window, _game->GetFonts());
    _game->Use();
    canvas.Begin();
    engine::Painter(canvas).Paint(*_game);
    canvas.End();
    std::string error;
    EXPECT_TRUE(canvas.SavePicture(file, &error)) << error;
}
