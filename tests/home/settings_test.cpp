// The settings and the player's name, as a player uses them.
#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "foundation/web_pages_config_data.h"
#include "home/setting/modal_setting.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/setting_service.h"
#include "support/game_test.h"

extern const ModalType modal_setting_2;

namespace {

SettingService& Settings() { return PlayerService::Of<SettingService>(); }
PlayerAuthService& Auth() { return PlayerService::Of<PlayerAuthService>(); }
MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

struct SettingViews : testing::Test {
    SettingViews() {
        game.Game().MakeCurrent();
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
    }
    void Open(ModalType modal) {
        UIService::OpenModal(modal);
        game.Play(1);
    }
    void Rename(const std::string& name) {
        game.Find<engine::TextInput>("modal_rename/field")->Set(name);
        game.Tap("modal_rename/renameBtn");
        game.Play(1);
        if (!game.IsShown("modal_pop_up_confirm")) return;
        game.Tap("modal_pop_up_confirm/_buttonYes");
        game.Play(1);
    }
    GameTest game;
};

TEST_F(SettingViews, ASwitchCountsAtOnceAndAfterARestart) {
    bool sleeps = true;
    Sub(this, MessageId::on_change_setting_auto_sleep_mode, [&](const Message& m) { sleeps = m.As<bool>(); });
    Open(modal_setting_2);
    EXPECT_TRUE(Settings().IsEnableBmg() && Settings().IsEnableSoundEffect() && Settings().IsEnableAutoSleepMode());
    game.Tap("sheet_setting/_bmgBtn");
    game.Tap("sheet_setting/_autoSleepBtn");
    EXPECT_FALSE(Settings().IsEnableBmg());
    EXPECT_FALSE(sleeps);
    Settings().UpdatePlayerCollection();  // reads the settings again from the player's record
    EXPECT_FALSE(Settings().IsEnableBmg());
    EXPECT_TRUE(Settings().IsEnableSoundEffect());
}

TEST_F(SettingViews, TheFirstNameIsFreeTheNextOnesCost) {
    Money().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 1500));
    Open(modal_setting_2);
    game.Tap("modal_setting_2/buttons[1]");
    game.Play(1);
    game.Tap("sheet_my_info/renameBtn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_rename/priceRename"), "Free");
    Rename("BADNAZIBOY");  // capital letters make no difference
    EXPECT_FALSE(Auth().IsRename());
    Rename("<b>Ada");
    EXPECT_EQ(Auth().GetPlayerName(), "<b>Ada");
    EXPECT_EQ(game.Find<Text>("sheet_my_info/playerName")->Get(), "<b>Ada");
    EXPECT_FALSE(game.Find<Text>("sheet_my_info/playerName")->markup);  // a name is drawn as it was typed
    EXPECT_EQ(Money().GetMoney(MoneyType::gem).GetValueInInteger(), 1500);
    EXPECT_EQ(game.TextOf("modal_rename/priceRename"), "1000");
    Rename("Bertha");
    EXPECT_EQ(Money().GetMoney(MoneyType::gem).GetValueInInteger(), 500);
    Rename("Cecilia");
    EXPECT_EQ(Auth().GetPlayerName(), "Bertha");  // 500 gems are not enough
}

TEST_F(SettingViews, HelpThanksOnlyOnce) {
    Open(modal_setting_2);
    EXPECT_TRUE(game.IsShown("sheet_setting/supportReward"));
    for (int tap = 0; tap < 2; ++tap) {
        game.Tap("sheet_setting/_supportBtn");
        game.Play(0.5);
        EXPECT_EQ(Money().GetMoney(MoneyType::gem).GetValueInInteger(), 500);
        EXPECT_FALSE(game.IsShown("sheet_setting/supportReward"));
    }
    EXPECT_EQ(game.Device().openedLink.substr(0, 8), "https://");
}

TEST_F(SettingViews, APageThatIsNotThereHasNoButton) {
    auto& pages =
        const_cast<Setting::WebPagesConfigData&>(Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::WebPagesConfigData>());
    for (const bool isThere : {true, false}) {
        Open(modal_setting_2);
        for (const char* button : {"sheet_setting/_policyBtn", "sheet_setting/_supportBtn"})
            EXPECT_EQ(game.IsShown(button), isThere) << button;
        UIService::CloseModal(false);
        pages = {};
    }
}

TEST(SettingsOfAPlayer, TheIdIsCopied) {
    GameTest game;
    game.Start();
    const std::string id = Auth().GetPlayerId();
    ASSERT_FALSE(id.empty());
    UIService::OpenModal(modal_setting_2);
    game.Play(1);
    game.Tap("modal_setting_2/copyBtn");
    EXPECT_EQ(game.Device().clipboard, id);
}

}  // namespace
