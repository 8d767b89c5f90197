// After the player has chosen another copy while he plays, every service is as after a start with that copy.
#include <regex>

#include "foundation/preferences.h"
#include "playerdata/accounts.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace {

// Shares with two places go on with the time, too.
std::string WithoutClocks(const std::string& text) { return std::regex_replace(text, std::regex("[0-9]+(:[0-9]{2})+|[0-9]+[.][0-9]{2}%"), "…"); }

// All that the pages of the game say.
std::map<std::string, std::string> ReadPages(GameTest& game) {
    game.Game().SetSpeed(0);  // the fight goes on elsewhere
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::C, 1));
    std::map<std::string, std::string> pages;
    OpenEveryPage(game, [&](std::string_view page) { pages[std::string(page)] = WithoutClocks(game.TextOf(page)); });
    return pages;
}

}  // namespace

TEST_F(Accounts, AnotherCopyCountsAtOnceForEveryService) {
    {
        GameTest game(first);
        game.Start();
        for (const auto& play : AfterMonths::All()) play();
        Turns::Clear();  // nothing comes over the account's page
        Bind(game, "marlo@example.org");
    }
    GameTest game(second);
    BindSecond(game);
    Choose(game, "cloudData");
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
    SaveFiles().Flush();
    const GameTest::Options third{.saves = folder / "third", .cloud = folder / "cloud"};
    fs::copy(second.saves, third.saves, fs::copy_options::recursive);
    fs::copy_file(fs::path(second.saves) += ".device", fs::path(third.saves) += ".device");
    const auto chosen = ReadPages(game);
    const engine::DateTime now = game.Device().clock;
    game.Kill();

    GameTest restarted(third);
    restarted.Device().clock = now - Duration::FromSeconds(10);
    restarted.Start();
    const auto expected = ReadPages(restarted);
    EXPECT_GT(expected.size(), 10u);
    for (const auto& [page, text] : expected) EXPECT_EQ(chosen.at(page), text) << page;
}
