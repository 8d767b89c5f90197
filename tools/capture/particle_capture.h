// Records an effect from its first moment on, as numbered pictures. Begins as soon as the component starts.
#pragma once
#include <memory>

#include "capture/screen.h"

class ParticleCapture : public engine::Component {
public:
    engine::Ref<engine::Camera> mainCamera;
    engine::Ref<engine::Object> particleSystemComponent;  // the effect; switched off until the recording begins
    std::unique_ptr<DoublePainter> renderTexture;         // paints the effect over black and over white, to find out how transparent it is
    int32_t framesToCapture = 100;
    std::string savePath = "CaptureFrames/";

    bool isFinished = false;  // whether the recording has ended, even if by an error
    int32_t frame = 0;        // pictures written

protected:
    void Started() override;

private:
    engine::Task<> Capture();
};
