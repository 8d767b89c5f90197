// The mine's field, and what it does to the state that it shares with the rest of the mine.
#include "battle/manager_mode_base.h"
#include "sidemodes/mine/field/field_hud.h"
#include "sidemodes/mine/field/field_pages.h"
#include "sidemodes/mine/field/mine_tracking.h"
#include "support/game_test.h"
#include "support/record_events.h"
#include "uikit/ads_service.h"

extern const ModalType modal_mine_select_area, modal_mine_merchant, modal_mine_lose_area;

TEST(MineField, APlayFromTheChoiceOfItsAreaToItsRecord) {
    GameTest game;
    game.Start();
    game.Play(3);
    auto& mine = PlayerService::Of<MinerService>();
    PlayerService::Of<AdsService>().OnAddNewRemoveAd(-1);  // no ads for ever: what they pay comes at once
    std::vector<std::string> heard;
    for (const MessageId id : {MessageId::on_play_miner, MessageId::on_mine_use_item_consumable, MessageId::on_mine_remove_poison,
             MessageId::on_mine_run_out_of_time})
        Sub(&game, id, [&heard, id](const Message&) { heard.emplace_back(EnumName(id)); });
    mine.CheatUnlockArea(3, 4);

    UIService::OpenModal(modal_mine_select_area);
    game.Play(1);
    game.Tap("modal_mine_select_area/previousBtn");
    EXPECT_TRUE(game.IsShown("modal_mine_select_area/completedObj"));
    game.Tap("modal_mine_select_area/sweepBtn");  // claims the crystals of a cleared area without playing it again
    EXPECT_EQ(std::exchange(mine.RecordForPlayField().TimePlayFree, 0), 1);
    game.Tap("modal_mine_select_area/nextBtn");
    EXPECT_FALSE(game.IsShown("modal_mine_select_area/sweepBtn"));
    game.Tap("modal_mine_select_area/playBtn");
    game.Play(1);
    ASSERT_EQ(ManagerModeBase::instance->gameplayMode, GameplayMode::mine);
    ASSERT_TRUE(game.IsShown("screen_mine/quitBtn"));

    mine.RecordForPlayField().AddItemConsumable(ItemConsumableType::dynamite, 2);
    Pub(&game, MessageId::on_mine_spawn, MineSpawnMessage{5, 20, 300});
    EXPECT_EQ(game.TextOf("screen_mine/levelTxt"), "Level 5");
    game.Play(2);
    const std::string whole = game.TextOf("screen_mine/timeRemainUi");
    Pub(&game, MessageId::on_mine_start_count_down);
    game.Play(2);
    EXPECT_NE(game.TextOf("screen_mine/timeRemainUi"), whole);
    mine.RecordForPlayField().Gold = 300;
    Pub(&game, MessageId::on_mine_update_gold);
    game.Play(1);
    EXPECT_EQ(game.TextOf("screen_mine/scoreTxt"), "300");
    Pub(&game, MessageId::on_mine_get_poison, 4.f);
    Pub(&game, MessageId::on_mine_add_poison, 2.f);
    game.Play(2.5);  // at double speed
    EXPECT_TRUE(game.IsShown("screen_mine/timePoisonUI"));
    game.Play(1);
    EXPECT_FALSE(game.IsShown("screen_mine/timePoisonUI"));
    game.Tap("screen_mine/supplies[0]/useBtn");
    EXPECT_TRUE(mine.RecordForPlayField().SubItemConsumable(ItemConsumableType::dynamite));
    Pub(&game, MessageId::on_miner_item_consumable_update, ItemConsumableType::dynamite);
    EXPECT_EQ(game.TextOf("screen_mine/supplies[0]/quantityTxt"), "1");
    auto* signs = game.Find<MinerGameplayUIManager>("screen_mine");
    signs->OnGetObject({.quantity = 0, .isMoney = true});
    EXPECT_FALSE(game.IsShown("screen_mine/gains[0]"));
    signs->OnGetObject({.quantity = -5, .isMoney = true});
    game.Play(0.3);
    EXPECT_EQ(game.TextOf("screen_mine/gains[0]"), "-5");
    game.Play(15);
    EXPECT_FALSE(game.IsShown("screen_mine/gains[0]"));
    EXPECT_EQ(heard,
        (std::vector<std::string>{"on_play_miner", "on_mine_remove_poison", "on_mine_use_item_consumable", "on_mine_run_out_of_time"}));

    UIService::OpenModal(modal_mine_merchant);
    game.Play(1);
    for (int step = 0; step < 4; ++step) {  // the merchant explains his market in four steps, only once
        game.Tap("activity_tutorial_dialog/closeBtn");
        game.Play(0.5);
    }
    EXPECT_TRUE(mine.RecordForPlayField().IsTutorialMerchantActivated && game.IsShown("modal_mine_instruction_2"));
    game.Back();
    game.Play(1);
    game.Tap("modal_mine_merchant/nextBtn");
    game.Play(1);

    bool isAgain = false, isOver = false;
    UIService::OpenModal(modal_mine_lose_area, {ModalMineFinishData{3, 4, 10, true, [&] { isOver = true; }, [&] { isAgain = true; }}});
    game.Play(1);
    game.Tap("modal_mine_lose_area/adBtn");
    game.Play(1);
    EXPECT_TRUE(isAgain && !isOver);
    mine.SetTimePlay(PlayMineType::Free, false);
    EXPECT_EQ(mine.GetUsedFreeClaims(), 0);
    mine.SetTimePlay(PlayMineType::Free, true);
    EXPECT_EQ(mine.GetUsedFreeClaims(), 1);

    const auto& records = RecordEvents([](std::string_view event, const auto& p) {
        return event == "battle_end"
                   ? fmt::format("{} {} {} {}", p[0].second.AsText(), p[1].second.AsInt(), p[2].second.AsInt(), p[6].second.AsText())
                   : "";
    });
    MineTrackingAreaEnd record;
    record.stageId = 3;
    record.AddBattleInfo(MineParamTracking::RAT, 1);
    record.AddBattleInfo(MineParamTracking::RAT, 1);
    record.LogEnd(BattleEndResultEnum::win);
    EXPECT_EQ(records,
        (std::vector<std::string>{
            R"(MINE 3 1 {"cash":0,"ite10":0,"ite11":0,"ite12":0,"ite13":0,"obs1":2,"obs2":0,"obs3":0,"obs4":0,"obs5":0,"obs6":0,"obs7":0,"obs8":0,"obs9":0})"}));

    game.Tap("screen_mine/quitBtn");
    game.Play(1);
    EXPECT_EQ(game.Game().Speed(), 0);
    game.Tap("modal_pop_up_warning/_buttonYes");
    game.Play(2);
    EXPECT_EQ(ManagerModeBase::instance->gameplayMode, GameplayMode::campaign);
    EXPECT_GT(game.Game().Speed(), 0);
}
