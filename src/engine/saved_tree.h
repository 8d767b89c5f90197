#pragma once
// What can be told from a saved record without knowing its type.
#include <string_view>

#include "engine/value.h"

namespace engine {

// Begins the keys of fields that are marked DeviceOnly.
inline constexpr std::string_view kDeviceOnlyKey = "device:";
// The record as the cloud may have it.
Value WithoutDeviceOnly(const Value& tree);

}  // namespace engine
