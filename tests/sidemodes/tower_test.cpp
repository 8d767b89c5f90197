#include "campaign/campaign_service.h"
#include "economy/effect_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/ui/ui_service.h"
#include "shop/membership/membership_service.h"
#include "sidemodes/tower/modal_mini_game.h"
#include "support/features.h"
#include "support/game_test.h"

extern const ModalType modal_mini_game;

using enum MoneyType;

namespace {

struct Tower : testing::Test {
    static MiniGameService& Service() { return PlayerService::Of<MiniGameService>(); }
    static int AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }
    static void SetMoney(MoneyType money, int amount) {
        PlayerService::Of<MoneyService>().SetMoney(money, BigNumber(UnitType::normal, amount));
    }

    static ResultCode Clear(MoneyType tool, int row, int col) { return Service().Clear(tool, {row, col}, cleared); }
    static void ClearAllFog() {
        SetMoney(mini_game_magic_wand, 6);
        for (int row = 0; row < 6; ++row) Clear(mini_game_magic_wand, row, 0);
        SetMoney(mini_game_magic_wand, 0);
    }
    static void ClimbTo(int floor) {
        while (Service().GetFloor() < floor) {
            ClearAllFog();
            Service().ClaimChestReward();
            ASSERT_TRUE(Service().UnlockNewRoom());
        }
    }
    // What the player has of everything that the tower gives.
    static std::map<std::string, double> CountRewards() {
        std::map<std::string, double> purse;
        for (const MoneyType money : {ore, exp_shard, gem, mini_game_light_sphere, mini_game_magic_wand, mini_game_torch})
            purse[ResourceItem(money, {}).GetKeyCheckSame()] = PlayerService::Of<MoneyService>().GetMoney(money).GetValueInDouble();
        return purse;
    }
    inline static std::vector<Array2DIndex> cleared;
};

struct TowerPage : Tower {
    GameTest game;
    void Open(int floor) {
        IgnoreMissingFeaturePages();
        game.Start();
        PlayerService::Of<CampaignService>().CheatState(20501);
        ClimbTo(floor);
        if (floor > 1) Service().SetShowTutorial();
        Show();
    }
    void Show() {
        UIService::OpenModal(modal_mini_game);
        game.Play(1);
    }
    void BecomeMember() {
        PlayerService::Of<MembershipService>().OnPurchaseMembershipPack(UiConstant::Modals);
        for (int i = 0; i < 3; ++i) {  // closes the pages with the thanks and the present of the day
            game.Play(1.5);
            UIService::CloseAllModals();
        }
        game.Play(1);
        Show();
    }
    // The name of the widget of one patch of fog, for GameTest::Tap.
    static std::string Patch(int row, int col) { return fmt::format("modal_mini_game/{}_{}", row, col); }
    void CloseReward() {
        if (game.PlayUntil([&] { return game.IsShown("modal_mini_game_reward"); }, 1)) {
            game.Play(0.6);
            game.Tap("modal_mini_game_reward/closeButton");
            game.Play(0.6);
        }
    }
    void OpenChest() {
        const auto at = Service().GetIndexesOwnChest().front();
        game.Tap(Patch(at.row, at.col));
        for (int turn = 0; turn < 5; ++turn) {
            game.Play(1);
            game.Tap("modal_mini_game/_openChestUI/button");
        }
        game.Play(1);
        CloseReward();
    }
};

}  // namespace

TEST_F(Tower, ToolsReachAsFarAsTheyShouldAndAreNotUsedUpForNothing) {
    GameTest game;
    ClimbTo(3);
    const struct {
        MoneyType tool;
        int row, col, patches;  // patches: how many patches of fog the tool has to clear when it is used at row, col
        LogicCode missing;
    } cases[] = {
        {mini_game_torch, 2, 2, 1, LogicCode::MINI_GAME_NOT_ENOUGH_TORCH},
        {mini_game_light_sphere, 0, 5, 4, LogicCode::MINI_GAME_NOT_ENOUGH_LIGHT_SPHERE},
        {mini_game_light_sphere, 4, 1, 9, LogicCode::MINI_GAME_NOT_ENOUGH_LIGHT_SPHERE},
        {mini_game_magic_wand, 2, 2, 10 - 1 - 1,
            // `patches` is not checked for the wand, as the tools before it have cleared some of the fog that it reaches.
            LogicCode::MINI_GAME_NOT_ENOUGH_MAGIC_WAND},
    };
    for (const auto& c : cases) {
        SetMoney(c.tool, 0);
        EXPECT_EQ(Clear(c.tool, c.row, c.col), c.missing);
        SetMoney(c.tool, 1);
        const int before = Service().GetNumberDestroyFog();
        size_t closed = 0;
        for (const auto index : MiniGameService::Reach(c.tool, {c.row, c.col})) closed += !Service().IsOpenWeb(index);
        EXPECT_TRUE(Clear(c.tool, c.row, c.col).IsSuccess());
        EXPECT_EQ(cleared.size(), closed);
        if (c.tool != mini_game_magic_wand) EXPECT_EQ(cleared.size(), static_cast<size_t>(c.patches));
        EXPECT_EQ(Service().GetNumberDestroyFog(), before + static_cast<int>(cleared.size()));
        EXPECT_EQ(AmountOf(c.tool), 0);
        SetMoney(c.tool, 1);
        const ResultCode again = Clear(c.tool, c.row, c.col);
        EXPECT_TRUE(cleared.empty());
        EXPECT_EQ(AmountOf(c.tool), 1) << "for nothing";
        EXPECT_EQ(again, c.tool == mini_game_torch ? LogicCode::MINI_GAME_WEB_ALREADY_OPENED : LogicCode::SUCCESS);
    }
}

TEST_F(Tower, AChestPaysOnceAndAGateOpensOnceAndNothingIsLeftBehind) {
    GameTest game;
    ClimbTo(4);
    EXPECT_TRUE(Service().ClaimChestReward().empty()) << "it lies under fog";
    EXPECT_FALSE(Service().UnlockNewRoom());
    ClearAllFog();
    EXPECT_FALSE(Service().UnlockNewRoom()) << "the chest first";
    EXPECT_FALSE(Service().ClaimChestReward().empty());
    EXPECT_TRUE(Service().ClaimChestReward().empty());
    const auto before = CountRewards();
    EXPECT_TRUE(Service().UnlockNewRoom());
    EXPECT_NE(CountRewards(), before) << "what lay open came along";
    EXPECT_FALSE(Service().UnlockNewRoom());
    EXPECT_EQ(Service().GetFloor(), 5);
}

TEST_F(Tower, TheKeyTurnsAsItDidBeforeTheGameWasKilled) {
    for (const bool isSaved : {false, true}) {
        std::deque<bool> turns;
        const FreshFolder folder;
        GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
        RarityEnum grade{};
        {
            GameTest game(options);
            game.Start();
            ClimbTo(3);
            ClearAllFog();
            Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            turns = Service().GenerateRandomBool();
            grade = Service().GetChestGrade();
            EXPECT_EQ(turns.size(), 4u);
            EXPECT_EQ(static_cast<int>(grade), static_cast<int>(Service().GetChestStartGrade()) + std::ranges::count(turns, true));
            if (isSaved) Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            game.Kill();
        }
        options.seed = 2;
        GameTest game(options);
        game.Start();
        EXPECT_EQ(Service().GenerateRandomBool(), turns);
        EXPECT_EQ(Service().GetChestGrade(), grade);
        EXPECT_FALSE(Service().ClaimChestReward().empty());
        EXPECT_TRUE(Service().ClaimChestReward().empty());

        PlayerMiniGameCollection fromCloud, record;
        record.Chest.ChestCellResults = turns;
        engine::LoadValue(fromCloud, engine::ToValue(record, engine::Store::Cloud), engine::Store::Cloud);
        EXPECT_EQ(fromCloud.Chest.ChestCellResults, turns) << "drawn anew they would raise it again";
    }
}

TEST_F(Tower, TorchesComeBackWhateverTheClockSays) {
    GameTest game;
    const auto wait = [&](double minutes) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(minutes * 60);
        Service().CheckRegenKey();
        return AmountOf(mini_game_torch);
    };
    const int most = Service().Config().maxKey;
    const double each = Service().Config().keyRegenTime / 60;
    EXPECT_EQ(AmountOf(mini_game_torch), most) << "a newcomer's";
    SetMoney(mini_game_torch, 4);
    wait(each);
    SetMoney(mini_game_torch, 4);
    EXPECT_EQ(wait(each - 1), 4);
    EXPECT_EQ(wait(4 * each + 2), 9);
    EXPECT_EQ(wait(7 * 24 * 60), most);
    SetMoney(mini_game_torch, most - 1);
    EXPECT_EQ(wait(4 * each), most);
    SetMoney(mini_game_torch, 5);
    game.Device().clock = game.Device().clock - Duration::FromDays(30);  // the clock was a month ahead, and is put right
    EXPECT_LE(Service().GetRemainTimeToRegenKey().TotalSeconds(), each * 60);
    EXPECT_EQ(wait(0), 5);
    EXPECT_EQ(wait(each), 6) << "nobody waits longer than for one torch";
}

TEST_F(Tower, WhoHasMoreTorchesThanTheLimitKeepsThem) {
    GameTest game;
    SetMoney(mini_game_torch, 70);
    Service().CheckRegenKey();
    EXPECT_EQ(AmountOf(mini_game_torch), 70);
}

TEST_F(Tower, APrizeLeftBehindComesWithTheNextAndNoneComesTwice) {
    GameTest game;
    const auto& config = Service().Config();
    const auto floor = [&config](size_t prize) { return config.progressRewards[prize].floor; };
    Service().SetLevelMiniGame(floor(5) + 1);
    EXPECT_FALSE(Service().GetIndexesOwnChest().empty()) << "there is a way on from there";
    EXPECT_EQ(Service().GetMileStone().first.Floor, floor(5));
    EXPECT_EQ(Service().GetMileStone().second.Floor, floor(6));
    EXPECT_TRUE(Service().ClaimProgressRewards(floor(6)).empty()) << "not there yet";
    EXPECT_EQ(Service().ClaimProgressRewards(floor(1)).size(), 2u);
    EXPECT_TRUE(Service().ClaimProgressRewards(floor(0)).empty());
    EXPECT_TRUE(Service().IsClaimedProgressReward(floor(1))) << "the mark never falls";
    Service().ClaimProgressRewards(floor(3));
    EXPECT_EQ(Service().ClaimProgressRewards(floor(5)).size(), 2u) << "one was left behind";

    // After the last row of the table the rewards of the loop repeat in order. The bar has to show the one that comes next.
    const int last = config.progressRewards.back().floor, step = config.progressLoop.front().offset;
    Service().SetLevelMiniGame(last);
    Service().ClaimProgressRewards(last);
    for (int i = 1; i <= 7; ++i) {
        const ProgressReward promised = Service().GetMileStone().second;
        EXPECT_EQ(promised.Floor, last + i * step);
        Service().SetLevelMiniGame(promised.Floor);
        const auto paid = Service().ClaimProgressRewards(promised.Floor);
        if (promised.Reward.ResourceType == ResourceType::money) EXPECT_EQ(paid, std::vector{promised.Reward});
        EXPECT_FALSE(paid.empty());
    }
}

TEST_F(Tower, ADamagedFloorIsLaidOutAnewAndTheClimbIsKept) {
    const char* damages[] = {
        "no chest", "half of the patches", "a chest beside the board", "a grade that no chest has", "a room that nobody built"};
    for (const char* damage : damages) {
        SCOPED_TRACE(damage);
        const FreshFolder folder;
        const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
        {
            GameTest game(options);
            game.Start();
            ClimbTo(5);
            auto slot = PlayerSaveLoadService::Slot<PlayerMiniGameCollection>("player_minigame");
            const auto record = slot.GetSnapshot();
            ASSERT_TRUE(record);
            if (damage == damages[0]) record->Chest = {};
            if (damage == damages[1])
                for (int i = 0; i < 18; ++i) record->MiniGameWebs.Remove(Array2DIndex{i / 6, i % 6}.ToString());
            if (damage == damages[2]) record->Chest.WebsOwnChest = {{7, 9}};
            if (damage == damages[3]) record->Chest.ChestGrade = static_cast<RarityEnum>(99);
            if (damage == damages[4]) record->RoomType = static_cast<MiniGameRoomType>(99);
            slot.SaveData(record);
            SetMoney(mini_game_torch, 3);
            Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            game.Kill();
        }
        GameTest game(options);
        game.Start();
        EXPECT_EQ(Service().GetFloor(), 5);
        EXPECT_EQ(AmountOf(mini_game_torch), 3);
        ClimbTo(6);
        EXPECT_EQ(Service().GetFloor(), 6);
    }
}

// ---------------------------------------------------------------- the page

// A new player taps on one patch after the other, takes what he finds, and uses each new tool where the hand points.
TEST_F(TowerPage, TheFirstTwoFloorsTeachBothToolsAndLeaveTorchesForTheThird) {
    Open(1);
    ASSERT_TRUE(game.IsShown("modal_mini_game_instruction")) << "he reads how it goes";
    game.Tap("modal_mini_game_instruction/nextBtn");
    game.Play(0.5);
    game.Tap("modal_mini_game_instruction/closeBtn");
    game.Play(1);
    std::set<MoneyType> used;
    for (int taps = 0; Service().GetFloor() < 3 && taps < 60; ++taps) {
        if (Service().IsUnLockChest()) {
            if (!Service().IsClaimedRewardChest()) OpenChest();
            const auto at = Service().GetIndexesOwnChest().front();
            game.Tap(Patch(at.row, at.col));
            ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_mini_game_clear_floor"); }, 3)) << "all that the floor gave";
            game.Play(1);
            game.Tap("modal_mini_game_clear_floor/_nextStageBtn");
            game.Play(1);
            continue;
        }
        std::map<MoneyType, int> before;
        for (const MoneyType tool : MiniGameService::TOOLS) before[tool] = AmountOf(tool);
        int next = 7;
        while (Service().IsOpenWeb({next / 6, next % 6})) next = (next + 7) % 36;
        if (TutorialHand::PointedWidget()) game.DoNextStep();
        else game.Tap(Patch(next / 6, next % 6));
        game.Play(0.5);
        for (const MoneyType tool : MiniGameService::TOOLS)
            if (AmountOf(tool) < before[tool]) used.insert(tool);
        if (Service().CanClaimRewards() && !Service().IsUnLockChest()) {
            for (int i = 0; i < 36; ++i)
                if (const auto* web = Service().GetWeb({i / 6, i % 6}); web->CanClaim()) {
                    game.Tap(Patch(web->Row, web->Column));
                    break;
                }
            CloseReward();
        }
    }
    EXPECT_EQ(Service().GetFloor(), 3);
    EXPECT_EQ(used.size(), 3u) << "torch, wand and sphere";
    EXPECT_GE(AmountOf(mini_game_torch), Service().Config().maxKey / 3);
}

TEST_F(TowerPage, AFingerClearsWhereItIsLiftedAndAToolWhereItIsDropped) {
    Open(3);
    const auto middle = [&](int row, int col) { return game.Find(Patch(row, col))->WorldRect().Center(); };
    const auto lit = [&](int row, int col) { return game.IsShown(Patch(row, col) + "/light"); };
    game.Touch(engine::InputEvent::Kind::Down, middle(0, 0));
    game.Step(0.02);
    EXPECT_TRUE(lit(0, 0));
    game.Touch(engine::InputEvent::Kind::Move, middle(3, 3));
    game.Step(0.02);
    EXPECT_TRUE(lit(3, 3));
    EXPECT_FALSE(lit(0, 0));
    game.Touch(engine::InputEvent::Kind::Up, middle(3, 3));
    game.Step(0.02);
    EXPECT_TRUE(Service().IsOpenWeb({3, 3}));
    EXPECT_FALSE(Service().IsOpenWeb({0, 0}));
    EXPECT_FALSE(lit(3, 3));

    SetMoney(mini_game_light_sphere, 1);
    game.Play(0.5);
    const auto tool = game.Find("modal_mini_game/tools[2]")->WorldRect().Center();
    game.Touch(engine::InputEvent::Kind::Down, tool);
    for (int i = 1; i <= 5; ++i) {
        game.Touch(engine::InputEvent::Kind::Move, tool + (middle(1, 1) - tool) * (static_cast<float>(i) / 5));
        game.Step(0.02);
    }
    EXPECT_TRUE(lit(0, 0) && lit(2, 2) && !lit(3, 3));
    game.Touch(engine::InputEvent::Kind::Up, middle(1, 1));
    game.Step(0.02);
    EXPECT_TRUE(Service().IsOpenWeb({0, 0}) && Service().IsOpenWeb({2, 2}));
    EXPECT_EQ(AmountOf(mini_game_light_sphere), 0);
    EXPECT_FALSE(lit(0, 0));
}

TEST_F(TowerPage, WhatWasLearnedCountsAtOnce) {
    EffectList learned;
    Open(3);
    EffectService::SetSource(EffectSource::ALCHEMY, [&learned] { return learned; });
    SetMoney(ore, 0);
    const auto learn = [&](EffectType type, CalculationType how, float value) {
        learned.push_back({type, value, how, EffectTarget::self, EffectConstant::DURATION_ENDLESS, 0, 0});
        Pub(this, MessageId::research_buff_learned, type);
        game.Play(0.1);
    };
    SetMoney(mini_game_torch, 10);
    const MiniGame::MiniGameConfigData& table = Service().Config();
    EXPECT_EQ(game.TextOf("modal_mini_game/tools[0]/count"), fmt::format("10/{}", table.maxKey));
    learn(EffectType::mini_game_key_limit, CalculationType::add, 5);
    EXPECT_EQ(game.TextOf("modal_mini_game/tools[0]/count"), fmt::format("10/{}", table.maxKey + 5));
    learn(EffectType::mini_game_key_replenish, CalculationType::multiply_sub, 0.5f);
    EXPECT_LE(Service().GetRemainTimeToRegenKey().TotalSeconds(), table.keyRegenTime / 2);
    EXPECT_LE(game.TextOf("modal_mini_game/_timeRemainUI"), fmt::format("{:02.0f}:00", table.keyRegenTime / 120));
    learn(EffectType::ore_obtain_amount, CalculationType::multiply_add, 1);
    EXPECT_EQ(MiniGameService::WithBonus({ore, BigNumber(UnitType::normal, 4)}).ResourceBigNumber.GetValueInInteger(), 8);
}

TEST_F(TowerPage, ItShowsTheCopyOfThePlayerThatWasChosen) {
    Open(3);
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
    ClimbTo(6);
    game.Play(1);
    Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(true, true);
    EXPECT_EQ(game.TextOf("modal_mini_game/_floorLevelTxt"), "Floor " + std::to_string(Service().GetFloor()));
}

TEST_F(TowerPage, ARunByItselfPaysWhatItTellsAndCountsEveryPatch) {
    Open(20);
    SetMoney(mini_game_torch, 30);
    ClearAllFog();
    Service().ClaimChestReward();  // the automatic run begins on a cleared floor whose rewards, except the chest's, are not claimed yet
    game.Tap("modal_mini_game/_autoBtn");
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_membership")) << "only members may";
    UIService::CloseModal();
    game.Play(1);
    int told = 0;
    Sub(&game.Game(), MessageId::mini_game_destroy_fog, [&told](const Message& m) { told += m.As<int>(); });
    const auto before = CountRewards();
    const int fog = Service().GetNumberDestroyFog();
    AutoRewardData run;
    engine::Life life{nullptr};
    int floors = 0;
    const double start = game.Game().UnscaledNow();
    auto running = Service().AutoOpen(
        life, [](const auto&) {}, [&] { ++floors; });
    ASSERT_TRUE(game.PlayUntil([&] { return running.IsDone(); }, 30));
    EXPECT_LT(game.Game().UnscaledNow() - start, 13);
    run = running.await_resume();
    EXPECT_EQ(run.currentFloor, run.oldFloor + floors);
    EXPECT_EQ(told, Service().GetNumberDestroyFog() - fog);
    EXPECT_GE(told, 30);
    std::map<std::string, double> came = CountRewards();
    for (auto& [key, amount] : came) amount -= before.at(key);
    came[ResourceItem(mini_game_torch, {}).GetKeyCheckSame()] += told;  // each cleared patch has cost a torch
    for (const ResourceItem& reward : run.rewards)
        if (came.contains(reward.GetKeyCheckSame())) came[reward.GetKeyCheckSame()] -= reward.ResourceBigNumber.GetValueInDouble();
    for (const auto& [key, amount] : came) EXPECT_EQ(amount, 0) << key;
}

TEST_F(TowerPage, WhoClosesThePageDuringARunLosesNothing) {
    Open(20);
    SetMoney(mini_game_torch, 30);
    BecomeMember();
    int told = 0;
    Sub(&game.Game(), MessageId::mini_game_destroy_fog, [&told](const Message& m) { told += m.As<int>(); });
    const int fog = Service().GetNumberDestroyFog();
    game.Find<engine::Button>("modal_mini_game/_autoBtn")->Click();  // not with Tap: the card after a lost fight may cover the button
    game.Play(1.5);
    EXPECT_GT(Service().GetNumberDestroyFog(), fog);
    EXPECT_EQ(told, 0);
    game.Touch(engine::InputEvent::Kind::Down, game.Find("modal_mini_game/tools[1]")->WorldRect().Center());
    game.Touch(engine::InputEvent::Kind::Up, game.Find("modal_mini_game/tools[1]")->WorldRect().Center());
    EXPECT_TRUE(game.Find<engine::Toggle>("modal_mini_game/tools[0]")->IsOn()) << "only stop and closing answer now";
    game.Find<engine::Button>("modal_mini_game/closeMiniGame")->Click();
    game.Play(2);
    EXPECT_FALSE(game.IsShown("modal_mini_game"));
    EXPECT_EQ(told, Service().GetNumberDestroyFog() - fog);
    EXPECT_LT(told, 15) << "it has ended";
}

TEST_F(Tower, AGameThatIsKilledDuringARunHasCountedAndPaidEachPatch) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    int fog = 0;
    std::map<std::string, double> purse;
    {
        GameTest game(options);
        game.Start();
        ClimbTo(3);
        SetMoney(mini_game_torch, 30);
        Object* page = Object::Make("page", &game.Game().Interface());
        auto running = Service().AutoOpen(
            page->WhileShown(), [](const auto&) {}, [] {});
        game.Play(1);
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        fog = Service().GetNumberDestroyFog();
        purse = CountRewards();
        running.Forget();
        game.Kill();
    }
    GameTest game(options);
    game.Start();
    EXPECT_EQ(Service().GetNumberDestroyFog(), fog);
    EXPECT_EQ(CountRewards(), purse);
}

TEST_F(Tower, ADraggedPieceFollowsTheFingerAndGoesHome) {
    GameTest game;
    using Kind = engine::InputEvent::Kind;
    using engine::Vec2, engine::Object;
    Object* piece = Object::Make("piece", &game.Game().Interface());
    piece->SetSizeDelta({100, 100});
    auto& toggle = *piece->Add<ToggleButtonUI>();
    std::string told;
    Sub(this, MessageId::mini_game_on_show_highlight, [&](const Message& m) { told += m.As<bool>() ? "on " : "off "; });
    const Vec2 home = piece->WorldPosition();
    game.Touch(Kind::Down, home);
    game.Touch(Kind::Move, home + Vec2{60, 30});
    EXPECT_EQ(piece->WorldPosition(), home + Vec2(60, 30));
    EXPECT_TRUE(toggle.IsOn());
    EXPECT_NE(game.Game().GetInput().At(piece->WorldPosition()), &toggle) << "what lies below is found";
    game.Touch(Kind::Up, home + Vec2{60, 30});
    EXPECT_EQ(piece->WorldPosition(), home);
    EXPECT_EQ(told, "on off ");
}
