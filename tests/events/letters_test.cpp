#include "events/companies.h"

#include "dungeons/dungeon_service.h"

struct Letters : testing::Test, Companies {
    GameTest game;
    EventLetterService& Printers() { return PlayerService::Of<EventLetterService>(); }
    void Give(int id, int quantity) { Printers().OnGetLetter({ResourceType::event_letter_letter, id, quantity}); }
    int Held() {
        int all = 0;
        for (const LetterConfig& letter : Printers().GetLetterConfigs()) all += Printers().GetLetterQuantity(letter.id);
        return all;
    }
};

TEST_F(Letters, EachWonFightBringsOneToThree) {
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
    EXPECT_EQ(Held(), 0) << "nobody is in town";
    Come(event_letter, 14, 0, 14);
    std::set<int> found;
    for (int fight = 0; fight < 60; ++fight) {
        const int before = Held();
        PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
        found.insert(Held() - before);
    }
    EXPECT_EQ(found, (std::set<int>{1, 2, 3}));
    game.Device().clock = game.Device().clock + Duration::FromDays(14);
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
    EXPECT_TRUE(found.contains(Held())) << "the first of a new season";
}

TEST_F(Letters, TwoWholeWordsBecomeTwoTicketsAtOnce) {
    Come(event_letter);
    EXPECT_EQ(Printers().ExchangeTicket(), LogicCode::NOT_ENOUGH_RESOURCES);
    for (const LetterConfig& letter : Printers().GetLetterConfigs()) Give(letter.id, letter.id == 3 ? 2 : 5);
    EXPECT_TRUE(Printers().ExchangeTicket().IsSuccess());
    EXPECT_EQ(Printers().GetTicket(), 2);
    EXPECT_EQ(Printers().GetLetterQuantity(3), 0);
    EXPECT_EQ(Printers().GetLetterQuantity(1), 3);
    EXPECT_EQ(Printers().ExchangeTicket(), LogicCode::NOT_ENOUGH_RESOURCES);
}

TEST_F(Letters, TheBoxEmptiesAndFillsWithTheNextSeason) {
    Come(event_letter, 14, 0, 14);
    const int prizes = Printers().MaxNumberGacha();
    EXPECT_EQ(Printers().GetItemGacha(), LogicCode::NOT_ENOUGH_RESOURCES) << "no ticket";
    for (const LetterConfig& letter : Printers().GetLetterConfigs()) Give(letter.id, prizes + 1);
    Printers().ExchangeTicket();
    for (int i = 0; i < prizes; ++i) ASSERT_TRUE(Printers().GetItemGacha().IsSuccess()) << i;
    for (const ItemGachaConfig& prize : Printers().GetItemGachaConfigs()) EXPECT_EQ(Printers().GetNumberLeft(prize), 0);
    const double purse = Purse();
    EXPECT_EQ(Printers().GetItemGacha(), LogicCode::EVENT_LETTER_GET_ALL_ITEM_GACHA);
    EXPECT_EQ(Purse(), purse);
    EXPECT_EQ(Printers().GetTicket(), 1);
    Later(game, 14);
    EXPECT_EQ(Printers().GetNumberLeft(), prizes);
    EXPECT_EQ(Printers().GetTicket(), 0);
}

// A newer table has fewer of a prize than a player has already drawn.
TEST_F(Letters, ASmallerTableDrawsNothingTwice) {
    Come(event_letter);
    auto& prizes = const_cast<std::vector<ItemGachaConfig>&>(Printers().GetItemGachaConfigs());
    for (const LetterConfig& letter : Printers().GetLetterConfigs()) Give(letter.id, 100);
    Printers().ExchangeTicket();
    for (int i = 0; i < 20; ++i) Printers().GetItemGacha();
    for (ItemGachaConfig& prize : prizes) prize.numberInPool = 1;
    const int left = Printers().GetNumberLeft();
    for (int i = 0; i < left; ++i) EXPECT_TRUE(Printers().GetItemGacha().IsSuccess());
    EXPECT_EQ(Printers().GetItemGacha(), LogicCode::EVENT_LETTER_GET_ALL_ITEM_GACHA);
}
