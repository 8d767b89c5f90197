#pragma once
// What the operators change without a new version: fetched once at every start, and a build that is too old is told to renew itself.
#include <string>
#include <string_view>

#include "engine/task.h"

struct ForceUpdateData {
    std::string oldVersion, newVersion;
};

class FirebaseRemoteConfig {
public:
    bool FetchCompleted = false;
    engine::Task<> Initialize();
    void CheckForceUpdate();

    // The fetched value, until then the game's own default; empty for a key that neither has.
    static std::string GetStringValue(std::string_view parameter);
    static bool GetBoolValue(std::string_view parameter);
    static int64_t GetLongValue(std::string_view parameter);

    // Compares part by part: 1.9.9 is older than 1.10.0. False for texts that are no versions.
    static bool IsOlder(std::string_view version, std::string_view than);
};
