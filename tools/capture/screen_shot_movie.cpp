#include "capture/screen_shot_movie.h"

#include <cmath>
#include <fstream>

#include "capture/scoped_value.h"
#include "engine/log.h"

using namespace engine;
namespace fs = std::filesystem;

void ScreenShotMovie::CaptureEveryThing() {
    StartCapture();
    if (isCaptureAnimation) PlayMainAnimation();
    if (isShowEffectWith) PlayBattleEffect();
}

void ScreenShotMovie::StartCapture() {
    if (isRunning) return;
    CreateFolder();
    Capture().Forget();
}

void ScreenShotMovie::CreateFolder() {
    const fs::path base = GetGame().GetOptions().art.parent_path().parent_path();  // the project's folder
    fs::path free = base / folder;
    for (int n = 1; !fs::create_directories(free); ++n) free = base / fmt::format("{} ({})", folder, n);
    realFolder = free.string();
}

Task<> ScreenShotMovie::Capture() {
    const ScopedValue running(isRunning, true);
    const ScopedValue rate(GetGame().Of<CaptureClock>().frameRate, std::max(1, frameRate));
    frame = lost = 0;
    while (frame < framesToCapture) {
        co_await NextFrame(*this);
        const std::string file = fmt::format("{}/{:04} shot.png", realFolder, GetGame().FrameNumber());
        if (!SafeWriteAllBytes(file, ToTransparent(screen->Read()).ToPng())) ++lost;
        LogInfo("Frame {}", frame);
        ++frame;
    }
}

void ScreenShotMovie::PlayMainAnimation() {
    if (!spine || !spine->IsModelActive()) return;
    CalculateQuantityCapture();
    spine->SetupPose();
    spine->PlayMixAnimation();
}

void ScreenShotMovie::PlayBattleEffect() {
    if (particleSystem) particleSystem->SetActive(true);
}

void ScreenShotMovie::CalculateQuantityCapture() {
    // Subtracts a little before rounding up: 0.6 s at 25 pictures a second are 15 pictures, though the product of the floats is slightly more.
    if (isAutoEstimateFramesCapture && spine)
        framesToCapture = std::max(1, static_cast<int32_t>(std::ceil(static_cast<float>(frameRate) * spine->GetTimeOfAnim() - 0.001f)));
}

bool ScreenShotMovie::SafeWriteAllBytes(const std::string& outFile, std::span<const uint8_t> outBytes) {
    if (outFile.empty()) return false;
    try {
        CheckFileAndCreateDirWhenNeeded(outFile);
        if (fs::exists(outFile)) fs::permissions(outFile, fs::perms::owner_write, fs::perm_options::add);
        std::ofstream file;
        file.exceptions(std::ios::failbit | std::ios::badbit);
        file.open(outFile, std::ios::binary);
        file.write(reinterpret_cast<const char*>(outBytes.data()), static_cast<std::streamsize>(outBytes.size()));
        file.close();
        return true;
    } catch (const std::exception& error) {
        LogError("SafeWriteAllBytes failed! path = {} with err = {}", outFile, error.what());
        return false;
    }
}

void ScreenShotMovie::CheckFileAndCreateDirWhenNeeded(const fs::path& filePath) {
    if (filePath.has_parent_path()) fs::create_directories(filePath.parent_path());
}
