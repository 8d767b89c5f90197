#include "shop/ads/activity_movable_ads.h"

#include "campaign/idle/idle_reward_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_sprite_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_confim_view_movable_ads;

using engine::Scaled, engine::Unscaled;

static AdsService& Service() { return PlayerService::Of<AdsService>(); }
static const char* SkinFor(const ResourceItem& reward) { return ResourceService::IsGem(reward) ? "blue" : "gold"; }

Task<> ActivityMovableAds::Initialize(Args) {
    _timeCoolDown = Service().GetAdsMovableCsv().timeCoolDown;
    _deltaTimeMovableAd = _timeCoolDown + 1;  // the first bubble comes at once
    _target->SetActive(false);
    _movableAds->onClick = [this] {
        const ResourceItem reward = _reward;  // the page goes on with this reward, also if the next bubble has come
        UIService::OpenModal(modal_confim_view_movable_ads,
            {ConfirmViewMoveableAdsData{reward, [reward, self = Ref<ActivityMovableAds>(this)] { OnViewMovableAds(reward, self); }}});
    };
    Sub(this, MessageId::hero_die, [this](const Message&) { _timeHeroDie = TimeService::CurrentTime(); });
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
    return {};
}

void ActivityMovableAds::UpdateRealTime(float dt) {
    if (!FeatureGate::IsOpen(FeatureType::movable_ads) || Service().MovableAdLimit().IsUsedUp()) return;
    _deltaTimeMovableAd += dt;
    if (_deltaTimeMovableAd >= _timeCoolDown) ShowMovableAdData();
}

bool ActivityMovableAds::IsAfterDefeat() const {
    return TimeService::CurrentTime() - _timeHeroDie <= Duration::FromSeconds(Service().GetAdsMovableCsv().timeHeroDie);
}

void ActivityMovableAds::ShowMovableAdData() {
    const auto& config = Service().GetAdsMovableCsv();
    _deltaTimeMovableAd = 0;
    _timeCoolDown = config.timeCoolDown + 3 * config.duration;
    const bool isShort = !PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gem, config.gemCondition),
               isGold = IsAfterDefeat();
    if (isShort == isGold ? GetGame().GetRandom().Range(0, 2) == 1 : isGold) {
        _timeHeroDie = {};
        Drift(PlayerService::Of<IdleRewardService>().GetGoldReward(config.goldIdleRewardTime)).Forget();
    } else {
        Drift({MoneyType::gem, BigNumber(UnitType::normal, config.gemQuantity)}).Forget();
    }
}

Task<> ActivityMovableAds::Drift(ResourceItem reward) {
    engine::Life& life = _driftLife.Restart();
    _reward = std::move(reward);
    _figure->Player().SetSkin(SkinFor(_reward));
    _figure->Player().Play(0, "idle", true);
    engine::StopTweens(*_target);
    _target->SetActive(true);
    _target->SetWorldPosition(_startPos->WorldPosition());
    _target->alpha = 0;
    engine::FadeTo(*_target, 1, Scaled{_fadeDuration});
    const double seconds = Service().GetAdsMovableCsv().duration;
    for (const auto& way : {_endPos, _startPos, _endPos}) {
        engine::MoveWorldTo(*_target, way->WorldPosition(), Unscaled{seconds}, {.ease = engine::EaseType::Linear});
        co_await engine::Delay(Unscaled{seconds}, life);
    }
    HideMovableAds();
}

void ActivityMovableAds::HideMovableAds() {
    _driftLife.End();
    _figure->Player().Play(0, "burst", false);
    engine::FadeTo(*_target, 0, Scaled{_fadeDuration}).Then([this] { _target->SetActive(false); });
}

void ActivityMovableAds::OnViewMovableAds(const ResourceItem& reward, Ref<ActivityMovableAds> bubble) {
    Service().WatchMovableAd(
        [reward, bubble](bool isWatched) {
            if (!isWatched) return;
            ResourceService::Add(reward, EarnSource::movable_ad, std::to_string(reward.ResourceId), ResourceFromType::ads);
            UIService::ShowReward(reward);
            if (bubble) bubble->HideMovableAds();
        },
        AdPlacementType::moving_ad, "");
}

Task<> ModalConfirmViewMovableAds::Initialize(Args args) {
    const auto data = args.Or(0, ConfirmViewMoveableAdsData());
    _figure->Player().SetSkin(SkinFor(data.reward));
    _icon->SetSprite(LoadSpriteService::LoadIcon(data.reward.ResourceType, data.reward.ResourceId));
    _quantity->Set(data.reward.ResourceBigNumber.GetValueTextInNormal(false));
    _watchAdBtn->onClick = [this, watch = data.onViewAd] {
        UIService::CloseModal(Owner(), false);
        if (watch) watch();
    };
    return {};
}
