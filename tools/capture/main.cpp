// capture: a hero's clip or an effect of the fight as numbered pictures.
#include <charconv>
#include <cstdio>
#include <iostream>
#include <stdexcept>

#include "app/register.h"
#include "capture/capture.h"
#include "support/fresh_folder.h"

namespace {

constexpr const char* kUsage =
    "capture hero 101 attack [--out FOLDER]   a hero's clip, as long as it is, with true transparency\n"
    "capture effect fx_hit [--out FOLDER]     the first 100 moments of an effect\n"
    "capture hero, capture effect             what there is\n"
    "  --frames N   so many pictures          --rate N   so many for a second\n";

struct Misunderstood : std::runtime_error {
    using runtime_error::runtime_error;
};

int Number(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 1 || number > 100'000)
        throw Misunderstood("\"" + text + "\" is no number of pictures.");
    return number;
}

// One of them, or an error that says which there are.
void Check(const std::string& name, const std::vector<std::string>& known, const std::string& what) {
    for (const std::string& one : known)
        if (one == name) return;
    std::string text = name.empty() ? what + ":" : "There is no \"" + name + "\". " + what + ":";
    for (const std::string& one : known) text += " " + one;
    throw Misunderstood(text);
}

void Capture(const std::vector<std::string>& arguments) {
    Shooting shooting;
    std::vector<std::string> words;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        if (!word.starts_with("-")) {
            words.push_back(word);
            continue;
        }
        if (word != "--out" && word != "--frames" && word != "--rate") throw Misunderstood(kUsage);
        if (++i == arguments.size()) throw Misunderstood(word + " wants something behind it.");
        if (word == "--out") shooting.out = arguments[i];
        else (word == "--frames" ? shooting.frames : shooting.rate) = Number(arguments[i]);
    }
    const bool isHero = !words.empty() && words[0] == "hero";
    if (words.empty() || (!isHero && words[0] != "effect") || words.size() > (isHero ? 3u : 2u)) throw Misunderstood(kUsage);
    words.resize(3);
    shooting.name = words[1];
    shooting.clip = words[2];

    const FreshFolder folder;
    engine::Game game({.assets = ASSETS, .art = ART, .saves = folder / "saves", .cloud = folder / "cloud"});
    RegisterGame(game);
    if (isHero) {
        Check(shooting.name, HeroNames(game), "Heroes and foes");
        Check(shooting.clip, ClipNames(game, shooting.name), "Clips of " + shooting.name);
    } else {
        Check(shooting.name, EffectNames(game), "Effects");
    }
    std::cout << (isHero ? CaptureHero(game, shooting) : CaptureEffect(game, shooting)).string() << '\n';
}

}  // namespace

int main(int count, char** words) try {
    Capture({words + 1, words + count});
    return 0;
} catch (const Misunderstood& error) {
    std::cerr << error.what() << '\n';
    return 2;
} catch (const std::exception& error) {
    std::cerr << "capture: " << error.what() << '\n';
    return 1;
}
