#pragma once
#include "engine/object.h"
#include "start/initialize.h"
#include "start/splash_art.h"

// Builds the layers of the interface and shows the loading screen over the splash picture.
class UIController : public engine::Component {
public:
    engine::Ref<Initialize> initialize;  // starts the services for ads and analytics, once the loading screen has appeared
    engine::Ref<SplashArt> splashArt;
    DESCRIBE(UIController, initialize, splashArt)

protected:
    void Created() override;
    void Started() override;

private:
    engine::Task<> ShowStartGameScreen();
};
