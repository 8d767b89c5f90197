// Everything that designers and translators edit, loaded once: what is wrong is named here and never reaches a player. What
// belongs to a single feature is tested in that feature's file beside this one.
#include <algorithm>
#include <fstream>
#include <regex>
#include <set>

#include "campaign/campaign_config_data.h"
#include "campaign/idle/idle_reward_config_data.h"
#include "economy/money_type.h"
#include "economy/resource_config_data.h"
#include "economy/stat_type.h"
#include "engine/draw/window.h"
#include "engine/strings.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/logic_code.h"
#include "foundation/singleton.h"
#include "foundation/web_pages_config_data.h"
#include "outside/outside.h"
#include "social/leaderboard/leaderboard_service.h"
#include "support/game_test.h"

// Returns the contents of all files below a folder that have one of these endings, except the files that are named in `without`.
static std::string ReadFolder(
    const char* folder, std::initializer_list<std::string_view> endings, std::initializer_list<std::string_view> without = {}) {
    std::ostringstream all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(std::filesystem::path(SOURCE_DIR) / folder))
        if (std::ranges::count(endings, file.path().extension().string()) && !std::ranges::count(without, file.path().filename().string()))
            all << std::ifstream(file.path()).rdbuf() << '\n';
    return all.str();
}

TEST(Assets, EveryTemplateCanBeMade) {
    GameTest game;
    outside::Outside::Get();
    LocalizeService::Initialize().Forget();
    for (const std::string& error : game.Game().GetTemplates().CheckAll()) ADD_FAILURE() << error;
}

// A bullet, an effect or the row of a list is made during the game, from a template that another one names. Each of these has to exist.
TEST(Assets, EveryTemplateThatIsMadeLaterIsThere) {
    GameTest game;
    static const std::regex later(
        R"re( (bullet|bulletAttack1|otherBullet|impactEffect|explosion|effect|startEffect|leave|mark|helper|row)="(\w+)")re");
    const std::string all = ReadFolder("assets", {".xml"});
    std::set<std::string> told;
    for (std::sregex_iterator it(all.begin(), all.end(), later), end; it != end; ++it)
        if (!game.Game().GetTemplates().Has((*it)[2].str()) && told.insert(it->str()).second)
            ADD_FAILURE() << "there is no template for" << it->str();
}

TEST(Assets, EveryRecordedMovementCanBePlayed) {
    GameTest game;
    auto& player = *engine::Object::Make("thing", &game.Game().World())->Add<engine::ClipPlayer>();
    for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(SOURCE_DIR) / "assets/clips"))
        EXPECT_TRUE(player.Play(file.path().stem().string())) << file.path();
}

// A wide window shows only 1440 units of height: the title, the close button and the lower edge of each modal must lie within them.
TEST(Assets, EveryModalFitsIntoAWideWindow) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    engine::Object& window = *engine::Object::Make("window", &game.Game().Interface());
    window.SetSize({1080, engine::LowestDesignHeight});
    const engine::Rect all = window.WorldRect();
    for (const std::string& key : game.Game().GetTemplates().Keys()) {
        if (!key.starts_with("modal_") || key == "modal_frame") continue;
        engine::Object* modal = game.Game().GetTemplates().Make(key, &window, false);
        const engine::Object* ribbon = modal ? modal->Find("ribbon") : nullptr;
        if (!ribbon) continue;
        EXPECT_LE(ribbon->WorldRect().Top(), all.Top()) << key;
        EXPECT_GE(modal->WorldRect().y, all.y) << key;
    }
}

// A view that darkens the window itself must not open or close by folding: its shade would fold, too, as a dark band across the bright window.
TEST(Assets, NoDarkIsFolded) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    engine::Object& window = *engine::Object::Make("window", &game.Game().Interface());
    window.SetSize({1080, engine::LowestDesignHeight});
    const engine::Rect all = window.WorldRect();
    const auto folds = [](PaperMotion motion) { return motion == PaperMotion::Default || motion == PaperMotion::Unfold; };
    for (const std::string& key : game.Game().GetTemplates().Keys()) {
        engine::Object* made = key.starts_with("activity_") ? game.Game().GetTemplates().Make(key, &window, false) : nullptr;
        const Activity* view = made ? made->Get<Activity>() : nullptr;
        if (!view || (!folds(view->enters) && !folds(view->leaves))) continue;
        std::vector<engine::Shade*> shades;
        made->GetAllBelow(shades);
        for (const engine::Shade* shade : shades) {
            const engine::Rect dark = shade->Owner().WorldRect();
            EXPECT_FALSE(dark.Contains(all.Low()) && dark.Contains(all.High())) << key << " has to fade";
        }
    }
}

// Money, stats and rarities have pictures and texts whose names are made from the members of an enum. Pictures that the tables of one feature name
// are checked in that feature's file.
TEST(Assets, EveryMoneyStatAndRarityHasItsPicture) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    for (const auto& money : engine::EnumMembers<MoneyType>()) {
        if (money.value < 0) continue;
        EXPECT_TRUE(LoadSpriteService::LoadCurrencyIcon(static_cast<MoneyType>(money.value))) << money.name;
        EXPECT_TRUE(LocalizeService::Has("preview_money_" + std::string(money.name))) << money.name << ": who taps on it reads nothing";
    }
    for (const auto& line : engine::EnumMembers<EnhanceStatType>())
        if (line.value > 0) EXPECT_TRUE(LoadSpriteService::LoadStatIcon(static_cast<EnhanceStatType>(line.value))) << line.name;
    for (const auto& rarity : engine::EnumMembers<RarityEnum>())
        if (rarity.value >= 0) EXPECT_TRUE(LoadSpriteService::LoadHolderRaritySprite(static_cast<RarityEnum>(rarity.value))) << rarity.name;
}

TEST(Assets, EveryTableIsSound) {
    GameTest game;
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<Gameplay::Campaign::CampaignSpawnLevelConfig>();  // the game reads these when it needs them
    tables.AddTableToPreload<Gameplay::Campaign::CampaignGoldDropConfig>();
    tables.AddTableToPreload<IdleReward::IdleRewardCampaignFirstHalfConfig>();
    tables.AddTableToPreload<IdleReward::IdleRewardCampaignSecondHalfConfig>();
    tables.AddTableToPreload<Leaderboard::Model::LeaderboardRewardConfigData>();
    tables.AddTableToPreload<Resource::ResourceConfigData>();
    std::set<std::string_view> read;
    for (const auto& table : tables.TablesToPreload()) {
        EXPECT_NE(tables.LoadTable(table), nullptr) << table.key << ": the log above names file and line";
        read.insert(table.key);
    }
    for (const auto& folder : std::filesystem::directory_iterator(std::filesystem::path(SOURCE_DIR) / "assets/tables"))
        EXPECT_TRUE(read.contains(folder.path().filename().string())) << "nobody reads " << folder.path();
}

static std::vector<std::string> Placeholders(std::string text) {
    static const std::regex date(R"((\{\d+):[^}]*yy[^}]*\})"), place(R"(\{\d+[^}]*\})");
    text = std::regex_replace(text, date, "$1:date}");  // each language has its own date format
    std::vector<std::string> found;
    for (std::sregex_iterator it(text.begin(), text.end(), place), end; it != end; ++it) found.push_back(it->str());
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}

// Every key of every language stands in all others, in the same table, with the same places to fill.
TEST(Assets, EveryLanguageHasEveryText) {
    const auto strings = std::filesystem::path(SOURCE_DIR) / "assets/strings";
    const auto locales = engine::LoadLocales(strings);
    ASSERT_GE(locales.size(), 2u);
    std::map<std::string, std::map<std::string, std::string>> texts;  // "table/key" -> locale -> text
    std::vector<std::string> errors;
    for (const auto& locale : locales) {
        std::map<std::string, std::string> seen;
        for (const auto& table : engine::LoadStringTables(strings, locale.code, errors))
            for (const auto& [key, text] : table.texts) {
                texts[table.name + "/" + key][locale.code] = text;
                const auto [other, fresh] = seen.emplace(key, table.name);
                EXPECT_TRUE(fresh) << locale.code << ": \"" << key << "\" stands in " << other->second << " and in " << table.name;
            }
    }
    for (const auto& error : errors) ADD_FAILURE() << error;
    for (const auto& [key, versions] : texts)
        for (const auto& locale : locales) {
            const auto it = versions.find(locale.code);
            if (it == versions.end()) ADD_FAILURE() << locale.code << " lacks " << key;
            else EXPECT_EQ(Placeholders(it->second), Placeholders(versions.begin()->second)) << locale.code << ": " << key;
        }
}

TEST(Assets, EveryPageForTheBrowserIsThereInEveryLanguage) {
    GameTest game;
    const auto& pages = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::WebPagesConfigData>();
    for (const std::string& page : {pages.policy, pages.support, pages.store})
        for (const auto& locale : engine::LoadLocales(std::filesystem::path(SOURCE_DIR) / "assets/strings"))
            EXPECT_TRUE(std::filesystem::exists(
                std::filesystem::path(SOURCE_DIR) / "assets/pages" / locale.code / (page.substr(page.rfind('/') + 1) + ".html")))
                << locale.code << ": " << page;
}

// Each text whose key is written in the code has to exist, and a message for every LogicCode.
TEST(Assets, EveryTextThatIsAskedForIsThere) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    for (const auto& code : engine::EnumMembers<LogicCode>())
        if (code.value < 900) EXPECT_TRUE(LocalizeService::Has("logic_code_" + std::to_string(code.value))) << code.name;
    static const std::regex asked(R"re(\b(?:GetLocalizedString|Localized|Say)\("(\w+)"[,)])re");
    for (const auto& file : std::filesystem::recursive_directory_iterator(std::filesystem::path(SOURCE_DIR) / "src")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream in(file.path());
        const std::string code{std::istreambuf_iterator<char>(in), {}};
        for (std::sregex_iterator it(code.begin(), code.end(), asked), end; it != end; ++it)
            EXPECT_TRUE(LocalizeService::Has((*it)[1].str())) << file.path().filename() << " asks for " << (*it)[1];
    }
}

static std::set<std::string> Words(const std::string& text) {
    std::set<std::string> words;
    for (size_t i = 0; i < text.size();) {
        const size_t begin = i;
        while (i < text.size() && (std::isalnum(static_cast<unsigned char>(text[i])) || text[i] == '_')) ++i;
        if (i > begin) words.insert(text.substr(begin, i - begin));
        else ++i;
    }
    return words;
}

// Some way in the game has to lead to each view. Those listed here wait for a feature that the game doesn't have yet: docs/architecture.md.
TEST(Assets, EveryViewHasAWayToIt) {
    const std::set<std::string> waiting{"modal_mine_select_area", "modal_mine_select_hero", "modal_mine_target", "modal_mine_merchant",
        "modal_mine_clear_area", "modal_mine_lose_area", "modal_mine_confirm_buy_crystal", "modal_pop_up_policy",
        "modal_show_rewards_roulette", "activity_show_rewards"};
    std::string all = ReadFolder("src", {".h", ".cpp"}, {"view_types.h", "modals.cpp"}) + ReadFolder("assets", {".xml", ".csv"});
    constexpr std::string_view kExists = "extern const ModalType ";  // only declares a view, and opens none
    for (size_t at = 0; (at = all.find(kExists, at)) != all.npos;) all.erase(at, all.find(';', at) - at);
    const std::set<std::string> named = Words(all);
    GameTest game;
    for (const std::string& key : game.Game().GetTemplates().Keys())
        if (key.starts_with("modal_") || key.starts_with("activity_") || key.starts_with("screen_") || key.starts_with("sheet_") ||
            key.starts_with("look_"))
            EXPECT_EQ(named.contains(key), !waiting.contains(key)) << key;
}

// Finds texts whose key is used nowhere. A key stands as a whole in a view, a table or the code, or can be joined from parts: literals
// such as "relic_name_{}", numbers, names of enum members and words of the tables.
TEST(Assets, NoTextIsLeftThatNobodyAsksFor) {
    const std::string code = ReadFolder("src", {".h", ".cpp"}), views = ReadFolder("assets/views", {".xml"});
    const std::set<std::string> inTables = Words(ReadFolder("assets/tables", {".csv"}));
    std::set<std::string> whole = Words(views), pieces;
    whole.insert(inTables.begin(), inTables.end());
    static const std::regex literal(R"re("([\w{}:]+)")re"), hole(R"(\{[^}]*\})");
    for (const std::string* text : {&code, &views})
        for (std::sregex_iterator it(text->begin(), text->end(), literal), end; it != end; ++it) {
            const std::string key = (*it)[1];
            whole.insert(key);
            if (key.find('{') == key.npos && key.front() != '_' && key.back() != '_') continue;
            for (std::sregex_token_iterator part(key.begin(), key.end(), hole, -1), none; part != none; ++part) {
                const std::string piece = part->str();
                const size_t first = piece.find_first_not_of('_');
                if (first != piece.npos) pieces.insert(piece.substr(first, piece.find_last_not_of('_') - first + 1));
            }
        }
    for (size_t at = code.find("ENUM("); at != code.npos; at = code.find("ENUM(", at + 1))
        for (std::string name : Words(code.substr(at, code.find(')', at) - at))) {
            std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
            pieces.insert(name);
        }
    // Whether a key can contain this part: a number, or a text in the code, the views or the tables. The tables don't count for a part that is
    // only the key's first word (isWord), as they hold nearly any single word.
    const auto isPiece = [&](const std::string& part, bool isWord) {
        return pieces.contains(part) || part.find_first_not_of("0123456789") == part.npos || (!isWord && inTables.contains(part));
    };
    const auto isMade = [&](std::string key) {
        std::ranges::transform(key, key.begin(), [](unsigned char c) { return std::tolower(c); });
        std::set<size_t> reached{0};  // the positions in the key where its next piece may begin
        for (const size_t begin : reached)
            for (size_t end = begin; end < key.size();) {
                end = std::min(key.find('_', end + 1), key.size());
                if (isPiece(key.substr(begin, end - begin), begin == 0 && key.find('_') == end)) reached.insert(end + 1);
            }
        return reached.contains(key.size() + 1);
    };
    std::vector<std::string> errors;
    for (const auto& table : engine::LoadStringTables(std::filesystem::path(SOURCE_DIR) / "assets/strings", "en", errors))
        for (const auto& [key, text] : table.texts)
            EXPECT_TRUE(whole.contains(key) || isMade(key)) << "nobody asks for " << table.name << "/" << key << ": " << text;
}
