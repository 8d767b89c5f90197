#pragma once
// What the command line asks of those benchmarks that play a whole game.
#include <filesystem>
#include <string>
#include <vector>

struct Measured {
    std::filesystem::path player;  // a folder with his `saves` and `cloud`; without it somebody who has played for some months
    int width = 1080, height = 1920;
    std::vector<std::string> pages;  // all when empty
    bool isTouched = false;          // a finger moves over the page meanwhile
    bool isCounted = false;          // nothing is painted: only batches and screens are counted, which takes a minute
    std::filesystem::path pictures;  // a folder for a picture of each page

    static Measured& Get() {
        static Measured measured;
        return measured;
    }
};
