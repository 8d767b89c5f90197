#include <gtest/gtest.h>

#include "engine/describe.h"
#include "engine/format.h"
#include "engine/table.h"
#include "engine/limit_counts.h"
#include "support/game_test.h"

ENUM(Shade3, none = -1, dark, light = 5, bright)

namespace Lamps {
// A made-up part of a table's row: each LampCsv has several.
struct WickCsv {
    int32_t length = 0;
    float burn = 1;
    DESCRIBE(WickCsv, length, burn)
};
struct LampCsv {
    std::string name;
    Shade3 shade{};
    std::vector<int32_t> colours;
    int32_t ignored = 7;
    std::vector<WickCsv> wicks;
    DESCRIBE(LampCsv, name, shade, (colours, Columns("colours_{0}")), (ignored, NoColumn), wicks)
};
struct LampConfigData {
    std::vector<LampCsv> lamps;
    float oil = 0;
    DESCRIBE(LampConfigData, lamps, oil)
};
}  // namespace Lamps

struct BaseRecord {
    int32_t Level = 1;
    std::map<Shade3, std::string> Names;
    bool IsSeen = true;
    DESCRIBE(BaseRecord, (Level, Key("level")), (Names, Key("names")), (IsSeen, DeviceOnly))
};
struct DerivedRecord : BaseRecord {
    std::vector<double> Steps;
    DESCRIBE(DerivedRecord, (Steps, Key("steps")))
};

TEST(Describe, EnumsKnowTheirNames) {
    EXPECT_EQ(engine::EnumName(Shade3::light), "light");
    EXPECT_EQ(engine::EnumValue<Shade3>("bright"), static_cast<Shade3>(6));
    EXPECT_EQ(engine::EnumName(static_cast<Shade3>(3)), "");
}

TEST(Describe, RecordsSurviveTheirStores) {
    DerivedRecord record;
    record.Level = 12;
    record.Names[Shade3::light] = "noon";
    record.IsSeen = false;
    record.Steps = {1, 2.5};
    DerivedRecord device, cloud;
    engine::Value read;
    ASSERT_TRUE(engine::ParseJson(engine::WriteJson(engine::ToValue(record)), read));
    engine::LoadValue(device, read);
    EXPECT_EQ(device.Level, 12);
    EXPECT_EQ(device.Names.at(Shade3::light), "noon");
    EXPECT_FALSE(device.IsSeen);
    EXPECT_EQ(device.Steps, record.Steps);
    engine::LoadValue(cloud, engine::ToValue(record, engine::Store::Cloud), engine::Store::Cloud);
    EXPECT_TRUE(cloud.IsSeen) << "what belongs to the device stays there";
}

TEST(Describe, AWrongValueKeepsTheDefaultAndIsNamed) {
    engine::Value value;
    ASSERT_TRUE(engine::ParseJson(R"({"level":"high","steps":[1,"x"]})", value));
    DerivedRecord record;
    std::vector<std::string> problems;
    engine::LoadValue(record, value, engine::Store::Device, [&](const std::string& what) { problems.push_back(what); });
    EXPECT_EQ(record.Level, 1);
    EXPECT_EQ(problems, (std::vector<std::string>{"level", "steps[1]"}));
}

TEST(Describe, CountsThatNoGameReachesCanBeAddedTo) {
    DerivedRecord record;
    record.Level = INT32_MIN;
    record.Names[Shade3::dark] = "dusk";
    record.Steps = {1e300, 2.5};
    engine::LimitCounts(engine::TypeOf<DerivedRecord>(), &record);
    EXPECT_EQ(record.Level, -100'000'000);
    EXPECT_EQ(record.Names.at(Shade3::dark), "dusk");
    EXPECT_EQ(record.Steps, (std::vector<double>{1e9, 2.5}));
}

class TableTest : public testing::Test {
protected:
    const FreshFolder folder;
    void Write(const std::string& file, const std::string& text) { folder.Write("Lamps.LampConfigData/" + file, text); }
    std::vector<std::string> errors;
    Lamps::LampConfigData table;
};

TEST_F(TableTest, ReadsRowsInsideRows) {
    Write("values.csv", "name,value\noil,2.5\n");
    Write("lamps.csv", "name,shade,colours,wicks.length,wicks.burn\n\"Old, bent\",light,3;4,10,1.5\n,,,12,\n# a remark\nTall,dark,,7,2\n");
    ASSERT_TRUE(engine::LoadTable(folder.path, table, errors)) << errors[0];
    EXPECT_EQ(table.oil, 2.5f);
    ASSERT_EQ(table.lamps.size(), 2u);
    EXPECT_EQ(table.lamps[0].name, "Old, bent");
    EXPECT_EQ(table.lamps[0].colours, (std::vector<int32_t>{3, 4}));
    ASSERT_EQ(table.lamps[0].wicks.size(), 2u);
    EXPECT_EQ(table.lamps[0].wicks[1].length, 12);
    EXPECT_EQ(table.lamps[0].wicks[1].burn, 1) << "a blank cell keeps the default";
}

TEST_F(TableTest, NamesFileAndLineOfWhatIsWrong) {
    const std::string head = "name,shade,colours,wicks.length,wicks.burn\n", good = head + "A,light,3,10,1\n", oil = "name,value\noil,1\n";
    const struct {
        std::string lamps, values, error;  // the texts of lamps.csv and values.csv, and the error that they cause
    } cases[] = {
        {"name,shade,wicks.length,wicks.burn\nA,light,10,1\n", oil, "lamps.csv:1: column \"colours\" is missing"},
        {"name,shade,colours,colors,wicks.length,wicks.burn\n", oil, "lamps.csv:1: column \"colors\" is unknown"},
        {"name,shade,colours,name,wicks.length,wicks.burn\n", oil, "lamps.csv:1: column \"name\" stands there twice"},
        {"name;shade;colours;wicks.length;wicks.burn\nA;light;3;10;1\n", oil, "lamps.csv:1: column \"name\" is missing"},
        {"", oil, "lamps.csv:1: has no line of column names"},
        {head + "A,lihgt,3,10,1\n", oil, "lamps.csv:2: \"lihgt\" does not fit column \"shade\""},
        {head + "A,light,3;x,10,1\n", oil, "lamps.csv:2: \"3;x\" does not fit column \"colours\""},
        {head + "A,light,99999999999,10,1\n", oil, "lamps.csv:2: \"99999999999\" does not fit column \"colours\""},
        {head + "# a remark\nA,light,3,10,1,5\n", oil, "lamps.csv:3: has 6 cells, and line 1 has 5"},
        {head + "A,light\n", oil, "lamps.csv:2: has 2 cells, and line 1 has 5"},
        {head + "A,light,3,10,1\n\"B,light,3,10,1\nC,light,3,10,1\n", oil, "lamps.csv:3: a quote is never closed"},
        {head + ",,,12,1\n", oil, "lamps.csv:2: there is no row above to which this belongs"},
        {good, "name,value\noil,much\n", "values.csv:2: \"much\" does not fit \"oil\""},
        {good, "name,value\noil,2,5\n", "values.csv:2: \"2,5\" does not fit \"oil\""},
        {good, "name,value\noli,2\n", "values.csv:2: \"oli\" is unknown"},
        {good, "name,value\noil,1\noil,2\n", "values.csv:3: \"oil\" is unknown or stands there twice"},
        {good, "name,value\n", "values.csv: \"oil\" is missing"},
    };
    for (const auto& c : cases) {
        Write("lamps.csv", c.lamps);
        Write("values.csv", c.values);
        errors.clear();
        EXPECT_FALSE(engine::LoadTable(folder.path, table, errors)) << c.error;
        std::string all;
        for (const auto& e : errors) all += e + "\n";
        EXPECT_NE(all.find(c.error), all.npos) << "expected " << c.error << "\nand was told " << all;
    }
}

TEST(Format, WritesLikeThePlacesSay) {
    const engine::Duration day = engine::Duration::FromSeconds(86400 + 3723);
    const struct {
        const char* format;
        engine::FormatArg arg;
        const char* text;
    } cases[] = {
        {"{0}", 12, "12"},
        {"{0}%", 0.3f * 100, "30%"},
        {"{0}", 123456789.5, "123456790"},
        {"{0}", 2.25f, "2.25"},
        {"{0:0.##}%", 12.5, "12.5%"},
        {"{0:0.##}", 0.125, "0.13"},
        {"{0:N0}", 1234567, "1,234,567"},
        {"{0:00}", 7, "07"},
        {R"({0:hh\:mm\:ss})", day, "01:02:03"},
        {"{0:P}", 0.256, "25.60 %"},
        {"{1}", 3, "{1}"},
        {"a {{0}} b", 3, "a {0} b"},
        {"{0:yyyyMMdd_HHmmss}", engine::DateTime::FromUnixSeconds(1'767'225'661), "20260101_000101"},
        {"{0:#,##0.0}", -1234.56, "-1,234.6"},
        {"{0:0}", -0.2, "0"},
    };
    for (const auto& c : cases) EXPECT_EQ(engine::Format(c.format, {c.arg}), c.text) << c.format;
}
