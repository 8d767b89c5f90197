// Records a hero's clip, or whatever stands on the stage, as numbered pictures with true transparency.
#pragma once
#include <filesystem>
#include <span>

#include "capture/screen.h"
#include "capture/spine_controller.h"

// Records an animation as a series of PNG files, one for each frame.
class ScreenShotMovie : public engine::Component {
public:
    engine::Ref<SpineController> spine;
    DoublePainter* screen = nullptr;          // the screen from which the pictures are taken
    std::string folder = "ScreenshotFolder";  // if it exists, "ScreenshotFolder (1)" is made instead
    int32_t frameRate = 25;
    int32_t framesToCapture = 50;
    bool isAutoEstimateFramesCapture = true;     // records exactly the length of the main clip
    bool isCaptureAnimation = false;             // plays the hero's clips from their start
    bool isShowEffectWith = false;               // switches `particleSystem` on
    engine::Ref<engine::Object> particleSystem;  // an effect to record; switched off until then

    int32_t frame = 0;       // pictures taken
    int32_t lost = 0;        // pictures that could not be written
    std::string realFolder;  // the folder that was made for the pictures
    bool isRunning = false;

    void CaptureEveryThing();  // starts the recording, and the clips and the effect that belong to it
    void StartCapture();
    void PlayMainAnimation();
    void PlayBattleEffect();          // switches `particleSystem` on
    void CalculateQuantityCapture();  // sets framesToCapture to the length of the main clip
    void CreateFolder();

    // Writes a file and creates its folder. Returns false and logs the reason when that fails.
    static bool SafeWriteAllBytes(const std::string& outFile, std::span<const uint8_t> outBytes);
    static void CheckFileAndCreateDirWhenNeeded(const std::filesystem::path& filePath);

private:
    engine::Task<> Capture();
};
