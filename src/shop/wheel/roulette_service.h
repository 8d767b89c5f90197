#pragma once
#include "economy/resource_item.h"
#include "playerdata/player_service.h"
#include "uikit/ad_cooldown.h"
#include "uikit/ad_limit.h"

struct RouletteConstant {
    static constexpr int MAX_NUMBER_SPIN = 5;  // turns a day, of which the page shows how many are left
};

namespace Roulette {

// A field of the wheel, and what it gives.
struct SpinDataConfig {
    int32_t id = 0;
    std::vector<RewardDataConfig> rewards;  // only the first one is given
    ResourceItem GetReward() const { return rewards.empty() ? ResourceItem() : rewards.front().ToResourceItem(); }
    DESCRIBE(SpinDataConfig, id, rewards)
};

struct RouletteConstantData {
    int32_t maxNumberOfWatchAds = 0;  // a day
    int32_t timeWatchAdInterval = 0;  // seconds between two ads
    DESCRIBE(RouletteConstantData, maxNumberOfWatchAds, timeWatchAdInterval)
};

struct RouletteDataConfig {
    std::vector<SpinDataConfig> spins;  // one for each field of the wheel
    std::vector<RouletteConstantData> constants;
    RouletteConstantData GetConstants() const { return constants.empty() ? RouletteConstantData() : constants.front(); }
    DESCRIBE(RouletteDataConfig, spins, constants)
};

}  // namespace Roulette

struct PlayerRouletteCollection : BasePlayerComponent {
    int32_t NumberSpin = 0;  // turns used today
    DateTime TimeRefresh;    // the day to which the counts of today belong
    bool CanSpinFree = true;
    int32_t NumberWatchAd = 0;  // ads watched today
    DateTime NextTimeWatch;     // when the next ad can be watched
    DESCRIBE(PlayerRouletteCollection, (NumberSpin, Key("number_spin")), (TimeRefresh, Key("time_refresh")),
        (CanSpinFree, Key("can_spin_free")), (NumberWatchAd, Key("number_watch_ad")), (NextTimeWatch, Key("next_time_watch_ad")))
};

// What a turn of the wheel has brought.
struct RouletteSpin {
    int index = 0;                      // the field that is at the top when the wheel stops
    std::vector<ResourceItem> rewards;  // chests are replaced by their contents
};

// The daily wheel: one turn is free, the others are for ads. The prize of a turn is chosen at random and given at once;
// the wheel that turns on the screen only shows it.
class RouletteService final : public PlayerServiceOf<PlayerRouletteCollection> {
public:
    RouletteService();
    void Initialize() override;

    bool CanSpinFree() { return GetRecord().CanSpinFree; }  // whether today's free turn is still left
    // How many more times the player can turn the wheel today.
    int SpinLeft() { return RouletteConstant::MAX_NUMBER_SPIN - GetRecord().NumberSpin; }
    AdLimit Ads();
    std::optional<RouletteSpin> SpinFree();                        // none: today's free turn was used already
    void SpinByAd(std::function<void(const RouletteSpin&)> show);  // `show` is called once the ad was watched
    const Roulette::RouletteDataConfig& Config() const { return *_config; }

    ShowNotificationType CanShowNotification();  // the mark on the wheel's button: a red dot for a free turn, or the sign of an ad

private:
    void OnNewDay() override;
    void FillNewRecord(PlayerRouletteCollection& record) override { record.TimeRefresh = TimeService::TodayMidnight(); }
    RouletteSpin Spin(ResourceFromType from);  // turns the wheel and gives out the prize; `from`: whether an ad paid for the turn

    const Roulette::RouletteDataConfig* _config = nullptr;
    // Makes the red dot of the wheel appear when the next turn for an ad is ready.
    AdCooldown _redDot{NotificationType::roulette, [this] { return !CanSpinFree() && Ads().IsCoolingDown(); }};
};
