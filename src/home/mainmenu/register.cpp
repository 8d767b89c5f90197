#include "home/mainmenu/register.h"

#include "engine/templates.h"
#include "foundation/questions.h"
#include "home/developer/modal_cheat.h"
#include "home/mainmenu/activity_hub_main_menu.h"
#include "home/mainmenu/expand_setting.h"
#include "home/mainmenu/screen_main_menu.h"
#include "home/mainmenu/sheet_expedition.h"
#include "home/mainmenu/side_buttons.h"
#include "home/mainmenu/skill_bar.h"
#include "home/mainmenu/x2_speed_ads_ui.h"
#include "uikit/turns.h"

void RegisterMainMenu(engine::Game& game) {
    game.GetTemplates()
        .Register<SideButtons, ScreenMainMenu, SheetMainMenuController, PowerUI, UiStatRowElement, ActivityHubMainMenu, X2SpeedAdsUI,
            ExpandSettingController, ActivityExpandSetting, ExpandSettingContainer, ExpandSettingButton, SkillBar, UISkillElement,
            SheetExpedition, ExpeditionItem, ModalCheat, CheatTabUI, CheatButton>();
    // Gives UI::Model::PowerUI another name in templates, where PowerUI is the hero's portrait.
    static const engine::ComponentClass power = [] {
        engine::ComponentClass c = engine::ClassOf<UI::Model::PowerUI>();
        c.name = "PowerNumberUI";
        return c;
    }();
    game.GetTemplates().Register(power);
    Asked().goldCounter = &ActivityHubMainMenu::GoldPosition;
    Asked().gemCounter = &ActivityHubMainMenu::GemCounterPosition;
    Asked().pointAtStat = [](EnhanceStatType line) {
        constexpr float kSeconds = 3;
        ScreenMainMenu* home = ScreenMainMenu::FindOpen();
        if (!home) return;
        if (!UIService::IsInMainMenu()) home->CloseAllSheet();  // an open page covers the list of stats
        home->ShowTutorialEnhanceStat(line, kSeconds).Forget();
    };
    Turns::HoldWhile([] {  // no view opens by itself while the side menu is open, as the menu would cover it
        const auto* layer = ActivityContainer::TryFind(UiConstant::ActivitiesNotification);
        const auto* menu = layer ? layer->GetShown<ActivityExpandSetting>(EnumName(ActivityType::activity_expand_setting)) : nullptr;
        return menu && menu->expandSettingContainer->IsActive();
    });
    UIService::AddBackKeyStep(&ScreenMainMenu::HandleBackKey);
    UIService::AddBackKeyStep([&game] {  // the step that was added last is asked first
        auto* menu = game.Interface().GetBelow<ActivityExpandSetting>();
        return menu && menu->Collapse();
    });
    UIService::AddBackKeyStep([&game] {
        auto* sides = game.Interface().GetBelow<SideButtons>();
        return sides && sides->Fold();
    });
}
