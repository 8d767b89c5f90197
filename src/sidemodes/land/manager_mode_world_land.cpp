#include "sidemodes/land/manager_mode_world_land.h"

#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"
#include "sidemodes/land/screen_world_land.h"

using engine::Unscaled;

ManagerModeWorldLand* ManagerModeWorldLand::GetRunning() { return dynamic_cast<ManagerModeWorldLand*>(ManagerModeBase::instance.Get()); }

// ---------------------------------------------------------------- opening and closing

// Opens the curtain that hides the stage while the game changes to or from the map of the lands.
static engine::Task<> OpenCurtain() {
    StageCurtain* curtain = StageCurtain::Find();
    return curtain ? curtain->Open(engine::Game::Current().Forever()) : engine::Task<>();
}

void ManagerModeWorldLand::Created() {
    ManagerModeBase::Created();
    SetViewWidth(normalCameraSize);
    const int newest = PlayerService::Of<WorldLandService>().GetNewestLand();
    const Object* land = newest > WorldLandConstant::LAND_ID_UNLOCK_DEFAULT ? FindLand(newest) : nullptr;
    camera->JumpTo(KeepInsideMap((land ? *land : camera->Owner()).WorldPosition(), normalCameraSize));
}

void ManagerModeWorldLand::OnOpenMode() {
    ManagerModeBase::OnOpenMode();
    UIService::ActiveActivityHubMainMenu(false);
    SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(
        AudioUtility::GetAudioClip(AudioClipName::bgm_normal_stage));  // a boss's music may still be playing
    OpenScreen(ScreenType::screen_world_land).Forget();
    OpenCurtain().Forget();
}

void ManagerModeWorldLand::OnCloseMode() {
    ManagerModeBase::OnCloseMode();
    UIService::ActiveActivityHubMainMenu(true);
    OpenCurtain().Forget();
}

Object* ManagerModeWorldLand::FindLand(int landId) const {
    return landId > 0 && landId <= static_cast<int>(lands.size()) ? lands[static_cast<size_t>(landId) - 1].Get() : nullptr;
}

// ---------------------------------------------------------------- the camera

float ManagerModeWorldLand::ViewHeightForWidth(float size) const {
    const Vec2 screen = GetGame().GetOptions().screen;
    return size * screen.y / screen.x;
}

void ManagerModeWorldLand::SetViewWidth(float size) {
    _size = size;
    camera->zoom = GetGame().GetOptions().screen.x / (size * Object::kUnit);
}

// The nearest place for the camera from which it sees nothing past the map's edges.
Vec2 ManagerModeWorldLand::KeepInsideMap(Vec2 at, float size) const {
    const Vec2 half = Vec2{size, ViewHeightForWidth(size)} / 2, low = edgeLow + half, high = edgeHigh - half;
    const auto within = [](float at, float low, float high) { return low < high ? std::clamp(at, low, high) : (low + high) / 2; };
    return {within(at.x, low.x, high.x), within(at.y, low.y, high.y)};
}

void ManagerModeWorldLand::MoveCameraBy(Vec2 way) {
    if (_zooming.IsRunning() || _size < normalCameraSize) return;  // a land's page is open: a gliding map would move the land away
    _moving.Stop();
    camera->JumpTo(KeepInsideMap(camera->Owner().WorldPosition() - way / (camera->zoom * Object::kUnit), _size));
}

void ManagerModeWorldLand::MoveCameraToPosition(Vec2 target) {
    constexpr double kSeconds = 0.25;
    const Vec2 from = camera->Owner().WorldPosition();
    _moving.Stop();
    _moving = engine::Animate(Owner(), 0, 1, Unscaled{kSeconds},
        [this, from, target](float done) { camera->JumpTo(engine::Lerp(from, target, done)); }, {.ease = engine::EaseType::Linear});
}

void ManagerModeWorldLand::AnimateViewWidth(float size) {
    constexpr double kSeconds = 0.5;
    _zooming.Stop();
    _zooming = engine::Animate(
        Owner(), _size, size, Unscaled{kSeconds}, [this](float now) { SetViewWidth(now); }, {.ease = engine::EaseType::SineEaseInOut});
}

void ManagerModeWorldLand::ZoomIn(int landId) {
    AnimateViewWidth(zoomInCameraSize);
    if (const Object* land = FindLand(landId))
        MoveCameraToPosition(land->WorldPosition() - Vec2{0, heightFocus * zoomInCameraSize / GetGame().GetOptions().screen.x});
}

// The camera stays where it is, unless it would then see past the map's edge.
void ManagerModeWorldLand::ZoomOut() {
    AnimateViewWidth(normalCameraSize);
    MoveCameraToPosition(KeepInsideMap(camera->Owner().WorldPosition(), normalCameraSize));
}

// ---------------------------------------------------------------- for the tutorial

static ScreenWorldLand* Screen() { return engine::Game::Current().Interface().GetBelow<ScreenWorldLand>(); }

void ManagerModeWorldLand::ShowTutorialHand() {
    if (ScreenWorldLand* screen = Screen()) screen->ShowTutorialFirstLand();
}

void ManagerModeWorldLand::HideTutorial() {
    if (ScreenWorldLand* screen = Screen()) screen->HideTutorial();
}
