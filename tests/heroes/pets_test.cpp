// The player's pets: their service and their page.
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "foundation/questions.h"
#include "heroes/pets/pet_service.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"
#include "uikit/unlock_feature_service.h"

namespace {

// Tests the player's pets outside of fights.
class PetsAtHome : public testing::Test {
protected:
    PetsAtHome() {
        Asked().maxCampaignStage = [this] { return stage; };
    }
    PetService& Pets() { return PlayerService::Of<PetService>(); }
    std::vector<int> EquippedIds() {
        std::vector<int> ids;
        for (const auto& [slot, id] : Pets().GetPetSlots()) ids.push_back(id);
        return ids;
    }

    GameTest game;
    int stage = 999'999;
};

}  // namespace

TEST_F(PetsAtHome, ComeAsRewardsAndMakeTheHeroStronger) {
    const auto attack = [] { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); };
    const double before = attack();
    ResourceService::Add({ResourceType::pet, 21, 3}, EarnSource::campaign_idle, "");
    EXPECT_NEAR(attack() / before, 1 + Pets().GetTotalOwnedEffect().at(0).effectValue, 0.001);
    EXPECT_EQ(Pets().GetState(21).copies, 3);
    EXPECT_EQ(Pets().GetPetIdByPetType(PetType::dragon), (std::vector{10, 12, 21}));
}

TEST_F(PetsAtHome, EveryChangedSocketIsTold) {
    std::vector<std::string> told;
    Sub(this, MessageId::pet_equipped, [&](const Message& m) { told.push_back("+" + std::to_string(m.As<int>())); });
    Sub(this, MessageId::pet_un_equipped, [&](const Message& m) { told.push_back("-" + std::to_string(m.As<int>())); });
    for (const int id : {3, 5}) Pets().OnEarn(id, 1);
    Pets().Equip(5, 1);
    Pets().Equip(3, 4);
    told.clear();
    Pets().QuickEquip();
    EXPECT_EQ(EquippedIds(), (std::vector{5, 3, -1, -1, -1}));
    EXPECT_EQ(told, (std::vector<std::string>{"+2", "-4"})) << "who keeps his socket is left in peace";
    EXPECT_EQ(Pets().Equip(3, 6), LogicCode::PET_ALREADY_EQUIPPED);
    Pets().UnEquip(3);
    EXPECT_EQ(Pets().Equip(3, 6), LogicCode::PET_SLOT_IS_NOT_UNLOCKED) << "a sixth one would empty all five at the next start";
}

TEST_F(PetsAtHome, ADotWaitsForWhoCanSitDownOrRise) {
    const auto waits = [](NotificationType place) {
        return Singleton::Of<NotificationService>().CheckCanShowNotification(place) == ShowNotificationType::dot;
    };
    stage = 10101;
    Pets().OnEarn(3, 1);
    EXPECT_FALSE(waits(NotificationType::pet)) << "their page is still closed";
    stage = 999'999;
    Singleton::Of<UnlockFeatureService>().ReloadData();
    EXPECT_TRUE(waits(NotificationType::pet_slot_1));
    Pets().Equip(3, 1);
    EXPECT_FALSE(waits(NotificationType::pet_slot_2)) << "nobody is left for it";
    EXPECT_TRUE(waits(NotificationType::pet)) << "he can still rise";
    Pets().EnhanceOne(3);
    EXPECT_FALSE(waits(NotificationType::pet));
}

TEST_F(PetsAtHome, FollowEveryLineThatRaisesTheHerosAttack) {
    Pets();
    int told = 0;
    Sub(this, MessageId::pet_stat_change, [&](const Message&) { ++told; });
    using enum EnhanceStatType;
    for (const auto& [line, follows] :
        {std::pair{ATTACK_1, true}, {HEALTH_1, false}, {ATTACK_4, true}, {ADVANCE_ATK, true}, {ATTACK_SPEED, false}}) {
        told = 0;
        Pub(this, MessageId::player_stat_enhance_success, PlayerStatEnhanceMessage{line, {}});
        EXPECT_EQ(told, follows) << engine::EnumName(line);
    }
}

TEST_F(PetsAtHome, SitWhereTheySatAfterARestart) {
    FreshFolder folder;
    for (const bool isSecond : {false, true}) {
        GameTest session({.saves = folder / "saves", .cloud = folder / "cloud"});
        Asked().maxCampaignStage = [] { return 999'999; };
        session.Start();
        if (!isSecond) {
            for (const int id : {2, 7, 11}) Pets().OnEarn(id, 1);
            Pets().Equip(7, 2);
            Pets().Equip(11, 5);
            session.Close();
        } else {
            EXPECT_EQ(EquippedIds(), (std::vector{-1, 7, -1, -1, 11}));
            EXPECT_TRUE(Pets().IsOwnedPet(2));
        }
    }
    game.Game().MakeCurrent();
}

TEST_F(PetsAtHome, WhatWasFusedIsToldAlsoWhileAnotherPageOpens) {
    Pets().OnEarn(1, 3000);
    game.Start();
    Asked().maxCampaignStage = [] { return 999'999; };
    Pub(this, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_pet});
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("sheet_pet/enhanceAllBtn"); }, 5));
    game.Play(1);
    for (const char* name : {"sheet_pet/_content[0]", "sheet_pet/enhanceAllBtn"})
        for (const auto kind : {engine::InputEvent::Kind::Down, engine::InputEvent::Kind::Up})
            game.Touch(kind, game.Find(name)->WorldRect().Center());
    game.Play(2);
    EXPECT_TRUE(game.IsShown("modal_fuse_enhance"));
}

TEST_F(PetsAtHome, TheirCornerPutsThemIntoSockets) {
    for (const int id : {1, 2, 3, 4, 5, 6}) Pets().OnEarn(id, 1);
    game.Start();
    Asked().maxCampaignStage = [] { return 999'999; };
    Pub(this, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_pet});
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("sheet_pet/enhanceAllBtn"); }, 5));
    game.Play(1);
    const auto card = [](int id, const char* button) { return fmt::format("sheet_pet/_content[{}]/{}", id - 1, button); };
    for (const int id : {1, 2, 3, 4, 5}) game.Tap(card(id, "quickEquipBtn"));
    EXPECT_EQ(EquippedIds(), (std::vector{1, 2, 3, 4, 5}));

    game.Tap(card(6, "quickEquipBtn"));  // all sockets are full, so the page asks which pet has to leave
    EXPECT_TRUE(game.IsShown("sheet_pet/board"));
    EXPECT_FALSE(game.IsShown("sheet_pet/enhanceAllBtn"));
    game.Tap("sheet_pet/board/endSelectingBtn");
    EXPECT_TRUE(game.IsShown("sheet_pet/enhanceAllBtn"));
    game.Tap(card(6, "quickEquipBtn"));
    game.Tap("sheet_pet/sockets[2]/touch");
    EXPECT_EQ(EquippedIds(), (std::vector{1, 2, 6, 4, 5}));

    game.Tap("sheet_pet/sockets[2]/touch");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_pet_detail/removeBtn"); }, 5));
    EXPECT_EQ(game.TextOf("modal_pet_detail/_title"), "Mango");
    game.Play(1);
    game.Tap("modal_pet_detail/removeBtn");
    EXPECT_EQ(EquippedIds(), (std::vector{1, 2, -1, 4, 5}));
}
