#pragma once
// Values that the operators change without a new version of the game, fetched once at every start. A version that is older than they allow
// is blocked by a card that asks for an update.
#include <string>
#include <string_view>

#include "engine/task.h"

struct ForceUpdateData {
    std::string oldVersion, newVersion;  // the version that runs, and the one to which the player has to update
};

class FirebaseRemoteConfig {
public:
    bool FetchCompleted = false;
    engine::Task<> Initialize();
    // If the remote configuration names a newer version, opens a page that makes the player update the game.
    void CheckForceUpdate();

    // The fetched value, until then the game's own default; empty for a key that neither has.
    static std::string GetStringValue(std::string_view parameter);
    static bool GetBoolValue(std::string_view parameter);
    static int64_t GetLongValue(std::string_view parameter);

    // Compares part by part: 1.9.9 is older than 1.10.0. False for texts that are no versions.
    static bool IsOlder(std::string_view version, std::string_view than);
};
