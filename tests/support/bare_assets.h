#pragma once
#include <filesystem>

// Makes a folder for the assets that a test writes itself: nothing in it but the fonts, without which no game begins.
std::filesystem::path MakeBareAssets(const std::filesystem::path& folder);
