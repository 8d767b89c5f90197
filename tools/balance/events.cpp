// Writes the tables of the timed events. Fails if an event pays more or less a day than the plan allows.
#include <cmath>
#include <filesystem>
#include <map>

#include <fmt/format.h>

#include "balance.h"

namespace {

using Row = NumbersFile::Row;

// The worth of all these rewards together, in gems.
double WorthOf(const std::vector<Reward>& rewards) {
    static const NumbersFile shop(std::filesystem::path(SOURCE_DIR) / "tools/balance/shop.txt");
    double worth = 0;
    for (const Reward& reward : rewards)
        worth += reward.amount * shop.Number("worth " + reward.kind + (reward.kind == "money" ? "/" + reward.which : ""));
    return worth;
}

std::vector<Reward> RewardsOf(const Row& row, size_t first) { return {row.begin() + static_cast<ptrdiff_t>(first), row.end()}; }

// The lines "<word> <event> …", without these two words.
std::vector<Row> LinesOf(const NumbersFile& numbers, const std::string& word, const std::string& event) {
    std::vector<Row> lines;
    for (const Row& row : numbers.Rows())
        if (row.size() > 2 && row[0] == word && row[1] == event) lines.emplace_back(row.begin() + 2, row.end());
    return lines;
}

// Fails if an event whose rewards are worth so many gems pays too few or too many of them a day.
void CheckGemsPerDay(const NumbersFile& numbers, const std::string& event, double worth) {
    const auto range = numbers.Words("a day");
    const double day = worth / numbers.Number("stays " + event);
    if (day < ParseNumber(range[0]) || day > ParseNumber(range[1]))
        Fail(fmt::format("{} pays {:.0f} gems a day, not {} to {}", event, day, range[0], range[1]));
}

void WriteRewards(Table& table, const std::string& first, const std::vector<Reward>& rewards) {
    const std::string empty(static_cast<size_t>(std::ranges::count(first, ',')), ',');
    for (size_t i = 0; i < rewards.size(); ++i) table << (i ? empty : first) << "," << rewards[i].Cells() << "\n";
}

// ---------------------------------------------------------------- fruit

struct Fruit {
    double weight, worth;  // weight: the fruit's chance in a draw, relative to the others; worth: what it pays, in gems
};

// The expected worth of so many draws. Each fruit is drawn only once.
double ExpectedWorth(std::vector<Fruit> left, int draws) {
    double all = 0, expected = 0;
    for (const Fruit& fruit : left) all += fruit.weight;
    for (size_t i = 0; draws > 0 && i < left.size(); ++i) {
        std::vector<Fruit> others = left;
        others.erase(others.begin() + static_cast<ptrdiff_t>(i));
        expected += left[i].weight / all * (left[i].worth + ExpectedWorth(others, draws - 1));
    }
    return expected;
}

// Writes the tables of an event in which summons let the player pick fruit.
void WriteFruit(const NumbersFile& numbers, const std::string& event, const std::string& type) {
    const double pulls = numbers.Number("pulls a day"), later = numbers.Number("bar pulls a day"), days = numbers.Number("stays " + event);
    Table levels(type, "levels");
    levels << "level,summonRequired\n";
    int level = 0, reached = 0;
    for (const std::string& opens : numbers.Words("fruit opens")) {
        levels << ++level << "," << opens << "\n";
        reached += ParseNumber(opens) <= pulls;
    }

    Table rates(type, "rates"), contents(type, "fruits");
    rates << "fruitId,rate\n";
    contents << "id,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    std::vector<Fruit> fruits;
    for (const Row& row : LinesOf(numbers, "fruit", event)) {
        const auto rewards = RewardsOf(row, 1);
        fruits.push_back({ParseNumber(row[0]), WorthOf(rewards)});
        rates << fruits.size() << "," << row[0] << "\n";
        WriteRewards(contents, std::to_string(fruits.size()), rewards);
    }

    Table bar(type, "wealthyBar");
    bar << "id,summonRequired,rewards.resourceType,rewards.resourceId,rewards.resourceValue\n";
    double worth = ExpectedWorth(fruits, reached) * days;
    int id = 0;
    for (const Row& row : LinesOf(numbers, "chest", event)) {
        const auto rewards = RewardsOf(row, 1);
        WriteRewards(bar, fmt::format("{},{}", ++id, std::lround(ParseNumber(row[0]) / 100 * later * (days - 1.5) / 10) * 10), rewards);
        worth += WorthOf(rewards);
    }
    CheckGemsPerDay(numbers, event, worth);
}

// ---------------------------------------------------------------- calendars

void WriteCalendar(const NumbersFile& numbers, const std::string& event, const std::string& type) {
    Table daily(type, "loginDaily"), more(type, "loginCumulative");
    daily << "day,week,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    more << "day,reward.resourceType,reward.resourceId,reward.resourceValue\n";
    double worth = 0;
    int day = 0;
    for (const Reward& reward : RewardsOf(numbers.Words("days " + event), 0)) {
        daily << fmt::format("{},{},{}\n", day + 1, day / 7 + 1, reward.Cells());
        worth += WorthOf({reward});
        ++day;
    }
    for (const Row& row : LinesOf(numbers, "after", event)) {
        more << row[0] << "," << Reward(row[1]).Cells() << "\n";
        worth += WorthOf({Reward(row[1])});
    }
    CheckGemsPerDay(numbers, event, worth);
}

// ---------------------------------------------------------------- letters

// Writes the tables of the event in which players collect the letters of a word.
void WriteLetters(const NumbersFile& numbers) {
    const std::string type = "EventLetter.Model.DataCsv.EventLetterConfigData";
    Table letters(type, "letters"), prizes(type, "prizes");
    letters << "id,letter\n";
    int id = 0;
    for (const std::string& letter : numbers.Words("word")) letters << ++id << "," << letter << "\n";
    const auto found = numbers.Words("letters found");
    Table(type, "constants") << "minDropNumberLetter,maxDropNumberLetter\n" << found[0] << "," << found[1] << "\n";

    prizes << "id,rewards.resourceType,rewards.resourceId,rewards.resourceValue,numberInPool\n";
    double worth = 0;
    id = 0;
    for (const Row& row : numbers.Rows()) {
        if (row[0] != "prize") continue;
        const Reward reward(row[2]);
        prizes << fmt::format("{},{},{}\n", ++id, reward.Cells(), row[1]);
        worth += ParseNumber(row[1]) * WorthOf({reward});
    }
    CheckGemsPerDay(numbers, "event_letter", worth);
}

const TableWriter events("events", [](const NumbersFile& numbers) {
    WriteFruit(numbers, "event_summon", "EventSummon.Model.DataCsv.EventSummonConfigData");
    WriteFruit(numbers, "event_new_year", "EventNewYear.Model.EventNewYearConfigData");
    WriteFruit(numbers, "event_lunar_new_year", "EventLunarNewYear.EventLunarNewYearConfigData");
    WriteCalendar(numbers, "event_login", "EventLogin.EventLoginConfigData");
    WriteCalendar(numbers, "event_halloween_login", "EventHalloween.EventHalloweenConfigData");
    WriteLetters(numbers);
    Table visits("SevenDayLogin.SevenDayLoginDataConfig", "days");
    visits << "dayIndex,rewards.resourceType,rewards.resourceId,rewards.rewardQuantity\n";
    int day = 0;
    for (const Reward& reward : RewardsOf(numbers.Words("visits"), 0)) visits << day++ << "," << reward.Cells() << "\n";
});

}  // namespace
