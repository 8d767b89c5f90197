#pragma once
// What the command line asks of those benchmarks that play a whole game.
#include <filesystem>
#include <string>
#include <vector>

struct BenchmarkOptions {
    std::filesystem::path player;  // a player's folder with `saves` and `cloud`; empty: a player of some months is made up
    int width = 1080, height = 1920;
    std::vector<std::string> pages;  // the pages to measure; empty: all
    bool isTouched = false;          // a finger moves over the page meanwhile
    bool onlyCounts = false;         // nothing is painted or timed: only the batches and the repainted area of each page are counted
    std::filesystem::path pictures;  // a folder for a picture of each page

    static BenchmarkOptions& Get() {
        static BenchmarkOptions measured;
        return measured;
    }
};
