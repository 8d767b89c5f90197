#include "home/uikit/register_uikit.h"

#include "economy/chest_type.h"
#include "economy/money_type.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/singleton.h"
#include "home/mainmenu/toasts.h"
#include "home/uikit/buttons.h"
#include "home/uikit/countdown.h"
#include "home/uikit/developer_widgets.h"
#include "home/uikit/popups.h"
#include "home/uikit/progress.h"
#include "home/uikit/rewards.h"
#include "home/uikit/small_widgets.h"
#include "home/unlock/lock_overlay.h"
#include "home/unlock/unlock_feature_config_data.h"

void RegisterUiKit(engine::Game& game) {
    engine::Templates& t = game.GetTemplates();
    t.Register<BaseButtonUI, ExpandButtonUI, AdsButtonUI, AdsButtonRemainUI, BaseGachaButtonUI, QuestButtonUI, OpenModalButtonUI, SpentButtonUI, MineClaimButton, ButtonHold, SpentButtonHoldUI,
               ButtonSheetUI, MenuButtonUI, CloseActivityButtonUI, CloseModalButtonUI, SwitchButtonUI>();
    t.Register<TimeRemainUI, TimeRemainUiGameTime, ProcessUI, ProcessLevelItemUI, ProcessLevelDetailUI, QuestProcessUI>();
    t.Register<ModuleUiItemReward, ModuleShowItemRewards, ModalShowRewardUI, ActivityShowRewardUI, ModalShowRewardRouletteUI, QuestRewardUI, ShortItemReward, ActivityToastShortReward>();
    t.Register<ModalPopUpConfirm, ItemViewUI, ModalSweepConfirm, ModalPolicy>();
    t.Register<MainCurrencyUI, ItemViewIconUI, ClickableTextMeshPro, ActivityTouchEffect, SparkleBurst, Spinner, UISurpriseGiftBtn, ToggleButtonUI>();
    t.Register<ToastNotificationItem, ActivityToastNotification, ToastPowerItemUI, ActivityToastPower>();
    t.Register<SetLockComponent, UIUnlockFeature, GachaUIUnlockFeature, ExpeditionUIUnlockFeature, ModalOnUnlockFeature, DeveloperWidgets>();
    LoadSpriteService::UseNames("currency", MoneyType{});
    LoadSpriteService::UseNames("zodiac_star_rarity", RarityEnum{});
    LoadSpriteService::UseNames("gacha_chest", GachaChestType{});
    LoadSpriteService::UseNames("tower_chest", MiniGameChestType{});
    Singleton::Of<LoadResourceService>().AddPreload<UnlockFeature::UnlockFeatureConfigData>();
}
