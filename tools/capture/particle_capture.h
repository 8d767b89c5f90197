// Records the effect below its object from the first moment on, as numbered pictures. Begins by itself.
#pragma once
#include <memory>

#include "capture/screen.h"

class ParticleCapture : public engine::Component {
public:
    engine::Ref<engine::Camera> mainCamera;
    engine::Ref<engine::Object> particleSystemComponent;  // still switched off
    std::unique_ptr<DoublePainter> renderTexture;
    int32_t framesToCapture = 100;
    std::string savePath = "CaptureFrames/";

    bool isFinished = false;  // also when it failed
    int32_t frame = 0;        // pictures written

protected:
    void Started() override;

private:
    engine::Task<> Capture();
};
