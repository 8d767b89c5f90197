// Rules for the tables of the timed events.
#include <fstream>
#include <set>

#include "events/calendar/event_login_service.h"
#include "events/fruit/event_summon_service.h"
#include "events/letters/event_letter_service.h"
#include "events/seven_days/seven_day_login_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "support/game_test.h"

namespace {

template <class Row>
void CheckRewards(const std::vector<Row>& rewards) {
    EXPECT_FALSE(rewards.empty());
    for (const ResourceItem& reward : ToResourceItems(rewards)) {
        EXPECT_GT(reward.ResourceBigNumber.GetValueInDouble(), 0);
        EXPECT_FALSE(reward.ResourceType == ResourceType::money && reward.ResourceId == static_cast<int>(MoneyType::gold))
            << "gold soon grows past what a row can say";
        EXPECT_TRUE(LoadSpriteService::LoadIcon(reward.ResourceType, reward.ResourceId)) << reward.GetKeyCheckSame();
    }
}

void CheckFruit(const FruitConfigData& table, const char* name) {
    SCOPED_TRACE(name);
    ASSERT_FALSE(table.levels.empty());
    for (size_t i = 0; i < table.levels.size(); ++i) {
        EXPECT_EQ(table.levels[i].level, static_cast<int>(i) + 1) << "a gap: that fruit would be free";
        if (i) EXPECT_GT(table.levels[i].summonRequired, table.levels[i - 1].summonRequired);
    }
    EXPECT_GE(table.rates.size(), table.levels.size()) << "too few fruits for a day";
    for (const FruitRewardRate& rate : table.rates) {
        EXPECT_GT(rate.rate, 0) << rate.fruitId;
        ASSERT_TRUE(table.fruitRewardDataCsv.Contains(rate.fruitId)) << rate.fruitId;
        CheckRewards(table.fruitRewardDataCsv.Find(rate.fruitId)->rewards);
    }
    std::set<int> marks;
    for (const WealthyBarDataCsv& row : table.wealthyBar) {
        EXPECT_TRUE(marks.insert(row.summonRequired).second) << "two chests at " << row.summonRequired << " would be taken together";
        CheckRewards(row.rewards);
    }
}

void CheckCalendar(const LoginConfigData& table, const char* name) {
    SCOPED_TRACE(name);
    ASSERT_EQ(table.loginDaily.size(), 21u);
    for (int i = 0; i < 21; ++i) {
        EXPECT_EQ(table.loginDaily[static_cast<size_t>(i)].day, i + 1);
        EXPECT_EQ(table.loginDaily[static_cast<size_t>(i)].week, i / 7 + 1);
        CheckRewards(std::vector{table.loginDaily[static_cast<size_t>(i)].reward});
    }
    for (const EventLoginCumulativeCsv& row : table.loginCumulative) {
        EXPECT_LE(row.day, 21) << "whoever misses a week could not have it";
        CheckRewards(std::vector{row.reward});
    }
}

}  // namespace

TEST(EventTables, KeepTheirRules) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    auto& tables = Singleton::Of<LoadResourceService>();
    CheckFruit(tables.LoadCsvOrEmpty<EventSummon::Model::DataCsv::EventSummonConfigData>(), "jugglers");
    CheckFruit(tables.LoadCsvOrEmpty<EventNewYear::Model::EventNewYearConfigData>(), "firework makers");
    CheckFruit(tables.LoadCsvOrEmpty<EventLunarNewYear::EventLunarNewYearConfigData>(), "lantern carriers");
    CheckCalendar(tables.LoadCsvOrEmpty<EventLogin::EventLoginConfigData>(), "brass band");
    CheckCalendar(tables.LoadCsvOrEmpty<EventHalloween::EventHalloweenConfigData>(), "ghost train");

    const auto& letters = tables.LoadCsvOrEmpty<EventLetter::Model::DataCsv::EventLetterConfigData>();
    std::string word;
    for (const LetterConfig& letter : letters.letters) {
        word += engine::EnumName(letter.letter);
        EXPECT_TRUE(LoadSpriteService::LoadEvenLetter(letter.id)) << letter.id;
    }
    EXPECT_EQ(word, "FINALE");
    EXPECT_EQ(letters.maxNumberGacha, 28);
    for (const ItemGachaConfig& prize : letters.prizes) {
        EXPECT_EQ(prize.rewards.size(), 1u) << prize.id << ": only the first line is paid";
        CheckRewards(prize.rewards);
    }

    const auto& visits = tables.LoadCsvOrEmpty<SevenDayLogin::SevenDayLoginDataConfig>();
    ASSERT_EQ(visits.days.size(), 7u);
    for (int day = 0; day < 7; ++day) {
        ASSERT_TRUE(visits.dayLoginConfigs.Contains(day));
        CheckRewards(visits.dayLoginConfigs.Find(day)->rewards);
    }
    std::ostringstream schedule;
    schedule << std::ifstream(SOURCE_DIR "/assets/cloud/server_admin/event_times_new_1.json").rdbuf();
    for (const EventService::Event& event : EventService::Events()) {
        const std::string name(engine::EnumName(event.type));
        EXPECT_TRUE(game.Game().GetTemplates().Has(name)) << name << " has no poster in assets/views/events";
        EXPECT_TRUE(LocalizeService::Has(name)) << name << " has no name in assets/strings";
        EXPECT_NE(schedule.str().find('"' + name + '"'), std::string::npos) << name << " never comes: assets/cloud/server_admin";
    }
}

// Tickets belong to the letter event, which gives them for whole words and keeps them itself: as a reward elsewhere they would be lost.
TEST(EventTables, NoTableGivesTickets) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(std::filesystem::path(SOURCE_DIR) / "assets/tables")) {
        if (file.path().extension() != ".csv" || file.path().parent_path().filename() == "Utils.SpriteLookupData") continue;
        std::ifstream in(file.path());
        const std::string text{std::istreambuf_iterator<char>(in), {}};
        EXPECT_EQ(text.find("event_letter_ticket"), text.npos) << file.path();
    }
}

// docs/operating.md, from which operators fill the calendar, names exactly the events that have a poster.
TEST(Assets, TheEventsOfTheManualHaveTheirPosters) {
    GameTest game;
    std::ostringstream manual;
    manual << std::ifstream(SOURCE_DIR "/docs/operating.md").rdbuf();
    for (const auto& event : engine::EnumMembers<EventType>())
        if (event.value != 0)
            EXPECT_EQ(
                manual.str().find("`" + std::string(event.name) + "`") != std::string::npos, game.Game().GetTemplates().Has(event.name))
                << event.name;
}
