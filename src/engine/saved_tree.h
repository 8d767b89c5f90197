#pragma once
// Works on saved records as trees of values: leaves out what belongs to one device, and keeps what this version of the game does not know.
#include <string>
#include <string_view>
#include <vector>

#include "engine/describe.h"

namespace engine {

// Stands before the keys of fields that are marked DeviceOnly.
inline constexpr std::string_view kDeviceOnlyPrefix = "device:";
// A copy of the record for the cloud: without the fields that are marked DeviceOnly.
Value WithoutDeviceOnlyFields(const Value& tree);

// A value in a saved record for which its type has no field: a newer version of the game has written it, on another device of the player.
// TakeUnknownFields() removes such values from the tree; PutBack() adds them again before it is saved.
struct Unknown {
    std::vector<std::string> path;
    Value value;
};
std::vector<Unknown> TakeUnknownFields(const Type& type, Value& tree);
// Lists the names in a document, written by a person, that the type does not have, such as "events[0].frist_season".
std::vector<std::string> UnknownNames(const Type& type, const Value& tree, const std::string& path = {});
void PutBack(Value& tree, const std::vector<Unknown>& unknown);  // adds each value at its old place, unless the place is gone

}  // namespace engine
