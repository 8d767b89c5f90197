#include "shop/offers/register_offers.h"

#include <algorithm>

#include "battle/gameplay_mode_controller.h"
#include "engine/templates.h"
#include "shop/offers/offer_views.h"
#include "shop/purchases/iap_service.h"
#include "start/start_game.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

namespace {

// A window that opens by itself, and the packs that it offers. SeasonPopups() lists them in the order in which they open.
struct Popup {
    ActivityType view;
    std::vector<PackType> packs;
};
const std::vector<Popup>& SeasonPopups() {
    static const std::vector<Popup> seasons = {
        {ActivityType::activity_valentine_suggest, {PackType::valentine}},
        {ActivityType::activity_women_day_suggest, {PackType::woman_day}},
        {ActivityType::activity_honey_moon_suggest, {PackType::honey_moon}},
        {ActivityType::activity_halloween_suggest, {PackType::halloween}},
        {ActivityType::activity_mid_autumn_suggest, {PackType::mid_autumn}},
        {ActivityType::activity_black_friday_suggest, {PackType::black_friday}},
        {ActivityType::activity_christmas_suggest, {PackType::christmas}},
        {ActivityType::activity_easter_suggest, {PackType::easter}},
        {ActivityType::activity_may_day_suggest, {PackType::may_day}},
        {ActivityType::activity_children_day_suggest, {PackType::children_day}},
    };
    return seasons;
}
const Popup kSurprisePopup{
    ActivityType::activity_surprise_gift_suggest, {PackType::surprise_gift_1, PackType::surprise_gift_2, PackType::surprise_gift_3}};

// The step that opens an offer, if it is due today. It ends as soon as the offer is open, so that goods bought in it are shown at once. The next
// offer waits until this one is closed.
Turns::Step Show(const Popup& popup) {
    return [&popup]() -> Task<> {
        auto& shop = PlayerService::Of<ShopService>();
        if (!FeatureGate::IsOpen(FeatureType::shop)) co_return;
        if (std::ranges::count_if(popup.packs, [&shop](PackType type) { return shop.ShowsOfferToday(type); }) > 0)
            co_await UIService::OpenActivityAsync(popup.view);
    };
}

// The step that opens the combo offer, if it is due today.
Task<> ShowComboOffer() {
    if (PlayerService::Of<SegmentService>().ShowsOfferToday())
        co_await UIService::OpenActivityAsync(ActivityType::activity_segment_suggest);
}

bool IsOutsideCampaign() {
    const auto& mode = Singleton::Of<GameplayModeController>().currentModeActive;
    return mode && mode->gameplayMode != GameplayMode::campaign;
}

}  // namespace

void RegisterOffers(engine::Game& game) {
    game.GetTemplates()
        .Register<ActivityBundleSuggest, SegmentRewardUI, SegmentChildPackUI, ShopBundleSegmentPack, ActivitySegmentSuggest,
            UISurpriseGiftBtn>();
    PlayerService::Register<SegmentService>(25);
    Singleton::Of<LoadResourceService>().AddTableToPreload<SegmentConfigData>();
    IAPConfirmService::SetGrant(IAPProductType::segment, [](const std::string& id, const Payment& payment) {
        return PlayerService::Of<SegmentService>().OnPurchaseSegmentPack(id, payment);
    });
    IAPService::SetComboFinder([](const std::string& part) { return PlayerService::Of<SegmentService>().GetCombosWith(part); });
    StartGame::At(StartMoment::Online, []() -> Task<> { return PlayerService::Of<SegmentService>().ReloadData().Forget(), Task<>(); });

    Turns::HoldWhile(&IsOutsideCampaign, ViewQueueTurn::Offer);
    Turns::AddDailyStep(ViewQueueTurn::Offer, Show(kSurprisePopup));
    for (const Popup& season : SeasonPopups()) Turns::AddDailyStep(ViewQueueTurn::Offer, Show(season));
    Sub(&game, MessageId::active_surprise_pack, [](const Message&) { Turns::Wait(ViewQueueTurn::Offer, Show(kSurprisePopup)); });
    Sub(&game, MessageId::unlock_feature_has_new_unlocked, [](const Message& m) {
        const auto& opened = m.As<std::vector<FeatureType>>();
        if (std::ranges::find(opened, FeatureType::event_bundles) == opened.end()) return;
        for (const Popup& season : SeasonPopups()) Turns::Wait(ViewQueueTurn::Offer, Show(season));
    });
    // The page of combo offers opens when the player has played for a minute and comes back to the home screen.
    struct FirstMinuteOfPlay {
        bool isOver = false;
    };
    Sub(&game, MessageId::segment_show_pack, [](const Message&) { Singleton::Of<FirstMinuteOfPlay>().isOver = true; });
    Sub(&game, MessageId::on_in_main_menu, [](const Message& m) {
        if (m.As<bool>() && Singleton::Of<FirstMinuteOfPlay>().isOver && PlayerService::Of<SegmentService>().CanShowPack())
            Turns::Wait(ViewQueueTurn::Offer, &ShowComboOffer);
    });
}
