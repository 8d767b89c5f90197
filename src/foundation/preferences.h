#pragma once
// The game's one set of save files, and the small settings of this device.
#include "engine/files.h"

engine::SaveStore& GetSaveStore();
engine::Preferences& DevicePreferences();
