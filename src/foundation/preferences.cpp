#include "foundation/preferences.h"

#include "foundation/singleton.h"

namespace {
struct Files {
    engine::SaveStore store{engine::Game::Current().GetOptions().saves};
    engine::SaveStore device{std::filesystem::path(engine::Game::Current().GetOptions().saves) +=
                             ".preferences"};  // beside the player's folder: it outlives him
    engine::Preferences preferences{device};
};
}  // namespace

engine::SaveStore& SaveFiles() { return Singleton::Of<Files>().store; }
engine::Preferences& DevicePreferences() { return Singleton::Of<Files>().preferences; }
