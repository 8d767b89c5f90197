// The scenes in which the captures are made.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/game.h"

struct Shooting {
    std::string name, clip;    // "101" "attack", or "fx_hit"
    std::string out;           // the folder; empty: named after what is seen
    int frames = 0, rate = 0;  // 0: as long as the clip, and as many a second as usual
};

std::vector<std::string> HeroNames(engine::Game& game);
std::vector<std::string> ClipNames(engine::Game& game, const std::string& hero);  // none for an unknown hero
std::vector<std::string> EffectNames(engine::Game& game);

// Both return the folder with the finished pictures, or throw.
std::filesystem::path CaptureHero(engine::Game& game, const Shooting& shooting);
std::filesystem::path CaptureEffect(engine::Game& game, const Shooting& shooting);
