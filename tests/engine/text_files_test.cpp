// The small text files that designers and translators write. Each mistake is logged with its file and line, and all other lines are used.
#include "engine/draw/text.h"
#include "engine/strings.h"
#include "support/bare_assets.h"
#include "support/expect_error.h"
#include "support/game_test.h"

TEST(TextFiles, NameTheLineOfWhatIsWrong) {
    const std::string mark = "\xEF\xBB\xBF";  // with it some editors begin a file
    const struct {
        const char* file;  // the file of the assets into which `text` is written
        std::string text, error;
    } cases[] = {
        {"strings/locales.txt", mark + "en English\r\nde\r\n", "locales.txt:2: what is \"de\" called"},
        {"strings/locales.txt", "en English\n\nfr Francais\n", "locales.txt:3: there is no folder \"fr\""},
        {"strings/en/lamps.txt", mark + "wick = Wick\noil: Oil\n", "lamps.txt:2: no \" = \" between key and text"},
        {"strings/en/lamps.txt", mark + "wick = Wick\n# a remark\nwick = Candle\n", "lamps.txt:3: key \"wick\" stands there twice"},
        {"fonts.txt", "# a remark\nfonts/Dosis-ExtraBold.otf\nfonts/no_such.otf\nOfAnotherMachine.otf\n",
            "fonts.txt:3: there is no file \"fonts/no_such.otf\""},
        {"inks.txt", mark + "# a remark\n#ffff00 #ffd75e\n#00ff0 #8fe07a\n", "inks.txt:3: \"#00ff0 #8fe07a\" are not two colours"},
        {"inks.txt", "#ffff00\n", "inks.txt:1: \"#ffff00\" are not two colours"},
    };
    for (const auto& c : cases) {
        const FreshFolder folder;
        MakeBareAssets(folder.path);
        folder.Write("strings/locales.txt", "en English\n");
        folder.Write("strings/en/lamps.txt", "wick = Wick\n");
        folder.Write(c.file, c.text);
        const ExpectError expected(c.error);
        const engine::Game game({.assets = folder.path, .saves = folder / "saves", .cloud = folder / "cloud"});
        const auto locales = engine::LoadLocales(folder / "strings");
        ASSERT_EQ(locales.size(), 1u);
        EXPECT_EQ(locales[0].name, "English");
        std::vector<std::string> errors;
        const auto tables = engine::LoadStringTables(folder / "strings", "en", errors);
        for (const std::string& error : errors) engine::LogError("{}", error);
        EXPECT_EQ(*tables.at(0).Find("wick"), "Wick") << c.error;
    }
}
