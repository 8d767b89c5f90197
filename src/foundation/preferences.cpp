#include "foundation/preferences.h"

#include "foundation/singleton.h"

namespace {
struct Files {
    engine::SaveStore store{engine::Game::Current().GetOptions().saves};
    engine::Preferences preferences{store};
};
}  // namespace

engine::SaveStore& SaveFiles() { return Singleton::Of<Files>().store; }
engine::Preferences& DevicePreferences() { return Singleton::Of<Files>().preferences; }
