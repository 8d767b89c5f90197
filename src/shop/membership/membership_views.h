#pragma once
#include "shop/membership/membership_service.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

// The page that says what membership brings, and sells it.
class ModalMembership : public Modal {
public:
    Ref<Text> ticket;  // says for how many days one purchase lasts
    Ref<BaseButtonUI> purchaseBtn;
    std::vector<Ref<ModuleUiItemReward>> dailyBonus;
    DESCRIBE(ModalMembership, ticket, purchaseBtn, dailyBonus)
    Task<> Initialize(Args args) override;
    void OnClickPurchase();

protected:
    void Created() override;
};

// Shows today's gift to members, and for how many more days they get one.
class MembershipBonus : public engine::Component {
public:
    Ref<ModuleShowItemRewards> rewards;
    Ref<Text> period;  // says for how many more days the player is a member
    DESCRIBE(MembershipBonus, rewards, period)
    void Show();
    void OnClickClaim();

private:
    DateTime _offeredAt;  // when today's gift was shown: a claim after midnight still counts for that day
};

// The window of the daily gift that opens by itself each day. ModalMembershipDailyBonus shows the same gift after a purchase. Closing either
// window claims it.
class ActivityMembershipDailyBonus : public Activity {
public:
    Ref<MembershipBonus> content;
    Ref<Button> claimBtn;
    DESCRIBE(ActivityMembershipDailyBonus, content, claimBtn)
    Task<> Initialize(Args args) override;
    void DidShow(Args args) override;
    void DidHide(Args args) override;
};

// The window with the members' daily gift.
class ModalMembershipDailyBonus : public Modal {
public:
    Ref<MembershipBonus> content;
    Ref<Button> claimBtn;
    DESCRIBE(ModalMembershipDailyBonus, content, claimBtn)
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;
};

// Shows how long the membership still lasts; hidden from players who are no members.
class UIMembershipIcon : public engine::Component, public IUpdateRealTime {
public:
    Ref<Object> remainTimeHolder;
    Ref<Text> remainTimeTxt;
    DESCRIBE(UIMembershipIcon, remainTimeHolder, remainTimeTxt)
    void LoadData();
    void UpdateRealTime(float dt) override;

protected:
    void Created() override;
    void Enabled() override { LoadData(); }
    void Disabled() override { SetCountingDown(false); }

private:
    void SetCountingDown(bool counts);  // starts or stops the updates of the remaining time
    bool _isCountingDown = false;
};
