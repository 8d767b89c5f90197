#pragma once
#include "economy/resource_item.h"
#include "foundation/time_update_service.h"
#include "uikit/ads_service.h"
#include "uikit/buttons.h"

// Argument of ModalConfirmViewMovableAds: what the ad pays, and what a tap on the page's button does.
struct ConfirmViewMoveableAdsData {
    ResourceItem reward;
    Action onViewAd;
};

// Now and then a bubble drifts over the stage and brings something for an ad: gems to whoever is short of them, gold to whoever has just
// lost a fight. Their number a day is limited.
class ActivityMovableAds : public Activity, public IUpdateRealTime {
public:
    Task<> Initialize(Args args) override;
    void UpdateRealTime(float dt) override;
    void ShowMovableAdData();  // lets a new bubble drift over the stage
    void HideMovableAds();     // lets the bubble burst

    Ref<Button> _movableAds;
    Ref<Object> _target, _startPos, _endPos;  // _target: the bubble, which drifts to and fro between the other two
    Ref<engine::PuppetView> _figure;
    float _fadeDuration = 0.5f;
    DESCRIBE(ActivityMovableAds, _movableAds, _target, _startPos, _endPos, _figure, _fadeDuration)

private:
    // Shows the ad and, if it was watched, gives the reward.
    static void OnViewMovableAds(const ResourceItem& reward, Ref<ActivityMovableAds> bubble);
    bool IsAfterDefeat() const;         // whether the hero has died a short time ago
    Task<> Drift(ResourceItem reward);  // moves the bubble to and fro; an ad pays this reward

    ResourceItem _reward;
    DateTime _timeHeroDie;                             // when the hero last died; unset once a bubble has offered gold for it
    float _timeCoolDown = 0, _deltaTimeMovableAd = 0;  // seconds from one bubble to the next, and since the last one came
    engine::Life _driftLife{this};                     // the flight of the present bubble goes on until this ends
};

// Asks whether the player wants to watch an ad for what the bubble brings. Argument: a ConfirmViewMoveableAdsData.
class ModalConfirmViewMovableAds : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<engine::PuppetView> _figure;
    Ref<Image> _icon;
    Ref<Text> _quantity;
    Ref<Button> _watchAdBtn;
    DESCRIBE(ModalConfirmViewMovableAds, _figure, _icon, _quantity, _watchAdBtn)
};
