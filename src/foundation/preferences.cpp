#include "foundation/preferences.h"

#include "foundation/singleton.h"

namespace {
struct Files {
    engine::SaveStore store{engine::Game::Current().GetOptions().saves};
    // Beside the folder of the saves, so that the settings stay when that is deleted.
    engine::SaveStore device{std::filesystem::path(engine::Game::Current().GetOptions().saves) += ".preferences"};
    engine::Preferences preferences{device};
};
}  // namespace

engine::SaveStore& GetSaveStore() { return Singleton::Of<Files>().store; }
engine::Preferences& DevicePreferences() { return Singleton::Of<Files>().preferences; }
