#include "outside/local_ads.h"

#include <cmath>

#include "engine/templates.h"

namespace outside {

using namespace engine;

// ---------------------------------------------------------------- the view that plays a sketch

void LocalAd::Created() {
    Owner().order = LocalCard::kInFront;
    _left = length;
    _close->onClick = [this] { Close(); };
    _take->onClick = [this] { Close(); };
    Frame(0);
}

void LocalAd::Frame(float seconds) {
    _left = std::max(0.f, _left - seconds);
    _countdown->Set(std::to_string(static_cast<int>(std::ceil(_left))));
    _waiting->SetActive(_left > 0);
    _earned->SetActive(_left <= 0);
}

Task<bool> LocalAd::Play(std::string sketch, Life& life) {
    GetGame().GetTemplates().Make(sketch, _stage);
    const BackKeyCapture back([this] { Close(); });
    co_return co_await _closed.Wait(life);
}

// ---------------------------------------------------------------- the ads service

void LocalAds::Start(Settings, Events events) {
    _events = std::move(events);
    // Quitting the game closes the ad that is shown.
    Game::Current().AtQuit([this] {
        if (_ad) _ad->Close();
    });
    ReportInitialized().Forget();
}

Task<> LocalAds::ReportInitialized() {
    co_await NextFrame(_life);
    _events.initialized();
}

Task<> LocalAds::LoadInNextFrame() {
    co_await NextFrame(_life);
    _isLoaded = _isReachable();
    if (_isLoaded) _events.loaded();
    else _events.loadFailed("no network");
}

std::string LocalAds::NextAdTemplate() {
    const auto key = [this] { return "ad_sketch_" + std::to_string(_adTemplateNumber); };
    ++_adTemplateNumber;
    if (!Game::Current().GetTemplates().Has(key())) _adTemplateNumber = 1;
    return key();
}

Task<> LocalAds::PlayAd(std::string placement) {
    _isLoaded = false;
    co_await NextFrame(_life);
    Game& game = Game::Current();
    Object* view = game.GetTemplates().Make("local_ad", &game.Interface());
    _ad = view ? view->Get<LocalAd>() : nullptr;
    if (!_ad) co_return _events.displayFailed("there is no stage");
    _events.displayed();
    _events.revenuePaid({"Lampfolk", "sketch", "REWARDED", placement, "", 0});
    const bool isSeen = co_await _ad->Play(NextAdTemplate(), _life);
    view->Destroy();  // removes the ad first, so that it does not cover the reward
    if (isSeen) _events.rewarded();
    _events.hidden();
}

}  // namespace outside
