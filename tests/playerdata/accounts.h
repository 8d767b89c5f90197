#pragma once
// One player with two devices: two save folders below one cloud.
#include <fstream>

#include "app/register.h"
#include "economy/money_service.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "support/game_test.h"

extern const ModalType modal_account;

namespace fs = std::filesystem;

class Accounts : public testing::Test {
protected:
    static void SetGems(int gems) { PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, gems)); }
    static std::string Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueTextInNormal(); }
    static void TapWhenShown(GameTest& game, const char* button) {
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown(button); }, 5)) << button;
        game.Play(1);
        game.Tap(button);
        game.Play(1);
    }
    // Binds the running game to the account with this e-mail address, through modal_account and the local sign-in dialog.
    static void Bind(GameTest& game, const std::string& email) {
        UIService::OpenModal(modal_account);
        TapWhenShown(game, "modal_account/googleBindingBtn");
        ASSERT_TRUE(game.IsShown("local_card"));
        game.Find<engine::TextInput>("local_card/_input")->Set(email);
        TapWhenShown(game, "local_card/_yes");
        game.Play(1);
    }
    static engine::ReadStatus ReadFromCloud(
        GameTest& game, const std::string& collection, const std::string& id, engine::Value* document = nullptr) {
        auto read = outside::Outside::Get().cloud->Read(collection, id, game.Game().Forever());
        outside::CloudReply reply;
        [](auto task, outside::CloudReply& to) -> engine::Task<> { to = co_await std::move(task); }(std::move(read), reply).Forget();
        game.Play(0.1);
        if (document) *document = reply.document;
        return reply.status;
    }
    // Leaves a game with 500 gems in the cloud.
    void PlayOnFirstDevice() {
        GameTest game(first);
        game.Start();
        SetGems(500);
        Bind(game, "marlo@example.org");
    }
    // Another device, whose guest has 7 gems, binds to the same account.
    void BindSecondDevice(GameTest& game) {
        game.Start();
        SetGems(7);
        Bind(game, "marlo@example.org");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes, go on as the account's player
        ASSERT_TRUE(game.IsShown("activity_data_conflict_select"));
    }

    static bool BeginAndWaitForView(GameTest& game, const char* view) {
        BeginGame(game.Game());
        return game.PlayUntil([&] { return game.IsShown(view); }, 20);
    }
    static bool StartAsksWhichCopy(GameTest& game) { return BeginAndWaitForView(game, "activity_data_conflict_select"); }
    static void Choose(GameTest& game, const char* side) {
        game.Play(1);
        game.Tap(std::string("activity_data_conflict_select/") + side + "/selectBtn");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    }
    static void Damage(const fs::path& file) {
        for (const char* end : {"", ".bak"}) std::ofstream(fs::path(file) += end) << "torn";
    }

    const FreshFolder folder;
    // Two devices that share one cloud.
    const GameTest::Options first{.saves = folder / "first", .cloud = folder / "cloud"},
        second{.saves = folder / "second", .cloud = folder / "cloud"};
};
