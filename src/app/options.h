#pragma once
// The command line of the game.
#include <filesystem>
#include <string>
#include <vector>

struct AppOptions {
    bool offscreen = false;
    bool help = false;
    // Folders. assets: tables, texts, views and the like; art: the built pictures and sounds; saves: the player's files; cloud: the local
    // files that stand in for the servers.
    std::filesystem::path assets, art, saves, cloud;
    std::filesystem::path picture, script;  // picture: the PNG file to which the last frame is written; script: the file of steps to play
    double seconds = 0;
    int width = 0, height = 0;
    uint64_t seed = 0;  // of the random numbers; 0: a window takes a new seed at each start, offscreen play always the same
    bool mute = false;
    std::string withoutLessonsBecause;  // why there are no story and no lessons; empty: there are
    bool watched = true;                // false when there will be neither a window nor a picture
    std::string language;               // such as "de"; empty: the language of the system
    std::string error;                  // what is wrong with the command line, in words for the player
};

AppOptions ReadOptions(const std::vector<std::string>& arguments);
std::string HelpText();
