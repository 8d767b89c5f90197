#include "uikit/direction_service.h"

#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "uikit/feature_gate.h"
#include "uikit/menu_messages.h"
#include "uikit/tutorial_service.h"

namespace {

bool GoToSheet(SheetType sheet, int targetId) {
    if (!FeatureGate::Finds(EnumName(sheet))) return false;
    Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{sheet, targetId});
    return true;
}

void GoToShop(SheetType tab, int targetId) {
    if (FeatureGate::Passes(FeatureType::shop) && FeatureGate::Finds(EnumName(tab)))
        Pub(nullptr, MessageId::go_to_shop_sheet, GoToShopMessage{tab, targetId});
}

void GoToActivity(ActivityType activity) {
    if (FeatureGate::Finds(EnumName(activity))) UIService::OpenActivity(activity);
}

void PointAtStat(EnhanceStatType stat) {
    if (!PlayerService::Of<TutorialService>().IsTeaching(TutorialType::enhance_stat)) Asked().pointAtStat(stat);
}

}  // namespace

void DirectionService::GotoFeature(DirectionType directionType, int targetId) {
    const auto isOpen = [](FeatureType feature) { return FeatureGate::Passes(feature); };
    switch (directionType) {
        case DirectionType::summon: return GoToShop(SheetType::sheet_summon, targetId);
        case DirectionType::shop_special: return GoToShop(SheetType::sheet_shop_special, targetId);
        case DirectionType::shop_bundle: return GoToShop(SheetType::sheet_shop_bundles, targetId);
        case DirectionType::dungeon: GoToSheet(SheetType::sheet_dungeon, targetId); return;
        case DirectionType::skill: GoToSheet(SheetType::sheet_skill, targetId); return;
        case DirectionType::pet: GoToSheet(SheetType::sheet_pet, targetId); return;
        case DirectionType::alchemy:
            if (isOpen(FeatureType::expedition) && GoToSheet(SheetType::sheet_expedition, -1) && isOpen(FeatureType::research))
                FeatureGate::Opens(ModalType::modal_alchemy);
            return;
        case DirectionType::tower:
            if (isOpen(FeatureType::expedition) && GoToSheet(SheetType::sheet_expedition, targetId))
                FeatureGate::Opens(ModalType::modal_mini_game);
            return;
        case DirectionType::mine:
            if (isOpen(FeatureType::mine) && GoToSheet(SheetType::sheet_expedition, targetId)) FeatureGate::Opens(ModalType::modal_mine);
            return;
        case DirectionType::mine_market:
            if (isOpen(FeatureType::expedition) && isOpen(FeatureType::mine)) FeatureGate::Opens(ModalType::modal_mine);
            return;
        case DirectionType::guardian_shop:
            if (isOpen(FeatureType::event_angry_giant) && FeatureGate::Finds(EnumName(ModalType::modal_event_angry_giant_shop)))
                Asked().openSweetShop();
            return;
        case DirectionType::daily_quest:
            if (isOpen(FeatureType::daily_quest)) FeatureGate::Opens(ModalType::modal_daily_quest);
            return;
        case DirectionType::battle_pass: FeatureGate::Opens(ModalType::modal_battle_pass); return;
        case DirectionType::flame_born_pass: FeatureGate::Opens(ModalType::modal_flame_born_pass); return;
        case DirectionType::first_purchase: return GoToActivity(ActivityType::activity_first_purchase);
        case DirectionType::first_ad_bonus: return GoToActivity(ActivityType::activity_first_ad_bonus);
        case DirectionType::enhance_stat: return PointAtStat(static_cast<EnhanceStatType>(targetId));
        case DirectionType::none: return;
    }
}
