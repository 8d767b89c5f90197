#include "events/event_helpers.h"

#include "dungeons/dungeon_service.h"

struct Letters : testing::Test, EventHelpers {
    GameTest game;
    EventLetterService& LetterEvent() { return PlayerService::Of<EventLetterService>(); }
    void Give(int id, int quantity) { LetterEvent().OnGetLetter({ResourceType::event_letter_letter, id, quantity}); }
    int CountLetters() {
        int all = 0;
        for (const LetterConfig& letter : LetterEvent().GetLetterConfigs()) all += LetterEvent().GetLetterQuantity(letter.id);
        return all;
    }
};

TEST_F(Letters, EachWonFightBringsOneToThree) {
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
    EXPECT_EQ(CountLetters(), 0) << "nobody is in town";
    Schedule(event_letter, 14, 0, 14);
    std::set<int> found;
    for (int fight = 0; fight < 60; ++fight) {
        const int before = CountLetters();
        PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
        found.insert(CountLetters() - before);
    }
    EXPECT_EQ(found, (std::set<int>{1, 2, 3}));
    game.Device().clock = game.Device().clock + Duration::FromDays(14);
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gem_dungeon);
    EXPECT_TRUE(found.contains(CountLetters())) << "the first of a new season";
}

TEST_F(Letters, TwoWholeWordsBecomeTwoTicketsAtOnce) {
    Schedule(event_letter);
    EXPECT_EQ(LetterEvent().ExchangeTicket(), LogicCode::NOT_ENOUGH_RESOURCES);
    for (const LetterConfig& letter : LetterEvent().GetLetterConfigs()) Give(letter.id, letter.id == 3 ? 2 : 5);
    EXPECT_TRUE(LetterEvent().ExchangeTicket().IsSuccess());
    EXPECT_EQ(LetterEvent().GetTicket(), 2);
    EXPECT_EQ(LetterEvent().GetLetterQuantity(3), 0);
    EXPECT_EQ(LetterEvent().GetLetterQuantity(1), 3);
    EXPECT_EQ(LetterEvent().ExchangeTicket(), LogicCode::NOT_ENOUGH_RESOURCES);
}

TEST_F(Letters, TheBoxEmptiesAndFillsWithTheNextSeason) {
    Schedule(event_letter, 14, 0, 14);
    const int prizes = LetterEvent().MaxNumberGacha();
    EXPECT_EQ(LetterEvent().GetItemGacha(), LogicCode::NOT_ENOUGH_RESOURCES) << "no ticket";
    for (const LetterConfig& letter : LetterEvent().GetLetterConfigs()) Give(letter.id, prizes + 1);
    LetterEvent().ExchangeTicket();
    for (int i = 0; i < prizes; ++i) ASSERT_TRUE(LetterEvent().GetItemGacha().IsSuccess()) << i;
    for (const ItemGachaConfig& prize : LetterEvent().GetItemGachaConfigs()) EXPECT_EQ(LetterEvent().GetNumberLeft(prize), 0);
    const double purse = CountMoney();
    EXPECT_EQ(LetterEvent().GetItemGacha(), LogicCode::EVENT_LETTER_GET_ALL_ITEM_GACHA);
    EXPECT_EQ(CountMoney(), purse);
    EXPECT_EQ(LetterEvent().GetTicket(), 1);
    SkipDays(game, 14);
    EXPECT_EQ(LetterEvent().GetNumberLeft(), prizes);
    EXPECT_EQ(LetterEvent().GetTicket(), 0);
}

// A newer table has fewer of a prize than a player has already drawn.
TEST_F(Letters, ASmallerTableDrawsNothingTwice) {
    Schedule(event_letter);
    auto& prizes = const_cast<std::vector<ItemGachaConfig>&>(LetterEvent().GetItemGachaConfigs());
    for (const LetterConfig& letter : LetterEvent().GetLetterConfigs()) Give(letter.id, 100);
    LetterEvent().ExchangeTicket();
    for (int i = 0; i < 20; ++i) LetterEvent().GetItemGacha();
    for (ItemGachaConfig& prize : prizes) prize.numberInPool = 1;
    const int left = LetterEvent().GetNumberLeft();
    for (int i = 0; i < left; ++i) EXPECT_TRUE(LetterEvent().GetItemGacha().IsSuccess());
    EXPECT_EQ(LetterEvent().GetItemGacha(), LogicCode::EVENT_LETTER_GET_ALL_ITEM_GACHA);
}
