#include "shop/wheel/roulette_service.h"

#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "uikit/ads_service.h"

RouletteService::RouletteService()
    : PlayerServiceOf("player_roulette", &PlayerRouletteCollection::TimeRefresh, NewDayTrigger::AtMidnight) {}

void RouletteService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Roulette::RouletteDataConfig>();
    CreateOrLoadPlayerCollection();
    _redDot.Push();
}

AdLimit RouletteService::Ads() {
    const auto constants = _config->GetConstants();
    return {constants.maxNumberOfWatchAds, GetRecord().NumberWatchAd, Duration::FromSeconds(constants.timeWatchAdInterval),
        GetRecord().NextTimeWatch};
}

// ---------------------------------------------------------------- a turn

RouletteSpin RouletteService::Spin(ResourceFromType from) {
    RouletteSpin spin{engine::Game::Current().GetRandom().Range(0, static_cast<int>(_config->spins.size())), {}};
    ++GetRecord().NumberSpin;
    SavePlayerCollection();
    spin.rewards = ResourceService::GetRewardConverted({_config->spins.at(static_cast<size_t>(spin.index)).GetReward()});
    ResourceService::AddAll(spin.rewards, EarnSource::roulette, {}, from);
    Pub(this, MessageId::roulette_on_spin);
    _redDot.Push();
    return spin;
}

std::optional<RouletteSpin> RouletteService::SpinFree() {
    if (!CanSpinFree()) return {};
    // Not in Spin, which ads call, too: an ad that ends after midnight must not use up the new day's free turn.
    GetRecord().CanSpinFree = false;
    return Spin(ResourceFromType::normal);
}

void RouletteService::SpinByAd(std::function<void(const RouletteSpin&)> show) {
    if (CanSpinFree() || !Ads().Check().IsSuccess()) return;
    PlayerService::Of<AdsService>().ShowAd(
        [this, show = std::move(show)](bool isWatched) {
            if (!isWatched) return;
            Ads().CountAd();
            show(Spin(ResourceFromType::ads));
        },
        AdPlacementType::roulette, "");
}

// ---------------------------------------------------------------- days and red dots

void RouletteService::OnNewDay() {
    GetRecord().NumberSpin = 0;
    GetRecord().CanSpinFree = true;
    Ads().BeginDay();
    _redDot.Push();
}

ShowNotificationType RouletteService::CanShowNotification() {
    if (CanSpinFree() || IsOfAnotherDay()) return ShowNotificationType::dot;
    return Ads().Check().IsSuccess() ? ShowNotificationType::ad : ShowNotificationType::none;
}
