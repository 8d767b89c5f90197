#pragma once
// The first component of the game. Stands in the start scene as long as the game runs, and saves when the player leaves.
#include "engine/object.h"

class Initialize : public engine::Component {
public:
    static constexpr float TIME_SCALE_DEFAULT = 1;
    void SetTimeScale(float timeScale);
    void InitializeThirdParty();  // once, when the loading screen has appeared

    std::string googleWebClientId, appsFlyerDevKey;  // of the phones' builds; empty here
    DESCRIBE(Initialize, googleWebClientId, appsFlyerDevKey)

protected:
    void Created() override;
    void Started() override;
    void Paused(bool paused) override;
};
