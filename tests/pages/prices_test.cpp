// A button that costs more than the player has is grey. It still answers, and says what is missing.
#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"
#include "playerdata/player_auth_service.h"
#include "support/every_page.h"
#include "uikit/turns.h"

TEST(Prices, AreGreyWhileTheyCannotBePaid) {
    GameTest game;
    game.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::HoldWhile([] { return true; });
    PlayerService::Of<PlayerAuthService>().OnRename({}, "Berta", {}, {});  // uses up the free change of the name: the next one has a price
    game.Play(1);
    game.Tap("modal_pop_up_confirm/_buttonYes");
    game.Play(1);
    const std::map<std::string, std::string> buttons{
        {"modal_ascension", "ascensionBtn"}, {"modal_gacha_show_rewards", "_autoGachaBtn"}, {"modal_rename", "renameBtn"}};
    std::vector<std::string> pages;
    for (const auto& [page, button] : buttons) pages.push_back(page);
    const auto* grey = LoadSpriteService::LoadSprite("button_grey", "ui");
    for (const int owned : {0, 100'000}) {
        for (const MoneyType money : {MoneyType::gem, MoneyType::elder_stone})
            PlayerService::Of<MoneyService>().SetMoney(money, BigNumber(UnitType::normal, static_cast<float>(owned)));
        int seen = 0;
        const auto see = [&](std::string_view page) {
            const auto* button = game.Find<engine::Image>(std::string(page) + "/" + buttons.at(std::string(page)));
            ASSERT_TRUE(button) << page;
            EXPECT_EQ(button->GetSprite() == grey, owned == 0) << page << " with " << owned;
            ++seen;
        };
        OpenEveryPage(game, see, false, pages);
        EXPECT_EQ(seen, 3);
    }
}
