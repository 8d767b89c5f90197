#include "start/splash_art.h"

#include "engine/tween.h"
#include "uikit/turns.h"

using engine::Object;
using engine::Unscaled;

void SplashArt::Created() {
    Turns::HoldWhile([self = engine::Ref<SplashArt>(this)] { return self.Get() != nullptr; });
}

void SplashArt::Open() {
    Owner().blocksInput = false;
    _back->SetActive(false);
    engine::FadeTo(*_front, 0, Unscaled{seconds * 0.4});
    const auto draw = [this](Object& half, float way) {
        return engine::MoveTo(
            half, half.Position() + engine::Vec2{way * half.Size().x, 0}, Unscaled{seconds}, {.ease = engine::EaseType::QuadraticEaseIn});
    };
    draw(*_left, -1);
    draw(*_right, 1).Then([all = engine::Ref<Object>(&Owner())] {
        if (all) all->Destroy();
    });
}
