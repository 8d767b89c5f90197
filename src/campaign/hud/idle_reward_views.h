#pragma once
// The chest that fills while the player is away: opening its view claims the rewards, and an ad may add more.
#include "campaign/idle/idle_reward_service.h"
#include "uikit/rewards.h"
#include "uikit/texts.h"

// Base of the views that list rewards: the gold on a line of its own, all else in a grid.
class IdleRewardsView : public Modal {
public:
    void DidPushEnter(Args args) override { scrollRect->SetNormalized({0, 1}); }

    Ref<Object> goldObj;
    Ref<Text> goldRewardValueTxt;
    Ref<ModuleShowItemRewards> moduleShowItemRewards;
    Ref<ScrollView> scrollRect;
    Ref<Object> emptyObj;  // shown in the place of an empty grid
    float seconds = 1;     // how long the gold counts up from 0
    DESCRIBE(IdleRewardsView, goldObj, goldRewardValueTxt, moduleShowItemRewards, scrollRect, (emptyObj, Optional), seconds)

protected:
    void ShowRewards(std::vector<ResourceItem> rewards);

private:
    NumberAnimation _gold;
};

class ModalIdleRewards : public IdleRewardsView {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    Task<> WillPopExit(Args args) override;
    void DidPopExit(Args) override { Pub(this, MessageId::close_activity); }

    Ref<Text> idleTimeTxt;
    Ref<Button> okBtn, showExtraRewardBtn;  // showExtraRewardBtn: opens the page that offers more rewards for an ad
    DESCRIBE(ModalIdleRewards, idleTimeTxt, okBtn, showExtraRewardBtn)

protected:
    void Created() override;

private:
    IdleRewardResultCode _claimResult;
    std::unique_ptr<MoneyHiddenFromCounters> _moneyHiddenFromCounters;  // hides the rewards from the money counters until they fly there
};

// Offers more rewards for watching an ad. Argument: those rewards.
class ModalIdleRewardExtraRewards : public IdleRewardsView {
public:
    Task<> Initialize(Args args) override;
    static void OnWatchAdCallBack(bool success);

    Ref<Button> watchAdBtn;
    DESCRIBE(ModalIdleRewardExtraRewards, watchAdBtn)

protected:
    void Created() override;
};
