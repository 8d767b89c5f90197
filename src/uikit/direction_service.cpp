#include "uikit/direction_service.h"

#include <algorithm>
#include <optional>

#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "uikit/feature_gate.h"
#include "uikit/menu_messages.h"
#include "uikit/tutorial_service.h"

extern const ModalType modal_event_angry_giant_shop, modal_alchemy, modal_mini_game, modal_mine, modal_daily_quest, modal_battle_pass,
    modal_flame_born_pass;

namespace {

bool GoToSheet(SheetType sheet, int targetId) {
    if (!FeatureGate::CheckView(EnumName(sheet))) return false;
    Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{sheet, targetId});
    return true;
}

// Opens the shop at this tab, which scrolls to the pack with the id targetId; -1: to none.
void GoToShop(SheetType tab, int targetId) {
    if (FeatureGate::CheckView(EnumName(tab))) Pub(nullptr, MessageId::go_to_shop_sheet, GoToShopMessage{tab, targetId});
}

void GoToActivity(ActivityType activity) {
    if (FeatureGate::CheckView(EnumName(activity))) UIService::OpenActivity(activity);
}

// Shows the tutorial's hand at this upgrade line, unless a lesson is about to do so.
void PointAtStat(int line) {
    if (!PlayerService::Of<TutorialService>().IsTeaching(TutorialType::enhance_stat))
        Asked().pointAtStat(static_cast<EnhanceStatType>(line));
}

// Opens the shop of the Angry Giant event, if the player has unlocked it.
void GoToSweetShop(int) {
    if (FeatureGate::CheckView(EnumName(modal_event_angry_giant_shop))) Asked().openAngryGiantShop();
}

// How a DirectionType leads to its place: the features that must be open, then a page of the main menu or of the shop, then the view that
// opens there.
struct FeatureRoute {
    DirectionType to;
    std::vector<FeatureType> needs{};
    std::optional<SheetType> page{}, shopPage{};
    std::vector<FeatureType> needsForModal{};  // features without which only the page opens, not the modal
    std::optional<ModalType> modal{};
    std::optional<ActivityType> activity{};
    void (*other)(int targetId) = nullptr;  // leads to a place that is no page, modal or activity
};

const std::vector<FeatureRoute>& FeatureRoutes() {
    using Direction = DirectionType;
    using F = FeatureType;
    static const std::vector<FeatureRoute> ways = {
        {.to = Direction::summon, .needs = {F::shop}, .shopPage = SheetType::sheet_summon},
        {.to = Direction::shop_special, .needs = {F::shop}, .shopPage = SheetType::sheet_shop_special},
        {.to = Direction::shop_bundle, .needs = {F::shop}, .shopPage = SheetType::sheet_shop_bundles},
        {.to = Direction::dungeon, .page = SheetType::sheet_dungeon},
        {.to = Direction::skill, .page = SheetType::sheet_skill},
        {.to = Direction::pet, .page = SheetType::sheet_pet},
        {.to = Direction::alchemy,
            .needs = {F::expedition},
            .page = SheetType::sheet_expedition,
            .needsForModal = {F::research},
            .modal = modal_alchemy},
        {.to = Direction::tower, .needs = {F::expedition}, .page = SheetType::sheet_expedition, .modal = modal_mini_game},
        {.to = Direction::mine, .needs = {F::mine}, .page = SheetType::sheet_expedition, .modal = modal_mine},
        {.to = Direction::mine_market, .needs = {F::expedition, F::mine}, .modal = modal_mine},
        {.to = Direction::daily_quest, .needs = {F::daily_quest}, .modal = modal_daily_quest},
        {.to = Direction::battle_pass, .modal = modal_battle_pass},
        {.to = Direction::flame_born_pass, .modal = modal_flame_born_pass},
        {.to = Direction::first_purchase, .activity = ActivityType::activity_first_purchase},
        {.to = Direction::first_ad_bonus, .activity = ActivityType::activity_first_ad_bonus},
        {.to = Direction::guardian_shop, .needs = {F::event_angry_giant}, .other = GoToSweetShop},
        {.to = Direction::enhance_stat, .other = PointAtStat},
    };
    return ways;
}

}  // namespace

void DirectionService::GotoFeature(DirectionType directionType, int targetId) {
    const auto way = std::ranges::find(FeatureRoutes(), directionType, &FeatureRoute::to);
    if (way == FeatureRoutes().end() || !std::ranges::all_of(way->needs, FeatureGate::CheckOpen)) return;
    if (way->page && !GoToSheet(*way->page, targetId)) return;
    if (way->shopPage) GoToShop(*way->shopPage, targetId);
    if (!std::ranges::all_of(way->needsForModal, FeatureGate::CheckOpen)) return;
    if (way->modal) FeatureGate::OpenModal(*way->modal);
    if (way->activity) GoToActivity(*way->activity);
    if (way->other) way->other(targetId);
}
