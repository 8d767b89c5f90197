#include "uikit/register.h"

#include "analytics/analytics.h"
#include "economy/chest_type.h"
#include "economy/money_type.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "playerdata/lasting_purchases.h"
#include "uikit/ads_service.h"
#include "uikit/bonus_bar.h"
#include "uikit/buttons.h"
#include "uikit/cheat_object.h"
#include "uikit/countdown.h"
#include "uikit/currency_money_icon_ui.h"
#include "uikit/developer_widgets.h"
#include "uikit/fits_list.h"
#include "uikit/line_between.h"
#include "uikit/loading_bar.h"
#include "uikit/lock_overlay.h"
#include "uikit/modal_select_customize_reward.h"
#include "uikit/notification_observer.h"
#include "uikit/placing.h"
#include "uikit/popups.h"
#include "uikit/preview_service.h"
#include "uikit/progress.h"
#include "uikit/puppet_scene.h"
#include "uikit/purse.h"
#include "uikit/rewards.h"
#include "uikit/sheet_custom_menu_bar_controller.h"
#include "uikit/small_widgets.h"
#include "uikit/stage_window.h"
#include "uikit/toasts.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_hand.h"
#include "uikit/turns.h"
#include "uikit/unlock_feature_service.h"

void RegisterUiKit(engine::Game& game) {
    engine::Templates& t = game.GetTemplates();
    t.Register<BaseButtonUI, ExpandButtonUI, AdsButtonUI, AdsButtonRemainUI, BaseGachaButtonUI, QuestButtonUI, OpenModalButtonUI,
        SpentButtonUI, ButtonHold, SpentButtonHoldUI, ButtonSheetUI, MenuButtonUI, CloseActivityButtonUI, CloseModalButtonUI,
        SwitchButtonUI, WhisperCover>();
    t.Register<StageWindow, OnStage, StageSign, PageRoom, LineBetween, SitsOnTop, StaysUpright, FitsList, ShinesAlone, OnlyWithRoom>();
    t.Register<TimeRemainUI, TimeRemainUiGameTime, ProcessUI, ProcessLevelItemUI, ProcessLevelDetailUI, QuestProcessUI>();
    t.Register<ModuleUiItemReward, ModuleShowItemRewards, ModalShowRewardUI, ActivityShowRewardUI, ModalShowRewardRouletteUI, QuestRewardUI,
        ShortItemReward, ActivityToastShortReward>();
    t.Register<ModalPopUpConfirm, ItemViewUI, ModalSweepConfirm, ModalPolicy>();
    t.Register<MainCurrencyUI, CurrencyMoneyIconUI, FlyingMoney, MoneyFlight, ClickableTextMeshPro, ActivityTouchEffect, SparkleBurst,
        NoHigher, Spinner>();
    t.Register<ToastNotificationItem, ActivityToastNotification, ToastPowerItemUI, ActivityToastPower>();
    t.Register<SetLockComponent, UIUnlockFeature, GachaUIUnlockFeature, ExpeditionUIUnlockFeature, ModalOnUnlockFeature,
        DeveloperWidgets>();
    t.Register<ModalSelectCustomizeReward, ContentByResource, CustomizeRewardSelectItem>();
    t.Register<TutorialHand, ActivityTutorialDialog, NotificationObserver, NotificationRotate, LoadingBar, CheatObject, PuppetScene,
        SceneCue>();
    t.Register<BonusBar, BonusChest, ActivityPreviewItem>();
    t.Register<SheetCustomMenuBarController, ButtonSheetDataContainer, SheetMoveableButtonUI>();
    LoadSpriteService::UseEnumNames("currency", MoneyType{});
    LoadSpriteService::UseEnumNames("zodiac_star_rarity", RarityEnum{});
    LoadSpriteService::UseEnumNames("gacha_chest", GachaChestType{});
    LoadSpriteService::UseEnumNames("tower_chest", MiniGameChestType{});
    PlayerService::Register<AdsService>(0);  // before all others, as AdsService sets the game's speed: normal or double
    ResourceService::SetPaymentAwareOwner(ResourceType::remove_ads, [](const ResourceItem& days, const Payment& payment) {
        PlayerService::Of<AdsService>().OnAddNewRemoveAd(days.ResourceBigNumber.GetValueInInteger(), payment);
    });
    KeepLastingPurchase<PlayerAdsCollection>("player_ads", [](PlayerAdsCollection& chosen, PlayerAdsCollection& other) {
        if (chosen.IsWithoutAdsForever()) return false;
        const bool isForever = other.IsWithoutAdsForever();
        if (isForever) chosen.AddRemoveAdActive(AdConstant::INFINITY_DURATION);
        else if (!chosen.TimeWithoutAds().Join(other.TimeWithoutAds())) return false;
        return chosen.RemoveAdActiveStatus = true;
    });
    ConnectToasts();
    Asked().openSweepConfirm = &ModalSweepConfirm::Open;
    Asked().showPreview = [](ResourceType type, int id, bool heroBp, bool heroFlame) {
        PreviewService::ShowPreview(type, id, heroBp, heroFlame);
    };
    Analytics::SetUserProperty("iaa_count", [] {
        const auto ads = PlayerSaveLoadService::Slot<PlayerAdsCollection>("player_ads").GetSnapshot();
        return std::to_string(ads ? ads->AdCount : 0);
    });
    Asked().hasRemovedAds = [] { return PlayerService::Of<AdsService>().CanActiveRemoveAd(); };
    Turns::AddDailyStep(ViewQueueTurn::Reward, [] { return Singleton::Of<UnlockFeatureService>().AnnounceMissedFeatures(), Task<>(); });
    Singleton::Of<LoadResourceService>().AddTableToPreload<UnlockFeature::UnlockFeatureConfigData>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Ads::AdsConfigData>();
}
