// A copy of the player from elsewhere: each thing has its number in its own entry, and of two with one number the first counts.
#include "events/letters/event_letter_service.h"
#include "shop/packs/shop_service.h"
#include "sidemodes/mine/miner_service.h"
#include "social/diary/diary_service.h"
#include "support/game_test.h"
#include "uikit/tutorial_service.h"

template <class Service>
static void ReadAgain() {
    PlayerService::Of<Service>().UpdatePlayerCollection();
}

TEST(Records, GoByTheirOwnNumbers) {
    const struct {
        const char *collection, *things, *number;
        std::vector<const char*> numbers;
        void (*readAgain)();
    } cases[] = {
        {"player_miner", "hero_recruit", "hero_type", {"103", "104"}, &ReadAgain<MinerService>},
        {"player_miner", "merchant_items", "item_slot", {"1", "2"}, &ReadAgain<MinerService>},
        {"player_miner", "player_mine_area", "area_id", {"1", "2"}, &ReadAgain<MinerService>},
        {"player_tutorials", "tutorials", "tutorial_feature_type", {"\"mail_tutorial\"", "\"booster_tutorial\""},
            &ReadAgain<TutorialService>},
        {"player_event_letter", "letters", "id", {"1", "2"}, &ReadAgain<EventLetterService>},
        {"player_diary", "diary_quest_collection", "day_index", {"0", "7"}, &ReadAgain<DiaryService>},
        {"player_shop", "surprise_packs", "surprise_pack_type", {"\"surprise_gift_1\"", "\"surprise_gift_2\""}, &ReadAgain<ShopService>},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.things);
        GameTest game;
        const auto entry = [&](size_t which) { return fmt::format("{{\"{}\": {}}}", c.number, c.numbers[which]); };
        const auto key = [&](size_t which) {
            return std::string(c.numbers[which][0] == '"' ? c.numbers[which] : "\"" + std::string(c.numbers[which]) + "\"");
        };
        c.readAgain();
        PlayerSaveLoadService::Slot(c.collection)
            .Restore(fmt::format("{{\"{}\": {{{}: {}, {}: {}}}}}", c.things, key(0), entry(1), key(1), entry(0)));
        c.readAgain();
        engine::Value record;
        ASSERT_TRUE(engine::ParseJson(PlayerSaveLoadService::Slot(c.collection).Dump(), record));
        const auto& things = record[c.things].AsMap();
        ASSERT_EQ(things.size(), 2u);
        for (const auto& [name, thing] : things)
            EXPECT_EQ(name, thing[c.number].IsText() ? thing[c.number].AsText() : engine::WriteJson(thing[c.number]));
    }
}
