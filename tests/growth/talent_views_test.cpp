// The pages of talents and research, as a player uses them.
#include "economy/money_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "growth/talents/modal_alchemy_ui.h"
#include "growth/talents/sheet_mastery_ui.h"
#include "heroes/hero_service.h"
#include "home/mainmenu/sheet_expedition.h"
#include "support/game_test.h"

extern const ModalType modal_alchemy;

namespace {

void SetMoney(MoneyType type, int amount) { PlayerService::Of<MoneyService>().SetMoney(type, BigNumber(UnitType::normal, amount)); }

struct TalentViews : testing::Test {
    GameTest game;
    void SetUp() override {
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
        Asked().maxCampaignStage = [] { return 30101; };
    }
    template <class T>
    T& Open(const char* sheet) {
        T& page = *game.Game().GetTemplates().Make(sheet, game.Find("Screens"))->template Get<T>();
        page.Initialize({}).Forget();
        page.WillEnter({}).Forget();
        game.Play(0.5);
        return page;
    }
};

}  // namespace

TEST_F(TalentViews, PointsAreSpentAndBoughtBack) {
    PlayerService::Of<HeroService>().CheatLevelHero(101, 12);
    SetMoney(MoneyType::gem, 49);
    auto& sheet = Open<SheetMasteryUI>("sheet_mastery");
    const TalentNode& first = PlayerService::Of<MasteryService>().Mastery().Nodes()[0];
    EXPECT_EQ(sheet.masteryBoard->Selected(), first.id);
    EXPECT_FALSE(sheet.masteryBoard->resetBtn->IsInteractable());
    for (int i = 0; i < 3; ++i) game.Tap("masteryBoard/enhanceBtn");
    EXPECT_EQ(game.TextOf("masteryBoard/masterPointTxt"), "9");
    EXPECT_EQ(game.TextOf("masteryBoard/detail/levelTxt"), "3/10");

    game.Tap("masteryBoard/resetBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_pop_up_confirm")) << "49 gems";
    SetMoney(MoneyType::gem, 50);
    sheet.masteryBoard->Select(PlayerService::Of<MasteryService>().Mastery().Nodes().back().id);
    game.Tap("masteryBoard/resetBtn");
    game.Play(1);
    game.Tap("modal_pop_up_confirm/_buttonYes");
    game.Play(1);
    EXPECT_EQ(game.TextOf("masteryBoard/masterPointTxt"), "12");
    EXPECT_EQ(game.TextOf("masteryBoard/detail/levelTxt"), "0/10");
    EXPECT_EQ(sheet.masteryBoard->Selected(), first.id) << "he can begin again at once";

    EXPECT_FALSE(sheet.ascensionToggle->interactable);
    game.Tap("sheet_mastery/lockAscension");
    EXPECT_TRUE(sheet.masteryBoard->IsActive());
}

TEST_F(TalentViews, TheBoardOpensWithItsChosenNodeInView) {
    auto& tree = PlayerService::Of<MasteryService>().Mastery();
    tree.Points() = 150;
    while (tree.Points() > 5) tree.Learn(tree.GetFirstNodeToLearn());
    auto& sheet = Open<SheetMasteryUI>("sheet_mastery");
    const auto& board = *sheet.masteryBoard;
    const engine::Rect view = board.scroll->Owner().WorldRect();
    EXPECT_TRUE(view.Contains(board.Find(board.Selected())->Owner().WorldRect().Center()));
    EXPECT_TRUE(tree.CanLearn(board.Selected()));
}

TEST_F(TalentViews, WhileOneFlaskBrewsTheOthersCanOnlyBeRead) {
    SetMoney(MoneyType::ore, 40);
    auto& bench = PlayerService::Of<AlchemyService>();
    UIService::OpenModal(modal_alchemy);
    game.Play(1.5);  // until the time server has answered, without which no research begins
    EXPECT_FALSE(game.IsShown("modal_alchemy/skipGemBtn"));
    game.Tap("modal_alchemy/enhanceBtn");
    game.Play(1);
    EXPECT_TRUE(bench.IsBusy());
    EXPECT_TRUE(game.IsShown("modal_alchemy/skipGemBtn") && game.IsShown("modal_alchemy/adsBtn") && game.IsShown("modal_alchemy/working"));
    EXPECT_FALSE(game.IsShown("modal_alchemy/enhanceBtn"));
    game.Find<ModalAlchemyUI>("modal_alchemy")->board->Select(bench.Nodes()[1].id);
    EXPECT_FALSE(game.IsShown("modal_alchemy/enhanceBtn") || game.IsShown("modal_alchemy/skipGemBtn"));

    SetMoney(MoneyType::gem, 100);
    game.Find<ModalAlchemyUI>("modal_alchemy")->board->Select(bench.Nodes()[0].id);
    game.Tap("modal_alchemy/skipGemBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_alchemy_completed"));
    UIService::CloseModal();
    game.Play(1);
    game.Tap("modal_alchemy/enhanceBtn");  // the player has 10 ore and needs 60
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_not_enough_ore"));
    const auto& start = game.Find<engine::Image>("modal_alchemy/enhanceBtn")->sprite;
    const std::string grey = start;
    SetMoney(MoneyType::ore, 400);  // as if the player had bought ore on the page that has opened
    EXPECT_NE(start, grey);
}

TEST_F(TalentViews, WhatIsDoneWhileThePlayerWatchesIsToldOnce) {
    SetMoney(MoneyType::ore, 500);
    auto& bench = PlayerService::Of<AlchemyService>();
    SingleBehaviour::Of<TimeUpdateService>();
    UIService::OpenModal(modal_alchemy);
    game.Play(1.5);
    game.Tap("modal_alchemy/enhanceBtn");
    game.Play(bench.GetUpdateTimeRemain().TotalSeconds() + 2);
    EXPECT_EQ(bench.GetTotalLevel(), 1);
    EXPECT_TRUE(game.IsShown("modal_alchemy_completed"));
    UIService::CloseModal();
    game.Play(5);
    EXPECT_FALSE(game.IsShown("modal_alchemy_completed"));
    EXPECT_TRUE(game.IsShown("modal_alchemy/enhanceBtn"));
    EXPECT_FALSE(game.IsShown("modal_alchemy/working"));
}

TEST_F(TalentViews, ThePlanHasOneDoorForEachPlaceThatStands) {
    auto& plan = Open<SheetExpedition>("sheet_expedition");
    EXPECT_EQ(plan.expeditionItems.size(), engine::EnumMembers<ExpeditionType>().size());
    for (const auto& door : plan.expeditionItems) {
        const std::string name = "sheet_expedition/" + std::string(EnumName(door->expeditionType));
        EXPECT_EQ(game.IsShown(name), game.Game().GetTemplates().Has(door->page)) << name;
    }
    std::optional<ExpeditionType> entered;
    Sub(&game, TutorialMessageId::tutorial_expedition_opened, [&](const Message& m) { entered = m.As<ExpeditionType>(); });
    game.Tap("sheet_expedition/alchemy/enterBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_alchemy"));
    EXPECT_EQ(entered, ExpeditionType::alchemy);
}

// The player closes the game while research runs, and comes back the next day.
TEST(TalentsOfAnotherDay, AreDoneWhenThePlayerComesBackAndToldOnce) {
    FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    int first = 0;
    {
        GameTest game(options);
        game.Start();
        SetMoney(MoneyType::ore, 100);
        auto& bench = PlayerService::Of<AlchemyService>();
        first = bench.Nodes()[0].id;
        ASSERT_TRUE(bench.Learn(first).IsSuccess());
        game.Close();
    }
    {
        GameTest game(options);
        game.Device().clock = game.Device().clock + Duration::FromDays(1);
        game.Start();
        game.Play(5);
        auto& bench = PlayerService::Of<AlchemyService>();
        EXPECT_EQ(bench.GetLevel(first), 1);
        EXPECT_FALSE(bench.GetAllEffects().empty());
        UIService::OpenModal(modal_alchemy);
        game.Play(2);
        EXPECT_TRUE(game.IsShown("modal_alchemy_completed"));
        game.Play(3);  // until it is saved that the player has seen this page
        game.Kill();
    }
    GameTest game(options);
    game.Device().clock = game.Device().clock + Duration::FromDays(1);
    game.Start();
    EXPECT_EQ(PlayerService::Of<AlchemyService>().GetLevel(first), 1);
    UIService::OpenModal(modal_alchemy);
    game.Play(2);
    EXPECT_FALSE(game.IsShown("modal_alchemy_completed"));
}
