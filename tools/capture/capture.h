// Captures a clip of a hero, or an effect, as numbered pictures.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/game.h"

struct CaptureRequest {
    std::string name, clip;  // a hero's number and his clip ("101", "attack"), or an effect ("fx_hit")
    std::string out;         // the folder for the pictures; empty: a new one, named after the hero and the clip
    // How many pictures are taken, and how many a second. 0: all of a hero's clip or 100 of an effect, at the usual rate.
    int frames = 0, rate = 0;
};

std::vector<std::string> HeroNames(engine::Game& game);
std::vector<std::string> ClipNames(engine::Game& game, const std::string& hero);  // none for an unknown hero
std::vector<std::string> EffectNames(engine::Game& game);                         // the objects with particle effects, fighters excepted

// CaptureHero and CaptureEffect return the folder with the finished pictures, or throw.
std::filesystem::path CaptureHero(engine::Game& game, const CaptureRequest& request);
std::filesystem::path CaptureEffect(engine::Game& game, const CaptureRequest& request);
