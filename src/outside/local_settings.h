#pragma once
// How an operator tells the local outside world what to do: text files in its folder, "key = value" a line.
#include <map>
#include <string>
#include <string_view>

namespace outside {

using Settings = std::map<std::string, std::string, std::less<>>;
Settings ReadSettings(std::string_view name);  // empty when there is no such file
bool IsReachable();
std::string Told(std::string_view key);  // a text in the game's language

}  // namespace outside
