#include "foundation/preferences.h"

#include "foundation/singleton.h"

namespace {
// The device's settings lie beside the player's folder: they outlive the player.
std::filesystem::path Beside(std::filesystem::path saves) {
    if (!saves.has_filename()) saves = saves.parent_path();
    return saves += ".preferences";
}

struct Files {
    engine::SaveStore store{engine::Game::Current().GetOptions().saves};
    engine::SaveStore device{Beside(engine::Game::Current().GetOptions().saves)};
    engine::Preferences preferences{device};
};
}  // namespace

engine::SaveStore& SaveFiles() { return Singleton::Of<Files>().store; }
engine::Preferences& DevicePreferences() { return Singleton::Of<Files>().preferences; }
