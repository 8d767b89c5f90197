#pragma once
// Stands in for the ads service: plays a short scene with the game's puppets in place of an ad. The scene brings no revenue.
#include "engine/widgets.h"
#include "outside/local_card.h"
#include "outside/rewarded_ads.h"

namespace outside {

// Plays a short scene with the game's puppets in place of an ad, in front of the whole game. The player can close the scene at any time.
// It counts as a watched ad when the countdown is over.
class LocalAd : public engine::Component {
public:
    engine::Task<bool> Play(std::string sketch, engine::Life& life);  // true: seen to its end
    void Close() { _closed.Set(_left <= 0); }

private:
    float length = 6;  // seconds until the ad counts as watched
    // _stage contains the scene that the ad plays. _waiting is shown during the countdown, _earned after it.
    engine::Ref<engine::Object> _stage, _waiting, _earned;
    engine::Ref<engine::Text> _countdown;
    engine::Ref<engine::Button> _close, _take;  // both close the ad; _take says that the reward is earned
    engine::Completion<bool> _closed;           // set when the ad is closed; true: it was seen to its end
    float _left = 0;

public:
    DESCRIBE(LocalAd, length, _stage, _waiting, _earned, _countdown, _close, _take)

protected:
    void Created() override;
    void Frame(float seconds) override;
};

class LocalAds : public RewardedAds {
public:
    explicit LocalAds(bool (*isReachable)()) : _isReachable(isReachable) {}
    void Start(Settings settings, Events events) override;
    void Load() override { LoadInNextFrame().Forget(); }
    bool IsReady() override { return _isLoaded && _isReachable(); }
    void Show(std::string placement) override { PlayAd(std::move(placement)).Forget(); }

private:
    engine::Task<> ReportInitialized();  // calls _events.initialized in the next frame
    engine::Task<> LoadInNextFrame();
    engine::Task<> PlayAd(std::string placement);
    std::string NextAdTemplate();  // the key of the template that the next ad shows; the templates take turns

    bool (*_isReachable)();  // whether the ads service can be reached
    Events _events;
    bool _isLoaded = false;
    int _adTemplateNumber = 0;  // the number in the name of the last ad's template, such as ad_sketch_1
    engine::Ref<LocalAd> _ad;
    engine::Life _life{nullptr};
};

}  // namespace outside
