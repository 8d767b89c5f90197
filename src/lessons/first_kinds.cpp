#include <set>

#include "dungeons/dungeon_modals.h"
#include "dungeons/sheet_dungeon_select_ui.h"
#include "economy/gacha_type.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/questions.h"
#include "heroes/gear/gear_views.h"
#include "heroes/linking/linking_views.h"
#include "heroes/pets/pet_service.h"
#include "heroes/pets/pet_views.h"
#include "heroes/roster/sheet_hero_ui.h"
#include "heroes/skills/skill_service.h"
#include "heroes/skills/skill_views.h"
#include "home/mainmenu/activity_hub_main_menu.h"
#include "home/mainmenu/expand_setting.h"
#include "home/mainmenu/screen_main_menu.h"
#include "home/mainmenu/sheet_expedition.h"
#include "home/setting/modal_setting.h"
#include "lessons/lesson_kinds.h"
#include "playerdata/player_auth_service.h"
#include "shop/summon/sheet_summon.h"
#include "sidemodes/land/screen_world_land.h"
#include "social/mail/mail_views.h"
#include "social/quests/quest_views.h"
#include "uikit/ads_service.h"
#include "uikit/turns.h"

extern const ModalType modal_account;

namespace {

// What the bool of every PointAt… function in this file means. true: an open view has been told to show the tutorial's hand. false: there is
// nothing to point at now, for example because the right view is not open or the goal is reached.

// Whether the message's value, a T, is the target of a lesson's goal.
template <class T>
bool IsTarget(const Message& message, int target) {
    return static_cast<int>(message.As<T>()) == target;
}

// ---------------------------------------------------------------- the home screen

// 1 when the player has claimed this main quest, otherwise 0.
std::optional<int> QuestClaimProgress(int quest) { return Asked().currentMainQuestId() > quest; }
// Points at the banner of the main quest. False while the quest's reward can't be claimed or the banner is hidden.
bool PointAtBanner(TutorialUpdater&, int) {
    auto* banner = FindVisible<MainQuestUIManager>();
    if (!banner || !PlayerService::Of<QuestService>().IsCurrentMainQuestClaimable()) return false;
    banner->ShowTutorialClaimMainQuest();
    return true;
}

// The level to which the player has upgraded this EnhanceStatType.
std::optional<int> StatLevel(int line) {
    return PlayerService::Of<PlayerStatsService>().GetEnhanceStatLevel(static_cast<EnhanceStatType>(line));
}
// Whether the player has the gold for the next level of this EnhanceStatType.
bool CanPayStat(int line) {
    return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(
        MoneyType::gold, PlayerService::Of<PlayerStatsService>().GetCostEnhance(static_cast<EnhanceStatType>(line)));
}

// Points at the bar's button of the open page, which closes it: the stats' lines and the side buttons are only on the home screen.
bool PointAtOpenSheetButton() {
    auto* bar = FindVisible<SheetMainMenuController>();
    if (!bar) return false;
    const auto open = std::ranges::find_if(bar->buttons, [](const auto& button) { return button->IsButtonActive(); });
    return open != bar->buttons.end() && (bar->ShowHandCloseSheet((*open)->sheetType), true);
}
bool PointAtStat(TutorialUpdater& goal, int line) {
    auto* screen = ScreenMainMenu::FindOpen();
    const auto stat = static_cast<EnhanceStatType>(line);
    if (!screen || goal.IsComplete()) return false;
    if (!UIService::IsInMainMenu()) return PointAtOpenSheetButton();
    screen->ShowTutorialEnhanceStat(stat, -1).Forget();
    return true;
}

// Points at the exit of the painted map, which has neither the menu bar nor the side menu. False while a modal is open.
bool PointAtExit(ScreenWorldLand& map) { return !IsAnyModalOpen() && (map.ShowTutorialQuit().Forget(), true); }

// Points the tutorial's hand at the menu bar's button for this SheetType, or at the exit of the painted map, which hides the menu bar. False if
// neither can be seen, or if the button's page is open already.
bool PointAtSheetButton(TutorialUpdater&, int sheet) {
    if (auto* map = FindVisible<ScreenWorldLand>()) return PointAtExit(*map);
    auto* bar = FindVisible<SheetMainMenuController>();
    if (!bar || bar->IsSheetTypeInActive(static_cast<SheetType>(sheet))) return false;
    bar->ShowTutorialHand(static_cast<SheetType>(sheet));
    return true;
}

// Hides the tutorial's hand that PointAtSheetButton has shown, at the menu bar or on the painted map.
void HideSheetHand(int) {
    if (auto* bar = FindVisible<SheetMainMenuController>()) bar->HideTutorialHand();
    HideMapHand();
}

SheetCustomMenuBarController* FindTabsWith(int sheet) {
    std::vector<SheetCustomMenuBarController*> all;
    engine::Game::Current().Interface().GetAllBelow(all, false);
    const auto found =
        std::ranges::find_if(all, [sheet](const auto* tabs) { return tabs->IsSheetTypeInThis(static_cast<SheetType>(sheet)); });
    return found == all.end() ? nullptr : *found;
}
// The count for a lesson that asks the player to open a tab: 1 while the tab is open, else 0.
std::optional<int> TabOpeningProgress(int sheet) {
    const auto* tabs = FindTabsWith(sheet);
    return tabs && tabs->IsSheetTypeInActive(static_cast<SheetType>(sheet));
}
// Points the hand at the tab that opens this sheet. False if the tab can't be seen or is open already.
bool PointAtTab(TutorialUpdater&, int sheet) {
    auto* tabs = FindTabsWith(sheet);
    if (!tabs || tabs->IsSheetTypeInActive(static_cast<SheetType>(sheet))) return false;
    tabs->ShowTutorialHand(static_cast<SheetType>(sheet));
    return true;
}

// Points the hand at the door of an ExpeditionType on the expedition page. False while that page is not open.
bool PointAtExpeditionDoor(TutorialUpdater&, int door) {
    auto* plan = FindVisible<SheetExpedition>();
    return plan && (plan->ShowTutorialHand(static_cast<ExpeditionType>(door)).Forget(), true);
}

// Points the hand at the home screen's button for a feature or, from the map or an open page, at the way back there. False while the player
// can't go there.
bool PointAtSideButton(TutorialUpdater&, int feature) {
    if (auto* map = FindVisible<ScreenWorldLand>()) return PointAtExit(*map);
    auto* screen = ScreenMainMenu::FindOpen();
    if (!screen || IsAnyModalOpen()) return false;
    if (!UIService::IsInMainMenu()) return PointAtOpenSheetButton();
    screen->ShowTutorialOpenFunction(static_cast<FeatureType>(feature)).Forget();
    return true;
}

void HideSideButtonHand(int) {
    HideMapHand();
    if (auto* screen = ScreenMainMenu::FindOpen()) screen->HideTutorialOpenFunction();
}

// Points at an entry of the side menu or, while that is folded, at the hub's button that unfolds it.
template <Task<> (ExpandSettingContainer::*ShowEntry)()>
bool PointAtSideMenu() {  // false if there is nothing to point at
    if (auto* map = FindVisible<ScreenWorldLand>()) return PointAtExit(*map);
    if (IsAnyModalOpen()) return false;
    if (auto* menu = FindVisible<ExpandSettingContainer>()) {
        (menu->*ShowEntry)().Forget();
        return true;
    }
    auto* hub = FindVisible<ActivityHubMainMenu>();
    return hub && (hub->ShowTutorialHand(), true);
}
// Takes away the hand that PointAtSideMenu has shown, wherever it points.
void HideSideMenuHand(int) {
    HideMapHand();
    if (auto* hub = FindVisible<ActivityHubMainMenu>()) hub->HideTutorialHand();
    if (auto* menu = FindVisible<ExpandSettingContainer>()) menu->HideTutorialHand();
}

// The hand points the way to the account page for half a minute from `since` on, once per run of the game, and also whenever the settings are
// open. `since` is below 0 until the hand first appears, and begins anew while the side menu is open.
struct AccountOffer {
    double since = -1;
};
// Whether the hand may point the way to the account page now.
bool IsAccountOffered(int) {
    constexpr double kSeconds = 30;
    const double since = Singleton::Of<AccountOffer>().since;
    return since < 0 || engine::Game::Current().UnscaledNow() - since < kSeconds || FindVisible<ModalSetting>();
}
bool PointAtSetting(TutorialUpdater&, int) {
    if (!PointAtSideMenu<&ExpandSettingContainer::ShowTutorialHandAtSetting>()) return false;
    double& since = Singleton::Of<AccountOffer>().since;
    if (since < 0 || FindVisible<ExpandSettingContainer>()) since = engine::Game::Current().UnscaledNow();
    return true;
}

// Shows the player, on the page of the settings, where to connect an account. Reached when he opens that page or has an account.
class TutorialOpenAccountUpdater final : public DialogUpdater {
    bool _isDialogShown = false;
    void RegisterEvents() override {
        Listen(TutorialMessageId::tutorial_modal_opened, [this](const Message& m) {
            if (m.As<ModalType>() == modal_account) UpdateProgress(1);
        });
    }
    void TriggerAfterInitData() override {
        if (PlayerAuthService::IsAccountConnected(AuthBinding::google) || PlayerAuthService::IsAccountConnected(AuthBinding::apple))
            UpdateProgress(1);
    }
    bool TriggerCondition() override {  // points at the account's button, if the settings are open
        auto* page = FindVisible<SheetSetting>();
        if (!page || FindVisible<ModalSetting>() == nullptr) return false;
        page->ShowTutorialAccount();
        ShowDialogOnce(_isDialogShown, "tutorial_account_linking_dialog", BoardPosition::bottom);
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* page = FindVisible<SheetSetting>()) page->HideTutorialHand();
    }
};

// 1 if no letter with a gift is left to be claimed, otherwise 0. Letters whose gift costs an ad do not count.
std::optional<int> GetProgressOfReadingMail(int) {
    return PlayerService::Of<MailService>().GetShowNotificationType() != ShowNotificationType::dot;
}
// Shows the tutorial's hand at the mail, or on the way there. False if there is nothing to point at.
bool PointAtMail(TutorialUpdater&, int) {
    if (auto* mail = FindVisible<ModalMailUI>()) {
        mail->DoTutorial().Forget();
        return true;
    }
    return PointAtSideMenu<&ExpandSettingContainer::ShowTutorialHandAtMail>();
}

// Teaches double speed: with three dialogs the first time, later only with the hand.
class TutorialUseX2SpeedUpdater final : public DialogUpdater {
    static constexpr int MAX_DIALOG_SHOW = 3;  // the number of dialogs, which are shown one after the other
    int _dialogShowed = 0;                     // how many of the dialogs have been shown
    bool _isShowingDialogs = false;
    void RegisterEvents() override {
        Listen(MessageId::ads_x2_speed_change, [this](const Message&) { UpdateProgress(1); });
    }
    void TriggerAfterInitData() override {
        TutorialService& lessons = PlayerService::Of<TutorialService>();
        if (lessons.IsUsedX2SpeedFree() || PlayerService::Of<AdsService>().CanActiveRemoveAd()) UpdateProgress(1);
        if (IsComplete() || lessons.IsX2SpeedInterrupt()) return;
        _isShowingDialogs = true;
        ShowFirstDialog(Life()).Forget();
    }
    // Waits until no page is open, so that the dialog covers nothing the player is reading.
    Task<> ShowFirstDialog(std::weak_ptr<bool> life) {
        while (Turns::IsAnyPageOpen()) co_await engine::NextFrame(engine::Game::Current().Forever());
        if (life.expired()) co_return;
        PlayerService::Of<TutorialService>().FirstTriggerX2SpeedTutorial();
        ShowNextDialog();
    }
    // Shows the next dialog. The last one says what to tap, so the hand appears together with it.
    void ShowNextDialog() {
        const bool isLast = ++_dialogShowed == MAX_DIALOG_SHOW;
        const Action next = isLast ? Action() : [this] { ShowNextDialog(); };
        ShowDialog("tutorial_x2_speed_dialog_" + std::to_string(_dialogShowed), BoardPosition::bottom, next, 0.55f);
        if (!isLast) return;
        _isShowingDialogs = false;
        PlayerService::Of<TutorialService>().UpdateHandSoon();
    }
    bool TriggerCondition() override {  // points at the button for double speed, if no page covers it
        auto* hub = FindVisible<ActivityHubMainMenu>();
        if (!hub || _isShowingDialogs || IsComplete() || IsAnyModalOpen()) return false;
        hub->ShowTutorialHandAtX2Speed();
        return true;
    }
    void TriggerAfterFinish() override {
        if (auto* hub = FindVisible<ActivityHubMainMenu>()) hub->HideTutorialHand();
    }
};

// Shows one dialog. Without a text key the goal is complete at once. With INFINITY_REQUIRE it accompanies the step's other goals: its
// dialog opens when the hand appears, once per run of the game.
class TutorialShowDialogUpdater final : public DialogUpdater {
    struct ShownDialogs {                // kept until the game is closed
        std::set<std::string> textKeys;  // keys of the dialogs that were shown
    };
    // Whether the dialog only explains the step's other goals. If not, closing the dialog is a goal of its own.
    bool AccompaniesOtherGoals() const { return TutorialData.requireNumber == TutorialConstant::INFINITY_REQUIRE; }
    bool _isDialogDue = false;
    void ExplainGoal() override {
        if (AccompaniesOtherGoals() && !std::exchange(_isDialogDue, true)) ShowDialogSoon(Life()).Forget();
    }
    // Opens the dialog half a second after the hand has appeared, and not before a page that was just opening has been closed. If the hand
    // has moved on by then, the player knows the way and needs no dialog.
    Task<> ShowDialogSoon(std::weak_ptr<bool> life) {
        engine::Life& forever = engine::Game::Current().Forever();
        const engine::Object* shown = nullptr;
        do {  // repeats the wait if the tutorial's hand has appeared during it: the hand has to be seen for a moment before the dialog
            co_await engine::Frames(6, forever);
            shown = TutorialHand::PointedWidget();
            co_await engine::Delay(engine::Unscaled{0.5}, forever);
            while (Turns::IsAnyPageOpen() && !IsAnyModalOpen()) co_await engine::NextFrame(forever);  // activities close without a message
            if (life.expired()) co_return;
        } while (!shown && TutorialHand::PointedWidget());
        _isDialogDue = false;
        const bool isStillThere = shown && shown == TutorialHand::PointedWidget() && !IsAnyModalOpen();
        if (isStillThere && Singleton::Of<ShownDialogs>().textKeys.insert(TutorialData.extraContent).second)
            ShowDialog(TutorialData.extraContent, static_cast<BoardPosition>(TutorialData.targetId));
    }
    void TriggerAfterInitData() override {
        if (AccompaniesOtherGoals()) return;
        if (TutorialData.extraContent.empty()) return UpdateProgress(1);
        ShowDialog(TutorialData.extraContent, static_cast<BoardPosition>(TutorialData.targetId), [this] { UpdateProgress(1); });
    }
};

// ---------------------------------------------------------------- gear, skills, pets

// The visible view of class V that shows gear of this GearType; null if there is none.
template <class V>
V* FindVisibleGearView(int type) {
    std::vector<V*> all;
    engine::Game::Current().Interface().GetAllBelow(all, false);
    const auto found = std::ranges::find(all, static_cast<GearType>(type), &V::gearType);
    return found == all.end() ? nullptr : *found;
}

// The progress of the goal to wear a piece of gear of this type: 1 when the hero wears one, else 0.
std::optional<int> WearGearProgress(int type) {
    return PlayerService::Of<GearService>().GetEquipped(static_cast<GearType>(type)) != GearConstant::EQUIP_NONE;
}
// Points the tutorial's hand at the next button for wearing gear of this GearType. False if no page of such gear is open, or a piece is worn.
bool PointAtGear(TutorialUpdater&, int type) {
    if (*WearGearProgress(type)) return false;
    if (auto* detail = FindVisibleGearView<ModalGearDetailUI>(type)) {
        detail->ShowTutorialHand();
        return true;
    }
    auto* list = FindVisibleGearView<ModalGearUI>(type);
    return list && (list->ShowTutorialHand(), true);
}

// Points the hand at the button that enhances all gear of this GearType. False if the list of gear is not open, no piece is worn, the goal is
// reached or nothing can be enhanced.
bool PointAtEnhanceAll(TutorialUpdater& goal, int type) {
    auto* list = FindVisibleGearView<ModalGearUI>(type);
    if (!list || goal.IsComplete() || !*WearGearProgress(type)) return false;
    if (!PlayerService::Of<GearService>().Ladder(static_cast<GearType>(type)).CanEnhanceAll()) {  // nothing is left to do
        goal.UpdateProgress(1);
        return false;
    }
    list->ShowEnhanceAllTutorialHand();
    return true;
}
// Points the hand at the button that closes the list of gear of this GearType, if that list is open.
void PointAtCloseButton(int type) {
    if (auto* list = FindVisibleGearView<ModalGearUI>(type)) list->ShowCloseModal();
}

// The progress of the goal to equip any skill, or any pet: 1 when one is equipped, else 0.
template <class Service, bool (Service::*IsAnyEquipped)() const>
std::optional<int> EquipAnythingProgress(int) {
    return (PlayerService::Of<Service>().*IsAnyEquipped)();
}
// Helps to equip a skill or a pet: points into the open view of one or, if there is none, at a card or a socket of their page.
template <class Detail, class Page>
bool PointAtEquippable(TutorialUpdater& goal, int) {
    if (goal.IsComplete()) return false;
    if (auto* detail = FindVisible<Detail>()) {
        detail->ShowTutorialHand();
        return true;
    }
    auto* page = FindVisible<Page>();
    return page && (page->ShowTutorialHand(), true);
}
// Hides the hand again, whatever the goal's target is.
template <class Page>
void HideTutorialHandOnPage(int) {
    if (auto* page = FindVisible<Page>()) page->HideTutorialHand();
}

// Points the tutorial's hand at the pool of this GachaType; -1: at the one from which the player has drawn least. False if
// the page is not open or the goal is reached.
bool PointAtSummonPool(TutorialUpdater& goal, int pool) {
    auto* page = FindVisible<SheetSummon>();
    return page && !goal.IsComplete() && (page->ShowTutorialHand(pool, false, true).Forget(), true);
}

// ---------------------------------------------------------------- dungeons, collections

// 1 when the player has won the first level of this dungeon, otherwise 0.
std::optional<int> BeatDungeonProgress(int dungeon) {
    return PlayerService::Of<DungeonService>().GetCurrentDungeonLevel(static_cast<GameplayMode>(dungeon)) > 1;
}
bool HasKey(int dungeon) {
    return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(
        DungeonService::GetDungeonKey(static_cast<GameplayMode>(dungeon)), BigNumber::One());
}
// Points the tutorial's hand at the next button on the way into this dungeon. False if neither the list of dungeons nor a
// dungeon's own page is open, or if the goal is reached.
bool PointAtDungeon(TutorialUpdater& goal, int dungeon) {
    const auto mode = static_cast<GameplayMode>(dungeon);
    if (goal.IsComplete()) return false;
    if (auto* level = FindVisible<ModalDungeonEntrance>()) {
        if (mode == GameplayMode::trait_dungeon) {
            Pub(&goal, TutorialMessageId::trait_dungeon_click_battle);
            return true;
        }
        level->ShowTutorialHand().Forget();
        return true;
    }
    auto* page = FindVisible<SheetDungeonSelectUI>();
    return page && (page->ShowTutorialHand(mode, false).Forget(), true);
}

// 1 when the player has raised the level of any item set, otherwise 0.
std::optional<int> RaiseAnyItemSetProgress(int) {
    auto& sets = PlayerService::Of<ItemLinkingService>();
    for (const ItemLinkingType type : ITEM_LINKING_TYPES)
        for (const auto& [id, set] : sets.GetSets(type))
            if (sets.GetLinkingLevel(type, id) > 0) return true;
    return false;
}
bool CanLevelUpAnyItemSet(int) {
    return std::ranges::any_of(
        ITEM_LINKING_TYPES, [](ItemLinkingType type) { return PlayerService::Of<ItemLinkingService>().CanEnhanceAll(type); });
}
// Points the tutorial hand at an item set that can be enhanced. False if the page of the sets isn't open or the goal is reached.
bool PointAtSetToEnhance(TutorialUpdater& goal, int) {
    auto* page = FindVisible<SheetLinkingUI>();
    return page && !goal.IsComplete() && (page->ShowTutorialHand(), true);
}

}  // namespace

// The lessons about the home screen, gear, skills, pets, summons, dungeons and collections.
void AddEarlyFeatureKinds(LessonKinds& kinds) {
    using T = TutorialType;
    using M = MessageId;
    using L = TutorialMessageId;
    kinds[T::claim_main_quest] = {
        .reached = QuestClaimProgress,
        .countedMessages = {{M::on_main_quest_update}},
        .usesReachedAsCount = true,
        .point = PointAtBanner,
        .hide =
            [](int) {
                if (auto* banner = FindVisible<MainQuestUIManager>()) banner->HideTutorialClaimMainQuest();
            },
    };
    kinds[T::enhance_stat] = {
        .reached = StatLevel,
        .countedMessages = {{M::player_stat_enhance_success}},
        .usesReachedAsCount = true,
        .isPossible = CanPayStat,
        .point = PointAtStat,
        .hide =
            [](int) {
                if (auto* screen = ScreenMainMenu::FindOpen()) screen->HideTutorialEnhanceStat();
            },
    };
    kinds[T::open_main_sheet] = {
        .countedMessages = {{L::main_sheet_opened, IsTarget<SheetType>}}, .point = PointAtSheetButton, .hide = HideSheetHand};
    kinds[T::open_other_sheet] = {
        .reached = TabOpeningProgress,
        .countedMessages = {{L::sheet_opened}},
        .usesReachedAsCount = true,
        .point = PointAtTab,
        .hide =
            [](int sheet) {
                if (auto* tabs = FindTabsWith(sheet)) tabs->HideTutorialHand();
            },
    };
    kinds[T::open_expedition_function] = {.countedMessages = {{L::tutorial_expedition_opened, IsTarget<ExpeditionType>}},
        .point = PointAtExpeditionDoor,
        .hide = HideTutorialHandOnPage<SheetExpedition>};
    kinds[T::open_function_main_menu] = {.point = PointAtSideButton, .hide = HideSideButtonHand};
    kinds[T::open_setting] = {.isPossible = IsAccountOffered, .point = PointAtSetting, .hide = HideSideMenuHand};
    kinds[T::open_account] = MakeDialogKind<TutorialOpenAccountUpdater>();
    kinds[T::mail] = {
        .reached = GetProgressOfReadingMail, .countedMessages = {{L::done_tut_mail}}, .point = PointAtMail, .hide = HideSideMenuHand};
    kinds[T::use_x2_speed] = MakeDialogKind<TutorialUseX2SpeedUpdater>();
    kinds[T::show_dialog] = MakeDialogKind<TutorialShowDialogUpdater>();

    kinds[T::open_gear_inventory] = {
        .countedMessages = {{L::tutorial_gear_inventory_opened, IsTarget<int>}}, .hide = HideTutorialHandOnPage<SheetHeroInforUI>};
    kinds[T::open_gear_inventory].point = [](TutorialUpdater&, int slot) {
        auto* page = FindVisible<SheetHeroInforUI>();
        return page && !IsAnyModalOpen() && (page->ShowTutorialHand(slot), true);
    };
    kinds[T::equip_gear] = {
        .reached = WearGearProgress,
        .countedMessages = {{M::gear_weapon_equipped}, {M::gear_armor_equipped}},
        .usesReachedAsCount = true,
        .isPossible =
            [](int type) { return PlayerService::Of<GearService>().GetBest(static_cast<GearType>(type)) != GearConstant::EQUIP_NONE; },
        .point = PointAtGear,
    };
    kinds[T::enhance_gear] = {
        .countedMessages = {{M::gear_weapon_enhanced, [](const Message&, int type) { return type == static_cast<int>(GearType::weapon); }},
            {M::gear_armor_enhanced, [](const Message&, int type) { return type == static_cast<int>(GearType::armor); }}},
        .point = PointAtEnhanceAll,
        .hide = PointAtCloseButton,
    };
    kinds[T::equip_skill] = {
        .reached = EquipAnythingProgress<SkillService, &SkillService::IsHaveSkillEquipped>,
        .countedMessages = {{M::skill_equipped}},
        .point = PointAtEquippable<ModalSkillDetail, SheetSkillUI>,
        .hide = HideTutorialHandOnPage<SheetSkillUI>,
    };
    kinds[T::equip_pet] = {
        .reached = EquipAnythingProgress<PetService, &PetService::IsHavePetEquipped>,
        .countedMessages = {{M::pet_equipped}},
        .point = PointAtEquippable<ModalPetDetail, SheetPetUI>,
        .hide = HideTutorialHandOnPage<SheetPetUI>,
    };
    kinds[T::summon] = {
        .reached = [](int pool) -> std::optional<int> { return Asked().gachaPulls(pool) > 0; },
        .countedMessages = {{M::on_gacha_success,
            [](const Message& m, int pool) { return static_cast<int>(m.As<GachaMessage>().gachaType) == pool; }}},
        .isPossible = [](int) { return PlayerService::Of<GachaService>().CanGachaPremium(); },
        .point = PointAtSummonPool,
        .hide = HideTutorialHandOnPage<SheetSummon>,
    };
    kinds[T::enter_dungeon] = {
        .reached = BeatDungeonProgress,
        .countedMessages = {{L::tutorial_dungeon_enter, IsTarget<GameplayMode>}},
        .isPossible = HasKey,
        .point = PointAtDungeon,
        .hide = HideTutorialHandOnPage<SheetDungeonSelectUI>,
    };
    kinds[T::item_linking_enhance] = {
        .reached = RaiseAnyItemSetProgress,
        .countedMessages = {{M::linking_enhance}},
        .isPossible = CanLevelUpAnyItemSet,
        .point = PointAtSetToEnhance,
        .hide =
            [](int) {
                if (auto* page = FindVisible<SheetLinkingUI>()) page->HideTutorial();
            },
    };
}
