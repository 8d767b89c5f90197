#include <arpa/inet.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "economy/money_service.h"
#include "events/letters/event_letter_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "playerdata/accounts.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "social/giftcode/gift_code_claim_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"

extern const ModalType modal_coupon;

namespace {

double Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble(); }

struct GiftCodes : testing::Test {
    FreshFolder folder;
    void Write(const char* file, const std::string& text) {
        std::filesystem::create_directories(folder / "cloud");
        std::ofstream(folder / "cloud" / file) << text;
    }
    GameTest::Options Profile(const char* name) { return {.saves = folder / name, .cloud = folder / "cloud"}; }
    // Opens a real socket and tells the game to find its gift server there. The test itself has to answer.
    int Listen() {
        const int listening = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in at{};
        at.sin_family = AF_INET;
        at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof at;
        EXPECT_EQ(bind(listening, reinterpret_cast<sockaddr*>(&at), size), 0);
        EXPECT_EQ(listen(listening, 1), 0);
        getsockname(listening, reinterpret_cast<sockaddr*>(&at), &size);
        Write("gift_server.txt", fmt::format("apiHost = 127.0.0.1\napiPort = {}\napiSecretKey = s\n", ntohs(at.sin_port)));
        return listening;
    }
    // Claims this code and returns the result that the client reports, or -1 if there is none after half a second.
    static int ClaimCode(
        GameTest& game, const std::string& code, GiftCodeClient::GiftCodeOption option = {"gifts.lampfolk.local", 80, 1, 1, ""}) {
        int answer = -1;
        GiftCodeClient::GiftCodeOutbound request(
            GiftCodeClient::AuthProvider::ANDROID_DEVICE, PlayerService::Of<PlayerAuthService>().GetPlayerId());
        request.Code = code;
        GiftCodeClient::GiftCodeService(option).ClaimGiftCode(request, [&](int said, const std::string&) { answer = said; });
        game.Play(0.5);
        return answer;
    }
};

// For tests that take minutes: only ./test -L slow runs suites whose name begins with Slow.
using SlowGiftCodes = GiftCodes;

}  // namespace

TEST_F(GiftCodes, PayHoweverTheyAreTypedAndOnlyOnce) {
    GameTest game(Profile("one"));
    game.Start();
    const double gems = Gems();
    UIService::OpenModal(modal_coupon);
    game.Play(1);
    game.Type("modal_coupon/inputField", "  FootLight ");
    game.Tap("modal_coupon/claimBtn");
    game.Play(2);
    EXPECT_EQ(Gems(), gems + 100);
    game.Kill();
    GameTest again(Profile("one"));
    again.Start();
    EXPECT_EQ(Gems(), gems + 100) << "the server gives it only once, so it is safe at once";
    EXPECT_EQ(ClaimCode(again, "footlight"), 51);
}

// The game is killed some frames after the tap, when the server may have booked the code and its answer has not arrived.
TEST_F(GiftCodes, ArePaidOnceWheneverTheGameIsKilled) {
    for (int frames = 0; frames < 12; ++frames) {
        SCOPED_TRACE(frames);
        const std::string name = std::to_string(frames);
        double gems = 0;
        {
            GameTest game(Profile(name.c_str()));
            game.Start();
            gems = Gems();
            Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("footlight").Forget();
            game.Step(frames / 60.0);
            game.Kill();
        }
        GameTest again(Profile(name.c_str()));
        again.Start();
        again.Play(1);
        Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("footlight").Forget();
        again.Play(1);
        EXPECT_EQ(Gems(), gems + 100);
    }
}

TEST_F(SlowGiftCodes, ArePaidOnceWheneverTheProcessIsKilled) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    for (int round = 0; round < 100; ++round) {
        SCOPED_TRACE(round);
        const std::string name = std::to_string(round);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t player = fork();
        if (player == 0) {
            GameTest game(Profile(name.c_str()));
            game.Start();
            game.Play(4);
            Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("footlight").Forget();
            if (write(ends[1], "!", 1) != 1) _exit(1);
            for (;;) game.Step(1.0 / 60);
        }
        char sign = 0;
        ASSERT_EQ(read(ends[0], &sign, 1), 1);
        usleep(static_cast<useconds_t>(round * 7919 % 50'000));
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
        close(ends[0]);
        close(ends[1]);
        GameTest game(Profile(name.c_str()));
        game.Start();
        game.Play(1);
        Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("footlight").Forget();
        game.Play(1);
        EXPECT_EQ(Gems(), 100);
    }
}

// A mistake in the operator's list is named in the log and doesn't use up the code: as soon as it is corrected, the code pays.
TEST_F(GiftCodes, AreNotUsedUpByWhatNobodyUnderstands) {
    GameTest game(Profile("one"));
    game.Start();
    const auto claim = [&](const std::string& pays) {
        Write("gift_codes.txt", "# a remark\nslip = " + pays + "\n");
        Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("slip").Forget();
        game.Play(1);
    };
    const double gems = Gems();
    for (const auto& [slip, word] :
        std::initializer_list<std::pair<const char*, const char*>>{{R"({"items": [{"type": 9, "id": 99999, "number": 1}]})", "99999"},
            {R"({"items": [{"type": 2, "id": 99999, "number": 1}]})", "99999"},
            {R"({"items": [{"type": 38, "id": 0, "number": 1}]})", "38"},  // an advantage that only the membership brings
            {R"({"items": [{"type": 0, "id": 1, "number": -5}]})", "-5"}, {R"({"items": [{"type": 0, "id": 1, "number": 0}]})", "number"},
            {R"({"items": [{"type": 8, "id": 1, "number": 900000000}]})", "900000000"},    // too many chests to be opened one by one
            {R"({"items": [{"type": 1, "id": 1, "number": 1500000000}]})", "1500000000"},  // more pets than a record can count
            {R"({"items": [{"type": 7, "id": 3, "number": 400}, {"type": 27, "id": 1, "number": 2e4}]})", "20000"},
            {R"({"items": [{"type": 0, "id": 1, "number": 0.5}]})", "0.5"},
            {R"({"items": [{"type": 0, "id": 1, "number": "many"}]})", "items[0].number"},
            {R"({"items": [{"type": 0, "id": 1, "nubmer": 5, "number": 1}]})", "items[0].nubmer"}, {R"({"itmes": []})", "itmes"},
            {R"({"campaign": 7})", "campaign"}, {R"({"iap_pack": "gem_gem_99"})", "gem_gem_99"}, {R"({"items": [})", "items"},
            {"{} until 2027-02-30", "2027-02-30"}, {"{} until", "until"}, {"{} uses 0", "uses 0"}, {"{} for all", "for all"},
            {"", "slip ="}}) {
        const ExpectError expected("gift_codes.txt:2: "), named(word);
        claim(slip);
    }
    EXPECT_FALSE(PlayerService::Of<HeroService>().IsHeroOwned(99999));
    EXPECT_EQ(Gems(), gems);
    claim(R"({"items": [{"type": 0, "id": 1, "number": 5}]})");
    EXPECT_EQ(Gems(), gems + 5);
}

TEST_F(GiftCodes, PayGemsToWhoOwnsEveryHeroOfTheHeroPack) {
    Write("gift_codes.txt", R"(lead = {"items": [{"type": 15, "id": 0, "number": 1}]})");
    GameTest game(Profile("one"));
    game.Start();
    for (const int hero : PlayerService::Of<ShopService>().GetPoolHeroInHeroPack()) PlayerService::Of<HeroService>().OnEarnNewHero(hero);
    const auto heroes = PlayerService::Of<HeroService>().GetAllHeroesOwned();
    const double gems = Gems();
    Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("lead").Forget();
    game.Play(1);
    EXPECT_EQ(PlayerService::Of<HeroService>().GetAllHeroesOwned(), heroes);
    EXPECT_GT(Gems(), gems);
}

TEST_F(GiftCodes, KeepTheirLettersUntilThePrintersAreInTown) {
    Write("gift_codes.txt", R"(word = {"items": [{"type": 23, "id": 1, "number": 2}]})");
    GameTest game(Profile("one"));
    game.Start();
    const auto claim = [&](bool areHere) {
        auto& schedule = Singleton::Of<ServerAdminLoadService>().EventTimes();
        schedule.clear();
        schedule[EventType::event_letter] = {.EventType = EventType::event_letter,
            .IsActive = areHere,
            .SeasonDuration = 604800,
            .FirstSeason = TimeService::TodayMidnight()};
        Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("word").Forget();
        game.Play(1);
        return PlayerService::Of<EventLetterService>().GetLetterQuantity(1);
    };
    EXPECT_EQ(claim(false), 0);
    EXPECT_EQ(claim(true), 2) << "it is as good as new";
}

TEST_F(GiftCodes, AreRefusedWithAReason) {
    Write("gift_codes.txt", "old = {\"items\": []} until 2020-01-01\nrare = {\"items\": []} uses 1\na = {} group x\nb = {} group x\n");
    {
        GameTest first(Profile("one"));
        first.Start();
        EXPECT_EQ(ClaimCode(first, "rare"), 0);
        EXPECT_EQ(ClaimCode(first, "old"), 52);
        EXPECT_EQ(ClaimCode(first, "never"), 50);
        EXPECT_EQ(ClaimCode(first, "a"), 0);
        EXPECT_EQ(ClaimCode(first, "b"), 53);
        EXPECT_EQ(ClaimCode(first, ""), 5);
        EXPECT_EQ(ClaimCode(first, "x", {"gifts.lampfolk.local", 80, 2, 1, ""}), 20);
        EXPECT_EQ(ClaimCode(first, "x", {"gifts.lampfolk.local", 80, 1, 9, ""}), 40);
        EXPECT_EQ(ClaimCode(first, "x", {"gifts.lampfolk.local", 80, 1, 1, "wrong"}), 22);
        first.Device().network = false;
        EXPECT_EQ(ClaimCode(first, "x"), 1);
    }
    GameTest second(Profile("two"));
    second.Start();
    EXPECT_EQ(ClaimCode(second, "rare"), 51) << "it was good for one";
}

TEST_F(GiftCodes, WhatDoesNotExistIsNotPaid) {
    GameTest game(Profile("one"));
    game.Start();
    auto& claims = Singleton::Of<GiftCodeClaimService>();
    const double gems = Gems();
    for (const char* data : {"", "null", "[]", "{\"items\": [{\"type\": 999, \"id\": 1, \"number\": 5}]}",
             "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": -5}]}",
             "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 5}, {\"type\": 0, \"id\": 777, \"number\": 5}]}", "{\"campaign\": 5}"})
        claims.OnClaimGiftCode(0, data, "x");
    EXPECT_EQ(Gems(), gems);
    claims.OnClaimGiftCode(0, "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 5}]}", "x");
    EXPECT_EQ(Gems(), gems + 5);
}

TEST_F(GiftCodes, TheDevelopersCodeStandsOnlyInTheSettings) {
    Write("gift_server.txt", "cheatGiftCode = behind the scenes\n");
    GameTest game(Profile("one"));
    game.Start();
    UIService::OpenModal(modal_coupon);
    game.Play(1);
    game.Device().network = false;
    for (const bool on : {true, false}) {
        game.Type("modal_coupon/inputField", "Behind the Scenes");
        game.Tap("modal_coupon/claimBtn");
        game.Play(1);
        EXPECT_EQ(PlayerService::IsCheating(), on);
    }
}

// Claims a code over a real socket: the server reads one whole request and gives one answer.
TEST_F(GiftCodes, ReachARealServer) {
    const int listening = Listen();
    std::string heard;
    std::thread server([&] {
        for (const char* route : {"giftcode/check", "giftcode/claim"}) {  // the game asks what the code pays before it claims the code
            const int caller = accept(listening, nullptr, nullptr);
            char part[4096];
            heard.clear();
            while (heard.find("&hash=") == heard.npos || heard.size() < heard.find("&hash=") + 70)
                if (const ssize_t got = read(caller, part, sizeof part); got > 0) heard.append(part, static_cast<size_t>(got));
                else break;
            EXPECT_NE(heard.find(route), heard.npos);
            const std::string body = R"({"code": 0, "data": "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 7}]}"})";
            const std::string answer =
                fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", body.size(), body);
            EXPECT_EQ(write(caller, answer.data(), answer.size()), static_cast<ssize_t>(answer.size()));
            close(caller);
        }
    });
    GameTest game(Profile("one"));
    game.Start();
    const double gems = Gems();
    Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("winter").Forget();
    for (int i = 0; i < 500 && Gems() == gems; ++i) {
        game.Play(1.0 / 60);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    shutdown(listening, SHUT_RDWR);  // ends accept(), if the server's thread still waits there
    server.join();
    close(listening);
    EXPECT_EQ(Gems(), gems + 7);
    EXPECT_NE(heard.find("POST /giftcode/claim"), heard.npos);
    EXPECT_NE(heard.find("api_version: 1"), heard.npos);
    EXPECT_NE(heard.find("auth_provider=20&auth_token="), heard.npos);
    EXPECT_NE(heard.find("&code=winter&game_id=1&create_time="), heard.npos);
}

// The server is asked what a code pays before the code is used up. A server that doesn't know this request gets the
// claim at once, and a server that fails gets none.
TEST_F(GiftCodes, AreClaimedUnseenOnlyWhereNothingElseIsPossible) {
    const struct {
        int status;         // the HTTP status when the game asks what a code pays; 0: the server can't be reached
        const char* check;  // the server's answer when the game asks what a code pays
        bool isClaimed;     // whether the game then claims the code
    } servers[] = {{200, R"({"code": 0})", true}, {200, R"({"code": 3})", true}, {200, R"({"code": 50})", false}, {404, "<html>", true},
        {404, R"({"error": "Not Found"})", true}, {404, R"({"code": 404})", true}, {404, R"({"code": 50})", false}, {405, "", true},
        {501, "", true}, {500, "<html>", false}, {500, R"({"error": "too busy"})", false}, {0, "", false}};
    GameTest game(Profile("one"));
    game.Start();
    int codes = 0;
    for (const auto& server : servers) {
        SCOPED_TRACE(fmt::format("{} {}", server.status, server.check));
        outside::Outside::Get().http->SetServer("gifts.lampfolk.local", [&server](const engine::HttpRequest& request) -> engine::HttpReply {
            if (request.url.ends_with("check")) return {server.status, server.check, {}};
            return {200, R"({"code": 0, "data": "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 7}]}"})", {}};
        });
        const double gems = Gems();
        Singleton::Of<GiftCodeClaimService>().ClaimGiftCode(fmt::format("winter{}", ++codes)).Forget();
        game.Play(1);
        EXPECT_EQ(Gems(), gems + (server.isClaimed ? 7 : 0));
        EXPECT_TRUE(PlayerService::Of<ShopService>().GiftClaims().empty());
    }
}

// The server may have marked the code as used, so the claim is sent again until there is a real answer.
TEST_F(GiftCodes, AreNotLostByAnErrorDuringTheClaim) {
    GameTest game(Profile("one"));
    game.Start();
    const double gems = Gems();
    for (const int status : {500, 200}) {
        outside::Outside::Get().http->SetServer("gifts.lampfolk.local", [status](const engine::HttpRequest& request) -> engine::HttpReply {
            if (request.url.ends_with("check")) return {200, R"({"code": 0})", {}};
            if (status == 500) return {status, R"({"error": "too busy"})", {}};
            return {status, R"({"code": 0, "data": "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 7}]}"})", {}};
        });
        if (status == 500) Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("winter").Forget();
        else Singleton::Of<GiftCodeClaimService>().FinishClaims();
        game.Play(1);
    }
    EXPECT_EQ(Gems(), gems + 7);
}

// The account's game has received the gift of the code "spring". The guest's game has claimed "spring" and "winter", and got no answer.
TEST_F(Accounts, AGiftClaimWithoutAnswerGoesIntoTheChosenGameAndIsPaidOnce) {
    const auto answerClaims = [](bool isAnswered) {
        outside::Outside::Get().http->SetServer("gifts.lampfolk.local", [=](const engine::HttpRequest& request) -> engine::HttpReply {
            if (request.url.ends_with("check")) return {200, R"({"code": 0})", {}};
            if (!isAnswered) return {0, {}, "the connection was lost"};
            return {200, R"({"code": 0, "data": "{\"items\": [{\"type\": 0, \"id\": 1, \"number\": 7}]}"})", {}};
        });
    };
    const auto claim = [](GameTest& game, std::initializer_list<const char*> codes) {
        for (const char* code : codes) Singleton::Of<GiftCodeClaimService>().ClaimGiftCode(code).Forget();
        game.Play(1);
    };
    {
        GameTest game(first);
        game.Start();
        SetGems(500);
        answerClaims(true);
        claim(game, {"spring"});
        Bind(game, "marlo@example.org");
    }
    {
        GameTest game(second);
        game.Start();
        answerClaims(false);
        claim(game, {"spring", "winter"});
        Bind(game, "marlo@example.org");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes: go on with the account's game
        ASSERT_TRUE(game.IsShown("activity_data_conflict_select"));
        Choose(game, "cloudData");
        EXPECT_EQ(Gems(), "507");
    }
    GameTest game(second);
    answerClaims(true);
    game.Start();
    game.Play(1);
    EXPECT_EQ(Gems(), "514") << "winter is paid, and spring is not paid again";
}

TEST_F(GiftCodes, ASilentServerHasItsOwnText) {
    const int listening = Listen();
    GameTest game(Profile("one"));
    game.Start();
    outside::Outside::Get().http->SetTimeouts(0.3, 0.3);  // without this the game waits ten seconds
    Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("winter").Forget();
    bool isTold = false;
    for (int i = 0; i < 500 && !isTold; ++i) {
        game.Play(1.0 / 60);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        isTold = game.IsShown("activity_toast_notification") &&
                 game.TextOf("activity_toast_notification").find("does not answer") != std::string::npos;
    }
    close(listening);
    EXPECT_TRUE(isTold);
}
