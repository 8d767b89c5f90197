// The rows of the home screen on which the player buys levels of the hero's stats for gold: what a tap and a long press on them do.
#include "economy/money_service.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "home/mainmenu/ui_stat_row_element.h"
#include "support/game_test.h"

namespace {

struct Rows : testing::Test {
    GameTest game;
    PlayerStatsService& stats = PlayerService::Of<PlayerStatsService>();
    std::vector<int> raised;  // by how many levels each purchase raised the stat
    int toasts = 0;           // how often a message has made the power toast appear or change

    Rows() {
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
        UIService::OpenActivityAsync(ActivityType::activity_toast_power, false, UiConstant::ActivitiesNotification).Forget();
        Sub(this, MessageId::on_update_power, [this](const Message&) { ++toasts; });
    }
    void Give(const BigNumber& gold) { PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, gold); }
    UiStatRowElement& Show(EnhanceStatType line) {
        auto* row = game.Game().GetTemplates().Make("stat_row", &game.Game().Interface())->Get<UiStatRowElement>();
        row->Owner().SetName(std::string(EnumName(line)));
        for (StatRowModel* model : stats.GetSortedStatRowModels())
            if (model->EnhanceStatType == line) row->Initialize(model).Forget();
        return *row;
    }
    // From now on, `raised` gets an entry for each purchase: by how many levels it has raised this line.
    void RecordRaisedLevels(EnhanceStatType line) {
        Sub(this, MessageId::player_stat_enhance_success, [this, line, last = stats.GetEnhanceStatLevel(line)](const Message&) mutable {
            const int now = stats.GetEnhanceStatLevel(line);
            raised.push_back(now - last);
            last = now;
        });
    }
};

TEST_F(Rows, AHoldRaisesMoreAtOnceAndThePowerRisesAlong) {
    Give(BigNumber(UnitType::ZZ, 1));
    Show(EnhanceStatType::HEALTH_1);
    RecordRaisedLevels(EnhanceStatType::HEALTH_1);
    game.Hold("HEALTH_1/upgradeBtn", 8);
    ASSERT_GT(raised.size(), 110u);
    EXPECT_EQ(std::count(raised.begin(), raised.end(), 1), 100);
    EXPECT_EQ(raised[99], 1);
    EXPECT_EQ(raised[100], 10);
    EXPECT_GT(toasts, 100);
    raised.clear();
    game.Tap("HEALTH_1/upgradeBtn");
    EXPECT_EQ(raised, std::vector<int>{1});  // the next hold begins anew
}

TEST_F(Rows, WhoTapsOnAndOnIsToldThatHeMayHold) {
    Give(BigNumber(UnitType::ZZ, 1));
    Show(EnhanceStatType::ATTACK_1);
    const auto isToldAfter = [this](int taps) {
        for (int i = 0; i < taps; ++i) game.Tap("ATTACK_1/upgradeBtn");
        game.Play(0.5);
        return !game.TextOf("activity_toast_notification").empty();
    };
    UIService::OpenActivityAsync(ActivityType::activity_toast_notification, false, UiConstant::ActivitiesNotification).Forget();
    game.Play(0.5);
    EXPECT_FALSE(isToldAfter(4));
    EXPECT_TRUE(isToldAfter(4));
    game.Play(4);
    EXPECT_FALSE(isToldAfter(12)) << "once an evening";
}

TEST_F(Rows, WithoutGoldAPressDoesNothing) {
    Give({});
    Show(EnhanceStatType::ATTACK_1);
    const int before = stats.GetEnhanceStatLevel(EnhanceStatType::ATTACK_1);
    game.Tap("ATTACK_1/upgradeBtn");
    EXPECT_EQ(stats.GetEnhanceStatLevel(EnhanceStatType::ATTACK_1), before);
}

TEST_F(Rows, ALockedRowOpensWhenItsForerunnerHasComeFarEnough) {
    Give(BigNumber(UnitType::ZZ, 1));
    Show(EnhanceStatType::DOUBLE_SHOT);
    const auto& row = stats.GetHeroUpgradeStatsCsv(EnhanceStatType::DOUBLE_SHOT);
    const auto raise = [&](EnhanceStatType line, int levels) {
        int done = 0;
        stats.OnStatEnhance(line, stats.GetHeroUpgradeStatsCsv(line).maxLevel, levels, done);
    };
    EXPECT_TRUE(game.IsShown("DOUBLE_SHOT/lockObj"));
    EXPECT_NE(game.TextOf("DOUBLE_SHOT/unlockRequireTxt"), "");
    raise(EnhanceStatType::HEALTH_1, row.levelUnlock);
    raise(row.enhanceStatTypeUnlock, row.levelUnlock - 1 - stats.GetEnhanceStatLevel(row.enhanceStatTypeUnlock));
    EXPECT_TRUE(game.IsShown("DOUBLE_SHOT/lockObj"));
    raise(row.enhanceStatTypeUnlock, 1);
    EXPECT_FALSE(game.IsShown("DOUBLE_SHOT/lockObj"));
}

// A player has bought more levels, under an older table, than there are now.
TEST_F(Rows, WhoHasMoreLevelsThanThereAreKeepsThem) {
    const auto line = EnhanceStatType::ATTACK_3;
    const int most = stats.GetHeroUpgradeStatsCsv(line).maxLevel;
    stats.CheatStatLevel(line, most);
    const BigNumber attack = stats.GetPlayerStat(StatType::attack);
    stats.CheatStatLevel(line, most + 613);
    stats.UpdatePlayerCollection();
    EXPECT_GT(stats.GetPlayerStat(StatType::attack), attack);
    Show(line);
    EXPECT_EQ(game.TextOf("ATTACK_3/levelTxt"), fmt::format("Lv.{}", most + 613));
    EXPECT_EQ(game.TextOf("ATTACK_3/maxLevelTxt"), fmt::format("Max {}", most + 613));
    EXPECT_TRUE(game.IsShown("ATTACK_3/maxBtn"));
}

}  // namespace
