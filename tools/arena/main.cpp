// arena: lets a hero meet foes and draws what happens, without a window. --help says how.
#include <png.h>

#include <cstdio>
#include <cstdlib>

#include "app/command_line.h"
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

struct Arguments {
    Arena::Options arena;
    float from = 1.5f, every = 0.1f;                                   // seconds until the first picture, and from one picture to the next
    int pictures = 8, width = 1080, height = 1440, bulletsAtOnce = 1;  // pictures: how many are taken
    bool isBoss = false, firstPictureShowsHeroBeingHit = false, firstPictureShowsHeroStriking = false;
    std::string out, stage;
    std::vector<EnemyType> foes;
    std::vector<std::string> skills;
    std::vector<int> pets, relics;
};

std::optional<int> Read(int count, char** arguments, Arguments& w) {
    CommandLine line(
        "arena [options] out e1 e3 e5 …\n"
        "Lets a hero meet foes, who come one after the other, and draws what happens: out_0.png, out_1.png …\n"
        "With --skill it writes out.png, a strip of pictures, the first at the moment of the cast.");
    line.Option("--hero", "101", "who fights", w.arena.hero)
        .Option("--pets", "1,2,3", "who flies beside him", w.pets)
        .Option("--relics", "103,118", "what he wears", w.relics)
        .Option("--stage", "bg1", "where they meet", w.stage)
        .Option("--shots", "3", "so many bullets at once", w.bulletsAtOnce)
        .Option("--skill", "106", "he casts it once he has met the foes; \"own\" is the hero's own. May be given again",
            [&w](const std::string& v) {
                w.skills.push_back(v);
                return !v.empty();
            })
        .Switch("--boss", "the foes are bosses", w.isBoss)
        .Switch("--hit", "the first picture shows the moment in which the hero is hit", w.firstPictureShowsHeroBeingHit)
        .Switch("--strike", "… or that in which he strikes: does the weapon touch?", w.firstPictureShowsHeroStriking)
        .Option("--size", "1080x1440", "of a picture", [&w](const std::string& v) { return CommandLine::ReadSize(v, w.width, w.height); })
        .Option("--from", "1.5", "seconds until the first", w.from)
        .Option("--every", "0.1", "seconds between two", w.every)
        .Option("--count", "8", "how many", w.pictures)
        .SetWordCount(1);
    if (const auto end = line.Read(count, arguments)) return end;
    w.out = line.words.front();
    if (!w.stage.empty()) w.arena.background = w.stage.c_str();
    for (size_t i = 1; i < line.words.size(); ++i) {
        const auto kind = engine::EnumValue<EnemyType>(line.words[i]);
        if (!kind) return std::fprintf(stderr, "arena: there is no foe \"%s\"\n", line.words[i].c_str()), 2;
        w.foes.push_back(*kind);
    }
    return std::nullopt;
}

void Play(engine::Game& game, float seconds) {
    for (float t = 0; t < seconds - 1e-4f; t += 1 / 60.0f) game.Step(1 / 60.0);
}

// Casts a skill: "own" for the hero's own one, otherwise the skill with this id. False: it cannot be cast at this moment.
bool Cast(Arena& arena, const std::string& skill) {
    if (skill == "own") return arena.Hero().Owner().Get<HeroSkillController>()->ActiveSkill();
    return SkillManager::Of().CastForFree(std::atoi(skill.c_str()));
}

bool Draw(engine::Game& game, const Arguments& w) {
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

// Joins the pictures side by side into one file.
bool JoinPictures(const std::vector<std::string>& files, const std::string& out) {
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
    Arguments wanted;
    if (const auto end = Read(count, words, wanted)) return *end;
    const FreshFolder folder;
    engine::Game game({.assets = SOURCE_DIR "/assets",
        .art = BINARY_DIR "/art",
        .saves = folder / "saves",
        .cloud = folder / "cloud",
        .screen = {engine::DesignWidth, engine::Fit::For(wanted.width, wanted.height).designHeight}});
    RegisterGame(game);
    auto& stats = PlayerService::Of<PlayerStatsService>();
    if (wanted.bulletsAtOnce > 1)
        stats.CheatStatLevel(wanted.bulletsAtOnce == 3 ? EnhanceStatType::TRIPLE_SHOT : EnhanceStatType::DOUBLE_SHOT, 500);
    stats.CheatStatLevel(EnhanceStatType::CRITICAL_CHANCE, 100);
    if (!wanted.pets.empty()) Arena::BringPets(wanted.pets);
    for (const int relic : wanted.relics) PlayerService::Of<RelicService>().CheatLevel(relic, 1);
    Arena arena(game, wanted.arena);
    arena.Camera().anchor.y = 0.18f;  // lower than in the game, where the menu covers the lower part of the screen
    float distance = 5;
    for (const EnemyType kind : wanted.foes) {
        arena.AddFoe(kind, {.distance = distance,
                               .health = !wanted.skills.empty() || !wanted.relics.empty() ? 5000.0
                                         : wanted.isBoss                                  ? 200.0
                                                                                          : 30.0,
                               .attack = 4,
                               .isBoss = wanted.isBoss});
        distance += 1.3f;
    }
    Play(game, wanted.from);
    if (wanted.firstPictureShowsHeroBeingHit || wanted.firstPictureShowsHeroStriking) {
        bool isNow = false;
        auto& taken = arena.Hero().CharacterDamageBridge->OnTakenDamageAction;
        auto& events = arena.Hero().CharacterSpineBridge->AnimationEvent;
        if (wanted.firstPictureShowsHeroBeingHit) taken.Add(&arena, [&](const DamageTransfer&) { isNow = true; });
        else events.Add(&arena, [&](const engine::PuppetHappening&) { isNow = true; });
        for (int i = 0; i < 600 && !isNow; ++i) game.Step(1 / 60.0);
        taken.Remove(&arena);
        events.Remove(&arena);
    }
    for (const std::string& skill : wanted.skills) {
        for (int i = 0; i < 600 && !Cast(arena, skill); ++i) game.Step(1 / 60.0);
    }
    if (wanted.skills.empty()) return Draw(game, wanted) ? 0 : 1;
    const std::string out = std::exchange(wanted.out, (folder / "strip").string()) + ".png";
    std::vector<std::string> pictures;
    for (int i = 0; i < wanted.pictures; ++i) pictures.push_back(wanted.out + "_" + std::to_string(i) + ".png");
    return Draw(game, wanted) && JoinPictures(pictures, out) ? 0 : 1;
}
