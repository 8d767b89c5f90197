#include "capture/particle_capture.h"

#include "capture/screen_shot_movie.h"
#include "engine/log.h"
#include "engine/particles.h"

using namespace engine;

// Starts all particles of an effect, also those below parts that are switched off.
static void Play(Object& effect) {
    effect.SetActive(true);
    std::vector<Particles*> particles;
    effect.GetAllBelow(particles);
    for (Particles* one : particles) {
        for (Object* o = &one->Owner(); o != &effect; o = o->Parent()) o->SetActive(true);
        if (!one->IsPlaying()) one->Play();
    }
}

void ParticleCapture::Started() { Capture().Forget(); }

Task<> ParticleCapture::Capture() {
    struct FinishOnReturn {
        bool& isFinished;
        ~FinishOnReturn() { isFinished = true; }
    } const finish{isFinished};
    constexpr int width = 1920, height = 1080;
    renderTexture = std::make_unique<DoublePainter>(GetGame(), width * 2, height);
    const Aim aim(*mainCamera, particleSystemComponent->WorldPosition(), {width / 2, height / 2});
    Play(*particleSystemComponent);
    for (frame = 0; frame < framesToCapture; ++frame) {
        co_await NextFrame(*this);
        const std::string file = fmt::format("{}Frame{:04}.png", savePath, frame);
        if (!ScreenShotMovie::SafeWriteAllBytes(file, ToTransparent(renderTexture->Read()).ToPng())) co_return;
    }
    LogInfo("Capture finished.");
}
