#include "capture/capture.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <sstream>
#include <stdexcept>

#include "capture/particle_capture.h"
#include "capture/scoped_value.h"
#include "capture/screen_shot_movie.h"
#include "engine/templates.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr std::string_view kPuppetPrefix = "character_spine_";
constexpr int kPictureSize = 1280;    // pixels, the width and height of a hero's pictures
constexpr float kGroundHeight = 300;  // pixels between a picture's lower edge and the hero's feet

std::vector<std::string> FilesIn(const fs::path& folder, const std::function<bool(const fs::path&)>& wanted) {
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder))
        if (wanted(entry.path())) names.push_back(entry.path().stem().string());
    std::ranges::sort(names);
    return names;
}

// An object in the game's world with a camera below it, for what is captured. Destroys both at the end of its scope.
struct Scene {
    explicit Scene(Game& game) : object(Object::Make("scene", &game.World())), camera(Object::Make("camera", object)->Add<Camera>()) {}
    Scene(const Scene&) = delete;
    ~Scene() { object->Destroy(); }
    Object* const object;
    Camera* const camera;
};

void Play(Game& game, const std::function<bool()>& isOver) {
    while (!isOver()) game.Step(1.0 / game.Of<CaptureClock>().frameRate);
}

}  // namespace

std::vector<std::string> HeroNames(Game& game) {
    std::vector<std::string> names = FilesIn(game.GetOptions().assets / "puppets",
        [](const fs::path& file) { return file.extension() == ".puppet" && file.stem().string().starts_with(kPuppetPrefix); });
    for (std::string& name : names) name.erase(0, kPuppetPrefix.size());
    return names;
}

std::vector<std::string> ClipNames(Game& game, const std::string& hero) {
    std::vector<std::string> names;
    if (!fs::exists(game.GetOptions().assets / "puppets" / (std::string(kPuppetPrefix) + hero + ".puppet"))) return names;
    for (const PuppetClip& clip : game.Of<LoadedPuppets>().Find(std::string(kPuppetPrefix) + hero)->data->Clips())
        names.push_back(clip.name);
    return names;
}

std::vector<std::string> EffectNames(Game& game) {
    return FilesIn(game.GetOptions().assets / "objects", [](const fs::path& file) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        return text.str().find("<Particles") != std::string::npos &&
               text.str().find("CharacterBridge") == std::string::npos;  // leaves out fighters, which have particles, too
    });
}

fs::path CaptureHero(Game& game, const CaptureRequest& request) {
    DoublePainter screen(game, kPictureSize * 2, kPictureSize);
    const Scene scene(game);
    const Aim aim(*scene.camera, {}, {kPictureSize / 2, kGroundHeight});
    Object* const hero = Object::Make(std::string(kPuppetPrefix) + request.name, scene.object);
    hero->Add<PuppetView>()->SetPuppet(hero->Name());

    Object* const place = Object::Make("movie", scene.object);
    place->SetActive(false);
    auto* const spine = place->Add<SpineController>();
    spine->hero = hero;
    const PuppetClip* const clip = hero->Get<PuppetView>()->Player().Data()->FindClip(request.clip);
    spine->mainAnimation = {request.clip, clip && clip->loops, 0};
    spine->mixAnim = {spine->mainAnimation};
    auto* const movie = place->Add<ScreenShotMovie>();
    movie->spine = spine;
    movie->screen = &screen;
    movie->folder = fs::absolute(request.out.empty() ? spine->GetNameFolder() : request.out).string();
    movie->isCaptureAnimation = true;
    movie->isAutoEstimateFramesCapture = request.frames == 0;
    if (request.frames > 0) movie->framesToCapture = request.frames;
    if (request.rate > 0) movie->frameRate = request.rate;
    place->SetActive(true);
    movie->CaptureEveryThing();
    Play(game, [&] { return !movie->isRunning; });
    if (movie->lost > 0 || movie->frame < movie->framesToCapture) throw std::runtime_error("not all pictures could be written");
    return movie->realFolder;
}

fs::path CaptureEffect(Game& game, const CaptureRequest& request) {
    const Scene scene(game);
    const ScopedValue rate(game.Of<CaptureClock>().frameRate, request.rate > 0 ? request.rate : CaptureClock::kDefaultRate);
    auto* const capture = Object::Make("capture", scene.object)->Add<ParticleCapture>();
    capture->mainCamera = scene.camera;
    capture->particleSystemComponent = game.GetTemplates().Make(request.name, &capture->Owner(), false);
    if (!capture->particleSystemComponent) throw std::runtime_error("there is no effect " + request.name);
    if (!request.out.empty()) capture->savePath = request.out + "/";
    if (request.frames > 0) capture->framesToCapture = request.frames;
    Play(game, [&] { return capture->isFinished; });
    if (capture->frame < capture->framesToCapture) throw std::runtime_error("not all pictures could be written");
    return fs::absolute(capture->savePath);
}
