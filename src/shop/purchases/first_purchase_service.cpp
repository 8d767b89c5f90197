#include "shop/purchases/first_purchase_service.h"

#include "shop/packs/shop_service.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

bool FirstPurchaseService::IsPresentWaiting() { return Packs().CanClaimFirstPurchase(); }

void FirstPurchaseService::RegisterEvent() {
    for (ISubscription& subscription : _subscriptions) subscription.Unsubscribe();
    _subscriptions.clear();
    for (const MessageId id :
        {MessageId::on_close_pop_up_show_reward, MessageId::membership_purchase_success, MessageId::on_mine_purchase_special_pack})
        _subscriptions.push_back(Sub(this, id, [this](const Message&) { ShowFirstPurchaseActivity(); }));
}

void FirstPurchaseService::ShowFirstPurchaseActivity() {
    for (ISubscription& subscription : _subscriptions) subscription.Unsubscribe();
    // When the window's turn comes, the present may be gone: the player may have taken it in the offer that was open during the purchase.
    Turns::Wait(ViewQueueTurn::Reward, []() -> Task<> {
        if (IsPresentWaiting()) co_await Turns::Open(ActivityType::activity_first_purchase);
    });
}

Task<> FirstPurchaseService::CheckShowFirstPurchase() {
    if (!FeatureGate::IsOpen(FeatureType::first_purchase) || !FeatureGate::HasView(EnumName(ActivityType::activity_first_purchase)) ||
        Packs().IsFirstShowFirstPurchase())
        co_return;
    co_await Turns::Open(ActivityType::activity_first_purchase);
}
