#include <fstream>

#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "home/developer/cheat_tabs.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"

namespace {

struct DeveloperPanel : testing::Test {
    GameTest game;
    void SetUp() override {
        game.Start();
        PlayerService::ChangeCheatStatus();
        game.Play(0.5);
        game.Tap("activity_hub_main_menu/cheatButton/button");
        game.Play(1);
    }
    void Do(const std::string& tab, std::initializer_list<std::pair<const char*, const char*>> fields, const char* button) {
        for (const auto& [field, text] : fields) game.Type("modal_cheat/" + tab + "/" + field, text);
        game.Tap("modal_cheat/" + tab + "/" + button);
        game.Play(0.2);
    }
};

}  // namespace

TEST_F(DeveloperPanel, StepsIntoAnyEvening) {
    Do("CheatMoney", {{"dropDown", "gem"}, {"unitTypeDropDown", "normal"}, {"idInput", "1000"}}, "addMoneyBtn");
    EXPECT_EQ(PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble(), 1000);
    Do("CheatHero", {{"dropDown", "105"}, {"inputLevel", "80"}}, "earnBtn");
    game.Play(1);
    game.Tap("activity_preview_hero");  // closes the page that presents the new hero
    game.Play(0.5);
    game.Tap("modal_cheat/CheatHero/levelBtn");
    EXPECT_EQ(PlayerService::Of<HeroService>().GetHeroLevel(105), 80);
    Do("CheatWeapon", {}, "earnAllBtn");
    EXPECT_NE(PlayerService::Of<GearService>().GetBest(GearType::weapon), -1);
    Do("CheatCampaign", {{"idInput", "20101"}}, "setLevelBtn");
    EXPECT_EQ(PlayerService::Of<CampaignService>().GetMaxStage(), 20101);
}

// Whatever is typed into the fields, the game at most shows a message, goes on, and starts again afterwards.
TEST_F(DeveloperPanel, BearsAnything) {
    const ExpectError none("there is no");  // errors about things that do not exist are allowed
    engine::LogError("there is no harm in it");
    for (const char* text : {"", "0", "-1", "9999999999", "x"})
        for (const CheatTab& tab : GetCheatTabs()) {
            if (tab.name == "CheatDelete" || tab.name == "CheatToolSaveLoad" || tab.name == "CheatGameplayMode") continue;
            CheatInputs::Texts texts;
            for (const auto& field : tab.fields) texts[field.name] = field.options.empty() ? text : field.options.back();
            for (const auto& button : tab.buttons) button.press(CheatInputs(texts));
        }
    game.Play(5);
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(true);
    const GameTest::Options same{.saves = game.Saves(), .cloud = game.Game().GetOptions().cloud};
    game.Kill();
    GameTest again(same);
    again.Start();
    EXPECT_TRUE(again.PlayUntil(MessageId::enemy_campaign_die, 60));
}
