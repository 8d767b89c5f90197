// The torches of MiniGameService, which come back with time or for ads, and its automatic runs.
#include <cmath>

#include "economy/effect_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "uikit/ads_service.h"

using enum MoneyType;

static EffectSums BonusOf(EffectType type) { return EffectSums(PlayerService::Of<EffectService>().GetEffectData(type)); }
static int TorchCount() { return PlayerService::Of<MoneyService>().GetMoney(mini_game_torch).GetValueInInteger(); }

// Returns the number of torches up to which new ones come with time.
int MiniGameService::GetMaxKey() {
    return static_cast<int>(
        EffectHelper::CalculateEffectValue(static_cast<float>(_data->maxKey), BonusOf(EffectType::mini_game_key_limit)));
}

// How long a new torch takes, with the player's bonuses.
Duration MiniGameService::GetKeyRegenTime() {
    return Duration::FromSeconds(
        std::max(1.f, EffectHelper::CalculateEffectValue(_data->keyRegenTime, BonusOf(EffectType::mini_game_key_replenish))));
}

bool MiniGameService::IsRegenKey() { return TorchCount() < GetMaxKey(); }
Duration MiniGameService::GetRemainTimeToRegenKey() {
    return std::min(GetKeyRegenTime(), GetKeyRegenTime() - (TimeService::CurrentTime() - GetRecord().LastTimeRegenKey));
}

// Adds the torches that have come back since the last call.
void MiniGameService::CheckRegenKey() {
    const int missing = GetMaxKey() - TorchCount();
    if (missing <= 0) return;
    DateTime& since = GetRecord().LastTimeRegenKey;
    const DateTime now = TimeService::CurrentTime();
    const bool wasAhead = since > now;  // the clock was ahead when `since` was saved
    const int64_t periods = wasAhead ? 0 : (now - since).ticks / GetKeyRegenTime().ticks;
    if (periods < 1 && !wasAhead) return;
    since = now;
    SavePlayerCollection();
    if (periods > 0)
        ResourceService::AddMoney(
            mini_game_torch, BigNumber(UnitType::normal, std::min<int64_t>(periods, missing)), EarnSource::tower_regen, {});
}

// Has UpdateRealTime called while the player has fewer torches than GetMaxKey(), so that new ones come with time.
void MiniGameService::CheckRegisterUpdateTime() {
    if (_isRegister || !IsRegenKey()) return;
    _isRegister = true;
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void MiniGameService::UpdateRealTime(float dt) {
    constexpr float kSecondsBetweenChecks = 2;
    if (_deltaTime < kSecondsBetweenChecks) {
        _deltaTime += dt;
        return;
    }
    _deltaTime = 0;
    CheckRegenKey();
    if (IsRegenKey()) return;
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    _isRegister = false;
}

// Shows an ad and pays torches for it. The callback is told whether the player has watched the ad.
void MiniGameService::HandleOnWatchAds(std::function<void(bool)> callback) {
    if (!CanWatchAd()) return callback(false);
    PlayerService::Of<AdsService>().ShowAd(
        [this, callback = std::move(callback)](bool isWatched) {
            if (isWatched) {
                TorchAds().CountAd();
                SavePlayerCollection();
                ResourceService::AddMoney(
                    mini_game_torch, BigNumber(UnitType::normal, GetTorchAdReward()), EarnSource::tower, {}, ResourceFromType::ads);
            }
            callback(isWatched);
        },
        AdPlacementType::tower_torch, "");
}

// ---------------------------------------------------------------- automatic runs

// A run in which the game clears the tower's fog by itself. However it ends, the number of cleared patches
// is published, and torches begin to come back.
struct MiniGameService::Run {
    explicit Run(MiniGameService& s) : service(s) { service._canAutoMode = true; }
    Run(const Run&) = delete;
    ~Run() {
        service._canAutoMode = false;
        Pub(&service, MessageId::mini_game_destroy_fog, cleared);
        service.CheckRegisterUpdateTime();
    }
    MiniGameService& service;
    int cleared = 0;
};

// The patch of fog that an automatic run clears next: a random one, or the rest of the chest as soon as a part of it is found.
std::optional<Array2DIndex> MiniGameService::NextPatchToOpen() {
    const auto closedOf = [this](std::vector<Array2DIndex> indexes) {
        std::erase_if(indexes, [this](Array2DIndex index) { return IsOpenWeb(index); });
        return indexes;
    };
    const auto& chest = GetIndexesOwnChest();
    if (const auto closed = closedOf(chest); !closed.empty() && closed.size() < chest.size()) return closed.front();
    std::vector<Array2DIndex> all;
    for (const auto& [key, web] : GetRecord().MiniGameWebs) all.push_back(web.Index());
    const auto closed = closedOf(all);
    return closed.empty() ? std::nullopt : std::optional(engine::Game::Current().GetRandom().Pick(closed));
}

// Plays the tower automatically: uses torch after torch and climbs on, until no torch is left, StopAutoMode is called or `life` ends.
engine::Task<AutoRewardData> MiniGameService::AutoOpen(
    engine::Life& life, std::function<void(const std::vector<Array2DIndex>&)> onOpened, Action onUnlockNewRoom) {
    constexpr engine::Unscaled kBetweenPatches{0.2}, kBetweenFloors{0.85};
    AutoRewardData result{.oldFloor = GetFloor(), .currentFloor = GetFloor()};
    if (_canAutoMode) co_return result;
    Run run(*this);
    const auto add = [&result](
                         const std::vector<ResourceItem>& rewards) { std::ranges::copy(rewards, std::back_inserter(result.rewards)); };
    add(ClaimAllRewardsOpened());
    while (_canAutoMode) {
        if (IsUnLockChest()) {
            add(ClaimChestReward());
            if (!UnlockNewRoom()) break;
            result.currentFloor = GetFloor();
            onUnlockNewRoom();
            co_await engine::Delay(kBetweenFloors, life);
            continue;
        }
        const auto next = NextPatchToOpen();
        std::vector<Array2DIndex> cleared;
        if (!next || !Clear(mini_game_torch, *next, cleared, false).IsSuccess()) break;
        run.cleared += static_cast<int>(cleared.size());
        add(ClaimAllRewardsOpened());
        onOpened(cleared);
        co_await engine::Delay(kBetweenPatches, life);
    }
    result.rewards = SortRewards(ResourceService::CombineResources(result.rewards));
    co_return result;
}
