// In a saved game from another device, an entry may stand under a wrong key. The number inside the entry counts, and if two entries have the
// same number, the first one.
#include "events/letters/event_letter_service.h"
#include "shop/packs/shop_service.h"
#include "sidemodes/mine/miner_service.h"
#include "social/diary/diary_service.h"
#include "support/game_test.h"
#include "uikit/tutorial_service.h"

template <class Service>
static void ReloadRecord() {
    PlayerService::Of<Service>().UpdatePlayerCollection();
}

// The names and numbers of two enum values, for the `entries` of a case below.
template <class Enum>
static std::vector<std::pair<std::string, int>> NamesAndNumbersOf(Enum one, Enum other) {
    return {{std::string(EnumName(one)), static_cast<int>(one)}, {std::string(EnumName(other)), static_cast<int>(other)}};
}

TEST(Records, GoByTheirOwnNumbers) {
    const struct {
        const char *collection, *things, *number;  // names in the save: the record, a map in it, the number in each entry of the map
        std::vector<std::pair<std::string, int>> entries;  // the key of the entry, and the number inside it
        void (*reloadRecord)();
    } cases[] = {
        {"player_miner", "hero_recruit", "hero_type", {{"103", 103}, {"104", 104}}, &ReloadRecord<MinerService>},
        {"player_miner", "merchant_items", "item_slot", {{"1", 1}, {"2", 2}}, &ReloadRecord<MinerService>},
        {"player_miner", "player_mine_area", "area_id", {{"1", 1}, {"2", 2}}, &ReloadRecord<MinerService>},
        {"player_tutorials", "tutorials", "tutorial_feature_type",
            NamesAndNumbersOf(TutorialFeatureType::mail_tutorial, TutorialFeatureType::booster_tutorial), &ReloadRecord<TutorialService>},
        {"player_event_letter", "letters", "id", {{"1", 1}, {"2", 2}}, &ReloadRecord<EventLetterService>},
        {"player_diary", "diary_quest_collection", "day_index", {{"0", 0}, {"7", 7}}, &ReloadRecord<DiaryService>},
        {"player_shop", "surprise_packs", "surprise_pack_type", NamesAndNumbersOf(PackType::surprise_gift_1, PackType::surprise_gift_2),
            &ReloadRecord<ShopService>},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.things);
        GameTest game;
        c.reloadRecord();
        PlayerSaveLoadService::Slot(c.collection)
            .Restore(fmt::format(R"({{"{0}": {{"{2}": {{"{1}": {5}}}, "{4}": {{"{1}": {3}}}}}}})", c.things, c.number, c.entries[0].first,
                c.entries[0].second, c.entries[1].first, c.entries[1].second));
        c.reloadRecord();
        engine::Value record;
        ASSERT_TRUE(engine::ParseJson(PlayerSaveLoadService::Slot(c.collection).Dump(), record));
        ASSERT_EQ(record[c.things].AsMap().size(), 2u);
        for (const auto& [name, number] : c.entries) EXPECT_EQ(record[c.things][name][c.number].AsInt(), number) << name;
    }
}
