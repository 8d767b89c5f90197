// capture: a hero's clip or an effect of the fight as numbered pictures.
#include <cstdio>
#include <iostream>
#include <stdexcept>

#include "app/command_line.h"
#include "app/register.h"
#include "capture/capture.h"
#include "support/fresh_folder.h"

namespace {

struct UsageError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Throws an error that lists the known names unless `name` is one of them.
void CheckIsKnown(const std::string& name, const std::vector<std::string>& known, const std::string& what) {
    for (const std::string& one : known)
        if (one == name) return;
    std::string text = name.empty() ? what + ":" : "There is no \"" + name + "\". " + what + ":";
    for (const std::string& one : known) text += " " + one;
    throw UsageError(text);
}

int Capture(int count, char** arguments) {
    CaptureRequest request;
    const auto number = [](int& target) {
        return [&target](const std::string& v) { return CommandLine::ReadValue(v, target) && target >= 1 && target <= 100'000; };
    };
    CommandLine line(
        "capture hero 101 attack   a hero's clip, as long as it is, with true transparency\n"
        "capture effect fx_hit     the first 100 moments of an effect\n"
        "capture hero, capture effect, capture hero 101   what there is\n"
        "Draws them as numbered pictures.");
    line.Option("--out", "FOLDER", "where to; else a folder named after what is seen", request.out)
        .Option("--frames", "N", "so many pictures", number(request.frames))
        .Option("--rate", "N", "so many for a second", number(request.rate))
        .SetWordCount(1, 3);
    if (const auto end = line.Read(count, arguments)) return *end;
    std::vector<std::string>& words = line.words;
    const bool isHero = !words.empty() && words[0] == "hero";
    if ((!isHero && words[0] != "effect") || words.size() > (isHero ? 3u : 2u))
        throw UsageError("A hero's clip or an effect? --help says more.");
    words.resize(3);
    request.name = words[1];
    request.clip = words[2];

    const FreshFolder folder;
    engine::Game game({.assets = SOURCE_DIR "/assets", .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "cloud"});
    RegisterGame(game);
    if (isHero) {
        CheckIsKnown(request.name, HeroNames(game), "Heroes and foes");
        CheckIsKnown(request.clip, ClipNames(game, request.name), "Clips of " + request.name);
    } else {
        CheckIsKnown(request.name, EffectNames(game), "Effects");
    }
    std::cout << (isHero ? CaptureHero(game, request) : CaptureEffect(game, request)).string() << '\n';
    return 0;
}

}  // namespace

int main(int count, char** words) try { return Capture(count, words); } catch (const UsageError& error) {
    std::cerr << error.what() << '\n';
    return 2;
} catch (const std::exception& error) {
    std::cerr << "capture: " << error.what() << '\n';
    return 1;
}
