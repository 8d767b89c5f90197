#include "shop/membership/membership_views.h"

#include "foundation/localize_service.h"
#include "shop/purchases/iap_service.h"

static MembershipService& GetMembership() { return PlayerService::Of<MembershipService>(); }

void ModalMembership::Created() {
    purchaseBtn->onClick = [this] { OnClickPurchase(); };
    Sub(this, MessageId::membership_purchase_success, [this](const Message&) { Initialize({}).Forget(); });
}

Task<> ModalMembership::Initialize(Args) {
    ticket->Set(LocalizeService::GetLocalizedString("membership_ticket", {GetMembership().GetDaysOfOnePurchase()}));
    purchaseBtn->SetButtonName(IAPHelper::GetPrice(GetMembership().GetGameProductId()));
    const auto rewards = GetMembership().GetDailyBonusRewards();
    for (size_t i = 0; i < dailyBonus.size(); ++i) {
        dailyBonus[i]->Owner().SetActive(i < rewards.size());
        if (i < rewards.size()) dailyBonus[i]->InitData(rewards[i], true);
    }
    return {};
}

void ModalMembership::OnClickPurchase() {
    Singleton::Of<IAPService>()
        .PurchasePack(GetMembership().GetGameProductId(), LocalizeService::GetLocalizedString("membership"))
        .Forget();
}

// ---------------------------------------------------------------- the gift of the day

void MembershipBonus::Show() {
    _offeredAt = TimeService::CurrentTime();
    rewards->InitData(GetMembership().GetDailyBonusRewards());
    period->Set(LocalizeService::GetLocalizedString("membership_period", {GetMembership().GetTimeRemain().Days()}));
}

void MembershipBonus::OnClickClaim() {
    const ResultCode result = GetMembership().OnClaimDailyBonus(_offeredAt);
    if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}

Task<> ActivityMembershipDailyBonus::Initialize(Args) {
    content->Show();
    content->Owner().SetScale(0.5f);
    claimBtn->onClick = [this] { UIService::CloseActivityAsync(Key()); };
    return {};
}

void ActivityMembershipDailyBonus::DidShow(Args) {
    engine::ScaleTo(content->Owner(), {1, 1}, engine::Unscaled{0.25}, {.ease = engine::EaseType::BackEaseOut});
}

void ActivityMembershipDailyBonus::DidHide(Args args) {
    content->OnClickClaim();
    Activity::DidHide(args);
}

Task<> ModalMembershipDailyBonus::Initialize(Args) {
    content->Show();
    claimBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    return {};
}

void ModalMembershipDailyBonus::DidPopExit(Args args) {
    content->OnClickClaim();
    Modal::DidPopExit(args);
}

// ---------------------------------------------------------------- the time that is left

void UIMembershipIcon::Created() {
    for (const MessageId id : {MessageId::membership_purchase_success, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { LoadData(); });
}

void UIMembershipIcon::SetCountingDown(bool counts) {
    if (std::exchange(_isCountingDown, counts) == counts) return;
    auto& ticks = SingleBehaviour::Of<TimeUpdateService>();
    counts ? ticks.RegisterUpdateRealTime(this) : ticks.RemoveUpdateRealTime(this);
}

void UIMembershipIcon::LoadData() {
    const bool isMember = GetMembership().IsInActiveTime();
    remainTimeHolder->SetActive(isMember);
    SetCountingDown(isMember && IsActive());
    if (!isMember) return;
    const Duration left = GetMembership().GetTimeRemain();
    remainTimeTxt->Set(
        left.Days() < 2 ? TimeExtension::ToStringForDisplay(left) : LocalizeService::GetLocalizedString("x_d", {left.Days()}));
}

void UIMembershipIcon::UpdateRealTime(float) { LoadData(); }
