#include "shop/purchases/first_purchase_views.h"

#include "foundation/localize_service.h"
#include "uikit/feature_gate.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

void FirstPurchaseActivity::Created() {
    receiveBtn->onClick = [this] { OnClickedCloseBtn(); };
    tapToCloseBtn->onClick = [this] { OnClickedCloseBtn(); };
}

Task<> FirstPurchaseActivity::Initialize(Args) {
    const bool isBought = Packs().IsFirstPurchase();
    receiveBtn->Owner().SetActive(Packs().CanClaimFirstPurchase());
    tapToCloseBtn->Owner().SetActive(!Packs().CanClaimFirstPurchase());
    offer->SetActive(!isBought);
    thanks->SetActive(isBought);
    const std::string hero = std::to_string(Packs().GetHeroIdFirstPurchase());
    figure->SetPuppet("character_spine_" + hero);
    heroName->Set(LocalizeService::GetLocalizedString("hero_name_" + hero));
    return {};
}

void FirstPurchaseActivity::DidShow(Args args) {
    Activity::DidShow(args);
    if (!Packs().IsFirstShowFirstPurchase()) Packs().SetShowFirstPurchase(true);
}

void FirstPurchaseActivity::OnClickedCloseBtn() {
    UIService::CloseActivityAsync(Key());
    Pub(this, MessageId::close_activity);
}

void FirstPurchaseActivity::DidHide(Args args) {
    ClaimReward();
    Activity::DidHide(args);
}

void FirstPurchaseActivity::ClaimReward() {
    if (Packs().CanClaimFirstPurchase()) UIService::ShowRewards(Packs().ClaimFirstPurchase());
}

void FirstPurchaseBtn::Created() {
    BaseButtonUI::Created();
    for (const MessageId id : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change,
             MessageId::on_claim_first_purchase, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { ShowUI(); });
    ShowUI();
}

// Shows the button while its feature is open and the present for the first purchase has not been claimed.
void FirstPurchaseBtn::ShowUI() {
    Owner().SetActive(FeatureGate::IsOpen(FeatureType::first_purchase) && !Packs().IsClaimedFirstPurchase());
}

void FirstPurchaseBtn::OnClickBtn() {
    BaseButtonUI::OnClickBtn();
    if (CanBeClicked()) UIService::OpenActivity(ActivityType::activity_first_purchase);
}
