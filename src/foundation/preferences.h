#pragma once
// The game's one set of save files, and the small settings of this device.
#include "engine/files.h"

engine::SaveStore& GetSaveStore();  // the files with the player's records
engine::Preferences& DevicePreferences();
