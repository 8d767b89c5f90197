// The bar at the bottom and the sheets it opens, on a small interface of its own.
#include "app/register.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "home/mainmenu/screen_main_menu.h"
#include "support/bare_assets.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "support/record_events.h"
#include "uikit/sheet_custom_menu_bar_controller.h"

namespace {

struct PlainSheet : Sheet {
    DESCRIBE(PlainSheet)
    Task<> WillEnter(Args args) override {
        target = args.Or(0, -1);
        return {};
    }
    int target = -1;  // the number that the sheet was opened with; -1: none
};

class MenuBar : public testing::Test {
protected:
    // Errors that every test here causes, as its assets have neither tables nor a shop.
    const ExpectError noTables{"cannot be read"}, noShop{"sheet_shop"};
    const FreshFolder folder;
    engine::Game game{
        {.assets = MakeBareAssets(folder.path), .art = BINARY_DIR "/art", .saves = folder / "saves", .cloud = folder / "cloud"}};
    SheetMainMenuController* bar = nullptr;
    std::vector<bool> isInMainMenuHistory;  // the values that came with on_in_main_menu, in their order

    void Write(const std::string& key, const std::string& xml) { folder.Write("views/" + key + ".xml", xml); }
    MenuBar() {
        RegisterGame(game);
        game.GetTemplates().Register<PlainSheet>();
        Write("sheet_hero", "<PlainSheet size='10 10'/>");
        Write("sheet_pet", "<PlainSheet size='10 10'/>");
        Write("sheet_shop", "<object size='10 10'/>");  // a broken template: it has no sheet component
        std::string buttons;
        for (const char* type : {"sheet_hero", "sheet_pet", "sheet_shop", "sheet_skill"})
            buttons += fmt::format(
                "<MenuButtonUI name='{0}' sheetType='{0}'> <object name='nonClickObj'/> <object name='onClickObj'/> <Button "
                "name='clickBtn'/> </MenuButtonUI>",
                type);
        Write("bar", "<SheetMainMenuController> <SheetContainer name='sheetContainer'/> <object name='buttons'>" + buttons +
                         "</object> <TutorialHand name='handTutorial' active='false'> <object name='directions'/> </TutorialHand> "
                         "</SheetMainMenuController>");
        bar = game.GetTemplates().Make("bar", &game.Interface())->Get<SheetMainMenuController>();
        Sub(this, MessageId::on_in_main_menu, [this](const Message& m) { isInMainMenuHistory.push_back(m.As<bool>()); });
        bar->InitializeAsync().Forget();
        for (int i = 0; i < 6; ++i) game.Step(0.02);  // the bar makes one sheet in each frame
    }

    void Tap(SheetType type) {
        for (const auto& button : bar->buttons)
            if (button->sheetType == type) button->clickBtn->Click();
        game.Step(0.02);
    }
    std::string GetActiveButtons() const {
        std::string selected;
        for (const auto& button : bar->buttons)
            if (button->IsButtonActive()) selected += std::string(EnumName(button->sheetType)) + " ";
        return selected;
    }
};

TEST_F(MenuBar, OpensSwitchesAndCloses) {
    EXPECT_TRUE(UIService::IsInMainMenu());
    Tap(SheetType::sheet_hero);
    EXPECT_TRUE(bar->IsSheetTypeInActive(SheetType::sheet_hero));
    EXPECT_EQ(GetActiveButtons(), "sheet_hero ");
    EXPECT_FALSE(UIService::IsInMainMenu());
    bar->GoToSheet(SheetType::sheet_pet, 5).Forget();
    EXPECT_TRUE(bar->IsSheetTypeInActive(SheetType::sheet_pet));
    EXPECT_EQ(bar->sheetContainer->ActiveSheet()->Owner().Get<PlainSheet>()->target, 5);
    EXPECT_EQ(GetActiveButtons(), "sheet_pet ");
    Tap(SheetType::sheet_pet);
    EXPECT_EQ(GetActiveButtons(), "");
    EXPECT_EQ(isInMainMenuHistory, (std::vector{false, false, true}));
}

TEST_F(MenuBar, TapsAreReported) {
    const ExpectError expected("ActivitiesNotification");
    const auto& taps = RecordEvents([](std::string_view event, const auto& p) {
        return event == "button_click" ? p[0].second.AsText() + " " + p[1].second.AsText() : "";
    });
    Tap(SheetType::sheet_pet);
    Tap(SheetType::sheet_skill);
    EXPECT_EQ(taps, (std::vector<std::string>{"main_menu pets", "main_menu skill_galery"}));
}

TEST_F(MenuBar, ClosingAllSheetsLeadsBackToTheMainMenu) {
    EXPECT_FALSE(bar->CloseAllSheet());
    Tap(SheetType::sheet_hero);
    EXPECT_TRUE(bar->CloseAllSheet());
    EXPECT_TRUE(UIService::IsInMainMenu());
    EXPECT_EQ(isInMainMenuHistory, (std::vector{false, true}));
}

TEST_F(MenuBar, ASheetThatCannotBeShownLeavesTheBarAlive) {
    Tap(SheetType::sheet_hero);
    Tap(SheetType::sheet_shop);
    EXPECT_EQ(GetActiveButtons(), "sheet_hero ");  // the button of the sheet that is open
    Tap(SheetType::sheet_pet);
    EXPECT_TRUE(bar->IsSheetTypeInActive(SheetType::sheet_pet));
}

TEST_F(MenuBar, APlaceTheGameDoesNotHaveYetOpensNothing) {
    const ExpectError expected("ActivitiesNotification");
    Tap(SheetType::sheet_skill);
    EXPECT_EQ(GetActiveButtons(), "");
    EXPECT_TRUE(UIService::IsInMainMenu());
}

// Many tap twice, as on a computer's desktop. The second half must not close what the first has opened.
TEST(HomeButtons, ADoubleTapOpensAndStaysOpen) {
    using Kind = engine::InputEvent::Kind;
    GameTest game;
    game.Start();
    game.Play(1);
    std::vector<engine::Button*> sides;
    ScreenMainMenu::FindOpen()->hubUI->GetAllBelow(sides);
    for (engine::Button* button : sides) button->Owner().SetActive(true);  // so many that some lie in the drawer
    game.Play(1);
    const auto tapTwice = [&game](std::string_view name) {
        const engine::Vec2 at = game.Find(name)->WorldRect().Center();
        for (int tap = 0; tap < 2; ++tap) {
            game.Touch(Kind::Down, at);
            game.Play(0.05);
            game.Touch(Kind::Up, at);
            game.Play(0.1);
        }
        game.Play(1);
    };
    tapTwice("menu_hero");
    EXPECT_TRUE(game.IsShown("sheet_hero"));
    tapTwice("menu_hero");
    EXPECT_FALSE(game.IsShown("sheet_hero")) << "closes, and stays closed";
    tapTwice("moreBtn");
    EXPECT_TRUE(game.IsShown("hubUI/drawer"));
}

// In a window a page opens when its pictures are loaded. What the player does until then is ignored: the bars mark the page that opens.
TEST(PagesInAWindow, WhatComesWhileOneOpensIsIgnored) {
    using Kind = engine::InputEvent::Kind;
    GameTest game({.pace = {30}, .window = true});
    game.Start();
    game.Play(1);
    const auto press = [&game](Object& what) {
        const engine::Vec2 at = what.WorldRect().Center();
        game.Touch(Kind::Down, at);
        game.Touch(Kind::Up, at);
    };
    game.Tap("activity_hub_main_menu/expandBtn");
    game.Play(1);
    game.Tap("activity_expand_setting/settingBtn");
    game.Play(1);
    auto& tabs = *game.Find<SheetCustomMenuBarController>("modal_setting_2");
    press(tabs.buttons[1]->Owner());
    press(tabs.buttons[0]->Owner());
    game.Play(1);
    EXPECT_TRUE(tabs.IsSheetTypeInActive(tabs.buttons[1]->sheetType));
    EXPECT_NEAR(tabs.moveButton->Owner().WorldPosition().x, tabs.buttons[1]->Owner().WorldPosition().x, 2);
    game.Back();
    game.Play(1);

    press(*game.Find("menu_hero"));
    game.Touch(Kind::Back, {});
    game.Play(1);
    EXPECT_TRUE(game.IsShown("sheet_hero"));
    EXPECT_TRUE(game.Find<MenuButtonUI>("menu_hero")->IsButtonActive());
    game.Back();
    game.Play(1);
    EXPECT_FALSE(game.IsShown("sheet_hero"));
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0) << "the game asks whether to quit";

    press(*game.Find("menu_hero"));
    Pub(this, MessageId::close_all_main_menu_sheet);  // as a tap on advice does that leads to the home screen
    game.Play(1);
    EXPECT_FALSE(game.IsShown("sheet_hero"));
    EXPECT_FALSE(game.Find<MenuButtonUI>("menu_hero")->IsButtonActive());

    game.Device().clock = game.Device().clock + engine::Duration::FromSeconds(7200);
    ScreenMainMenu::FindOpen()->idleRewardBtn->Owner().SetActive(true);  // as it does within ten seconds
    press(*game.Find("topBar/hero/btn"));
    press(*game.Find("idleRewardBtn"));
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_my_info"));
    EXPECT_TRUE(game.IsShown("idleRewardBtn")) << "the chest has gone without having been opened";
}

TEST(PagesInAWindow, WhoTapsAgainAfterAnIgnoredTapGetsHisPage) {
    using Kind = engine::InputEvent::Kind;
    GameTest game({.pace = {30}, .window = true});
    Asked().maxCampaignStage = [] { return 999'999; };  // the whole bar is open
    game.Start();
    game.Play(1);
    const auto press = [&game](std::string_view name) {
        const engine::Vec2 at = game.Find(name)->WorldRect().Center();
        game.Touch(Kind::Down, at);
        game.Touch(Kind::Up, at);
    };
    press("menu_hero");
    for (int tap = 0; tap < 6; ++tap) {  // the first comes while the heroes' page is still opening
        press("menu_shop");
        game.Play(0.2);
    }
    game.Play(1);
    EXPECT_TRUE(game.IsShown("sheet_shop"));
}

}  // namespace
