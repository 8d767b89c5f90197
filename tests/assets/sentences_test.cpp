// Texts into which the tables put numbers, checked at every level and in every language as the player reads them.
#include <fstream>
#include <regex>
#include <set>

#include "dungeons/dungeon_modes.h"
#include "economy/hero_config_data.h"
#include "events/giant/giant_config_data.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/utility_game.h"
#include "growth/boosters/booster_config_data.h"
#include "growth/relics/artifact_service.h"
#include "growth/relics/relic_service.h"
#include "growth/ring_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "growth/traits/trait_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/hero_service.h"
#include "heroes/linking/item_linking_config_data.h"
#include "heroes/skills/skill_service.h"
#include "shop/summon/gacha_config_data.h"
#include "sidemodes/land/world_land_config_data.h"
#include "sidemodes/tower/mini_game_config_data.h"
#include "support/game_test.h"
#include "uikit/ads_config_data.h"

namespace {

constexpr int CHECKED_LEVELS = 100;

// Checks a text that the player reads. A row that is wrong at one level is mostly wrong at all of them, so it is reported once.
void CheckText(const std::string& row, const std::string& text) {
    static std::set<std::string> told;
    if (told.contains(row.substr(0, row.find(',')))) return;
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    const int before = result.total_part_count();
    static const std::regex endless(R"([0-9]\.[0-9]{3})"), nothing(R"((^|[^0-9.])0%)"), unfilled(R"([{}#])"),
        longTimes(R"([0-9]\.[0-9]{2,} ?(s\b|second|Sekunde))");
    const auto holds = [&text](const std::regex& fault) { return std::regex_search(text, fault); };
    EXPECT_FALSE(text.empty()) << row << " says nothing";
    EXPECT_FALSE(holds(endless)) << row << ", nobody reads so many digits: " << text;
    EXPECT_FALSE(holds(longTimes)) << row << ", nobody counts hundredths of a second: " << text;
    EXPECT_FALSE(holds(nothing)) << row << " promises nothing: " << text;
    EXPECT_FALSE(std::regex_search(std::regex_replace(text, std::regex("<[^>]*>"), ""), unfilled)) << row << " is not filled in: " << text;
    if (result.total_part_count() > before) told.insert(row.substr(0, row.find(',')));
}
void CheckText(const std::string& row, const EffectData& bonus) { CheckText(row, bonus.GetDescription()); }
void CheckText(const std::string& row, const std::vector<EffectData>& bonuses) {
    for (const EffectData& bonus : bonuses) CheckText(row, bonus);
}
std::string Row(const char* kind, int id, int level = 0) { return fmt::format("{} {}, level {}", kind, id, level); }

// Runs CheckText for every bonus in the game's tables.
void CheckAllTexts() {
    const auto levels = [](auto read) {
        for (int level = 1; level <= CHECKED_LEVELS; ++level) read(level);
    };
    for (const auto& set : {ItemLinkingType::gear_weapon, ItemLinkingType::skill, ItemLinkingType::pet})
        for (const auto& [id, row] : ItemLinking::ItemLinkingConfigData::Load().GetDictItemLinkingConfigCsv(set))
            levels([&, id = id, &row = row](int level) { CheckText(Row("set", id, level), row.GetEffectStatData(level)); });
    const auto& stars = PlayerService::Of<ZodiacService>().ZodiacConfig();
    for (const auto& star : stars.starBuffs) levels([&](int level) { CheckText(Row("star", star.id, level), star.GetEffectData(level)); });
    for (const auto& figure : stars.typeBuffs) CheckText("a figure", figure.GetEffectData());
    const auto& masks = PlayerService::Of<TraitService>().TraitConfig();
    for (const auto& mask : masks.buffs)
        for (const auto& rank : mask.buffDetails)
            for (const float value : {rank.minEffectValue, rank.maxEffectValue}) CheckText(Row("mask", mask.id), rank.GetEffectData(value));
    for (const auto& race : masks.synergyBuffs)
        for (const auto& set : race.buffRequired) CheckText("a race of masks", set.GetEffectData());
    auto& heroes = PlayerService::Of<MasteryService>();
    for (const TalentTree* tree :
        std::initializer_list<const TalentTree*>{&heroes.Mastery(), &heroes.Ascension(), &PlayerService::Of<AlchemyService>()})
        for (const TalentNode& node : tree->Nodes())
            for (int level = 1; level <= (node.IsEndless() ? CHECKED_LEVELS : node.levelMax); ++level)
                CheckText(Row("node", node.id, level), node.GetEffectData(level));
    for (const CurioCollection* things :
        std::initializer_list<const CurioCollection*>{&PlayerService::Of<RelicService>(), &PlayerService::Of<ArtifactService>()})
        for (const int id : things->Config().GetAllId())
            levels([&](int level) {
                CheckText(Row(things->GetIdentity().word, id, level),
                    things->GetSkillData(id)
                        ->GetSkillDescription(fmt::format("{}_skill_{}", things->GetIdentity().word, id), level)
                        .Content);
            });
    for (const auto& rarity : PlayerService::Of<RingService>().RingConfigData().skills)
        for (const auto& skill : rarity.ringSkillEffects)
            levels([&](int level) { CheckText(Row("ring", skill.ringSkillId, level), skill.GetRingSkillEffect(level)); });
    auto& tables = Singleton::Of<LoadResourceService>();
    for (const auto& bouquet : tables.LoadCsvOrEmpty<Booster::BoosterConfigData>().buffs)
        levels([&](int level) { CheckText(Row("bouquet", bouquet.id, level), bouquet.ToEffectData(level)); });
    for (const auto& friends : tables.LoadCsvOrEmpty<Booster::BoosterVipConfigData>().effects)
        levels([&](int level) { CheckText(Row("VIP", 0, level), friends.GetEffectData(level)); });

    const auto& config = Player::HeroConfigData::Load();
    for (const auto& hero : config.GetAllHeroesDetails()) {
        CheckText(Row("hero", hero.id), config.GetHeroOwnedEffect(hero.id, 1000));
        CheckText(Row("hero's skill", hero.id), PlayerService::Of<HeroService>().GetHeroSkillDescription(hero.id));
    }
    for (const auto& [id, row] : Skill::SkillConfigData::Load().skillEffectConfigMap)
        levels([&, id = id, &row = row](int level) {
            const auto p = row.AtLevel(level).GetParam();
            CheckText(
                Row("skill", id, level), LocalizeService::GetLocalizedString(fmt::format("skill_{}", id), {p[0], p[1], p[2], p[3], p[4]}));
        });
}

}  // namespace

TEST(Sentences, EveryNumberInThemCanBeRead) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    // With this bonus all skills have cooldowns with many digits: the texts have to round them.
    EffectService::SetSource(EffectSource::RING, [] {
        return EffectList{
            {EffectType::all_skills_cooldown_change, 0.0534567f, CalculationType::multiply_add, EffectTarget::hero, -1, 0, 0}};
    });
    PlayerService::Of<EffectService>().ReloadEffectSource(EffectSource::RING);
    for (const engine::Locale& locale : LocalizeService::AvailableLocales()) {
        LocalizeService::SelectLocalize(locale);
        CheckAllTexts();
    }
}

TEST(Sentences, OneWayToPrintAShareATimeAndANumber) {
    EXPECT_EQ(UtilityGame::GetValueInPercent(0.7299999f), "73%");
    EXPECT_EQ(UtilityGame::FormatSeconds(11.35862f), "11.4");
    const struct {
        double number;
        const char* text;
    } cases[] = {{72.99999, "73"}, {0.5, "0.5"}, {1.005, "1.01"}, {0.0345, "0.035"}, {0.001, "0.001"}, {-0.25, "-0.25"}, {0, "0"},
        {12345678, "12345678"}};
    for (const auto& c : cases) EXPECT_EQ(engine::Format("{0}", {c.number}), c.text);
}

// Numbers that are written in the texts themselves must be those of the tables and the code.
TEST(Sentences, PromiseTheNumbersOfTheGame) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    auto& tables = Singleton::Of<LoadResourceService>();
    const auto& crates = tables.LoadCsvOrEmpty<GachaChest::GachaChestConfigData>();
    const auto& giant = tables.LoadCsvOrEmpty<EventAngryGiant::EventAngryGiantConfigData>();
    const auto rising = std::ranges::count(giant.rankConfigMap.at(EventAngryGiant::EventAngryGiantRankType::tin),
        EventAngryGiant::EventAngryGiantPromotion::promote, &EventAngryGiant::AngryGiantRankPositionCsv::promotion);
    const struct {
        const char* key;
        int number;
    } promises[] = {
        {"first_ad_text", tables.LoadCsvOrEmpty<Ads::AdsConfigData>().firstAdBonusCsv.numberWatchAdRequire},
        {"preview_gacha_chest_summon", crates.GetAmountGacha(0)},
        {"preview_gacha_chest_large", crates.GetAmountGacha(1)},
        {"preview_gacha_chest_mega", crates.GetAmountGacha(2)},
        {"preview_gacha_chest_special", crates.GetAmountGacha(3)},
        {"giant_hint_league", 3 * EventAngryGiant::EventAngryGiantConstant::BOT_NUMBER_PER_TYPE},
        {"giant_hint_league", static_cast<int>(rising)},
        {"preview_zodiac_pack_daily_observation", ZodiacConstant::ZODIAC_PACK_BUFF_TICKET},
        {"confirm_reset_mastery", PointTree::RESET_COST},
        {"confirm_reset_ascension", PointTree::RESET_COST},
        {"logic_code_137", CollectibleConstant::COPIES_PER_FUSION},
        {"ring_unlock_content", RingService::RING_NUMBER_MAX},
        {"instruction_mini_game_2_3", MiniGameConstant::MAX_CHEST_UPGRADE},
        {"tutorial_gem_dungeon_dialog", DungeonFactsOf(GameplayMode::gem_dungeon).keysADay},
    };
    const std::map<std::string, std::map<int, std::string>> words{
        {"en", {{2, "two"}, {4, "four"}, {5, "five"}, {9, "nine"}, {30, "thirty"}}},
        {"de", {{2, "zwei"}, {4, "vier"}, {5, "fünf"}, {9, "neun"}, {30, "dreißig"}}}};
    for (const engine::Locale& locale : LocalizeService::AvailableLocales()) {
        const auto spoken = words.find(locale.code);
        if (spoken == words.end()) continue;  // this test has no number words in that language
        LocalizeService::SelectLocalize(locale);
        for (const auto& [key, number] : promises) {
            std::string text = " " + LocalizeService::GetLocalizedString(key);
            std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
            const auto& names = spoken->second;
            const bool isNamed = names.contains(number) && text.find(" " + names.at(number)) != text.npos;
            EXPECT_TRUE(isNamed || std::regex_search(text, std::regex(fmt::format("[^0-9]{}[^0-9]", number)))) << number << ":" << text;
        }
    }
}

// No text may use a thing's former name. `retired` lists the former names in each language, with the present ones.
TEST(Sentences, CallEachThingByOneName) {
    const std::map<std::string, std::map<std::string, std::string>> retired{
        {"en", {{"minion", "foe"}, {"villains", "foes"}, {"cooldown", "rest"}, {"recharge", "rest"}, {"kiosk", "shop"}, {"bundle", "pack"},
                   {"season ticket", "season pass, or club"}, {"golden ticket", "golden side"}, {"old stone", "elder stone"},
                   {"tauren", "bulls"}, {"call sheet", "today's quests"}, {"again and again", "auto"}}},
        {"de", {{"scherge", "Gegner"}, {"endgegner", "Boss"}, {"fertigkeit", "Kunst"}, {"abkling", "Ruhe"}, {"kiosk", "Laden"},
                   {"saisonkarte", "Saisonpass oder Klub"}, {"spielzeit", "Saison"}, {"goldene karte", "goldene Seite"},
                   {"tauren", "Stiere"}, {"auftrag", "Aufgabe"}, {"immer wieder", "Auto"}}}};
    const auto assets = std::filesystem::path(SOURCE_DIR) / "assets";
    for (const auto& [language, names] : retired) {
        std::vector<std::string> errors;
        std::map<std::string, std::string> texts;
        for (const auto& table : engine::LoadStringTables(assets / "strings", language, errors))
            for (const auto& [key, text] : table.texts) texts[key] = text;
        for (const auto& page : std::filesystem::directory_iterator(assets / "pages" / language))
            texts[page.path().filename()] = (std::ostringstream() << std::ifstream(page.path()).rdbuf()).str();
        for (auto& [key, text] : texts) {
            std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
            for (const auto& [old, name] : names) EXPECT_EQ(text.find(old), text.npos) << key << " says \"" << old << "\", not " << name;
        }
    }
}
