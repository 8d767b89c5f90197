// arena: lets a hero meet foes and draws what happens, without a window.
//
//   arena [--hero 101] [--pets 1,2,3] [--relics 103,118] [--stage bg1] [--boss] [--size 1080x1440] [--from 1.5] [--every 0.1] [--count 8] [--shots 3] out e1 e3 e5 …
//
// writes out_0.png, out_1.png … The foes come one after the other; `--shots` is how many bullets the hero fires at once. With
// `--hit` the first picture shows the moment in which the hero is hit, with `--strike` that in which he strikes: does the weapon touch?
//
//   arena --skill 106 [--skill 110 …] [--skill own] out e1 e3
//
// casts skills, or the hero's own, once he has met the foes, and writes out.png: a strip of pictures, the first at the moment of the cast.
#include <png.h>

#include <cstdio>
#include <cstdlib>

#include "app/register.h"
#include "battle/skills/hero_skill.h"
#include "battle/skills/skill_manager.h"
#include "economy/player_stats_service.h"
#include "engine/draw/canvas.h"
#include "engine/draw/window.h"
#include "engine/painter.h"
#include "growth/relics/relic_service.h"
#include "support/arena.h"
#include "support/fresh_folder.h"

namespace {

struct Wishes {
    Arena::Options arena;
    float from = 1.5f, every = 0.1f;
    int pictures = 8, width = 1080, height = 1440, shots = 1;
    bool isBoss = false, fromHit = false, fromStrike = false;
    std::string out;
    std::vector<EnemyType> foes;
    std::vector<std::string> skills;
    std::vector<int> pets, relics;
};

std::vector<int> Numbers(const char* text) {
    std::vector<int> numbers;
    for (char* at = const_cast<char*>(text); *at; at += *at == ',') numbers.push_back(static_cast<int>(std::strtol(at, &at, 10)));
    return numbers;
}

bool Read(int count, char** words, Wishes& w) {
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const auto value = [&] { return i + 1 < count ? words[++i] : words[i]; };
        if (word == "--hero") w.arena.hero = std::atoi(value());
        else if (word == "--pets") w.pets = Numbers(value());
        else if (word == "--relics") w.relics = Numbers(value());
        else if (word == "--stage") w.arena.background = value();
        else if (word == "--boss") w.isBoss = true;
        else if (word == "--hit") w.fromHit = true;
        else if (word == "--strike") w.fromStrike = true;
        else if (word == "--size") std::sscanf(value(), "%dx%d", &w.width, &w.height);
        else if (word == "--from") w.from = std::strtof(value(), nullptr);
        else if (word == "--every") w.every = std::strtof(value(), nullptr);
        else if (word == "--count") w.pictures = std::atoi(value());
        else if (word == "--shots") w.shots = std::atoi(value());
        else if (word == "--skill") w.skills.emplace_back(value());
        else if (w.out.empty()) w.out = word;
        else if (const auto kind = engine::EnumValue<EnemyType>(word)) w.foes.push_back(*kind);
        else return std::fprintf(stderr, "arena: there is no foe \"%s\"\n", word.c_str()), false;
    }
    return !w.out.empty();
}

void Play(engine::Game& game, float seconds) {
    for (float t = 0; t < seconds - 1e-4f; t += 1 / 60.0f) game.Step(1 / 60.0);
}

bool Cast(Arena& arena, const std::string& skill) {
    if (skill == "own") return arena.Hero().Owner().Get<HeroSkillController>()->ActiveSkill();
    return SkillManager::Of().CastForFree(std::atoi(skill.c_str()));
}

bool Draw(engine::Game& game, const Wishes& w) {
    engine::Window::Options hidden;
    hidden.offscreen = true;
    hidden.width = w.width;
    hidden.height = w.height;
    engine::Window window(hidden);
    engine::Canvas canvas(window, game.GetFonts());
    for (int i = 0; i < w.pictures; ++i) {
        canvas.Begin();
        engine::Painter(canvas).Paint(game);
        canvas.End();
        std::string error;
        if (!canvas.SavePicture(w.out + "_" + std::to_string(i) + ".png", &error))
            return std::fprintf(stderr, "%s\n", error.c_str()), false;
        Play(game, w.every);
    }
    return true;
}

// The pictures side by side in one.
bool Join(const std::vector<std::string>& files, const std::string& out) {
    std::vector<std::vector<uint8_t>> pictures;
    png_image image{};
    for (const std::string& file : files) {
        image = {};
        image.version = PNG_IMAGE_VERSION;
        if (!png_image_begin_read_from_file(&image, file.c_str())) return false;
        image.format = PNG_FORMAT_RGB;
        if (!png_image_finish_read(&image, nullptr, pictures.emplace_back(PNG_IMAGE_SIZE(image)).data(), 0, nullptr)) return false;
    }
    const size_t row = PNG_IMAGE_ROW_STRIDE(image);
    std::vector<uint8_t> strip;
    for (size_t y = 0; y < image.height; ++y)
        for (const auto& picture : pictures)
            strip.insert(
                strip.end(), picture.begin() + static_cast<ptrdiff_t>(y * row), picture.begin() + static_cast<ptrdiff_t>((y + 1) * row));
    image.width *= static_cast<png_uint_32>(pictures.size());
    return png_image_write_to_file(&image, out.c_str(), 0, strip.data(), 0, nullptr);
}

}  // namespace

int main(int count, char** words) {
    Wishes wishes;
    if (!Read(count, words, wishes)) return std::fprintf(stderr, "usage: arena [options] out foe...\n"), 2;
    const FreshFolder folder;
    engine::Game game({.assets = ASSETS,
        .art = ART,
        .saves = folder / "saves",
        .cloud = folder / "cloud",
        .screen = {engine::DesignWidth, engine::Fit::For(wishes.width, wishes.height).designHeight}});
    RegisterGame(game);
    auto& stats = PlayerService::Of<PlayerStatsService>();
    if (wishes.shots > 1) stats.CheatStatLevel(wishes.shots == 3 ? EnhanceStatType::TRIPLE_SHOT : EnhanceStatType::DOUBLE_SHOT, 500);
    stats.CheatStatLevel(EnhanceStatType::CRITICAL_CHANCE, 100);
    if (!wishes.pets.empty()) Arena::BringPets(wishes.pets);
    for (const int relic : wishes.relics) PlayerService::Of<RelicService>().CheatLevel(relic, 1);
    Arena arena(game, wishes.arena);
    arena.Camera().anchor.y = 0.18f;  // no page lies below this stage
    float distance = 5;
    for (const EnemyType kind : wishes.foes) {
        arena.AddFoe(kind, {.distance = distance,
                               .health = !wishes.skills.empty() || !wishes.relics.empty() ? 5000.0
                                         : wishes.isBoss                                  ? 200.0
                                                                                          : 30.0,
                               .attack = 4,
                               .isBoss = wishes.isBoss});
        distance += 1.3f;
    }
    Play(game, wishes.from);
    if (wishes.fromHit || wishes.fromStrike) {
        bool isNow = false;
        auto& taken = arena.Hero().CharacterDamageBridge->OnTakenDamageAction;
        auto& events = arena.Hero().CharacterSpineBridge->AnimationEvent;
        if (wishes.fromHit) taken.Add(&arena, [&](const DamageTransfer&) { isNow = true; });
        else events.Add(&arena, [&](const engine::PuppetHappening&) { isNow = true; });
        for (int i = 0; i < 600 && !isNow; ++i) game.Step(1 / 60.0);
        taken.Remove(&arena);
        events.Remove(&arena);
    }
    for (const std::string& skill : wishes.skills) {
        for (int i = 0; i < 600 && !Cast(arena, skill); ++i) game.Step(1 / 60.0);
    }
    if (wishes.skills.empty()) return Draw(game, wishes) ? 0 : 1;
    const std::string out = std::exchange(wishes.out, (folder / "strip").string()) + ".png";
    std::vector<std::string> pictures;
    for (int i = 0; i < wishes.pictures; ++i) pictures.push_back(wishes.out + "_" + std::to_string(i) + ".png");
    return Draw(game, wishes) && Join(pictures, out) ? 0 : 1;
}
