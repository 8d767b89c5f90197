// The events that all features send to the analytics: each one once, with its parameters in order.
#include <fnmatch.h>

#include <fstream>

#include "analytics/tool_tracking_service.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "growth/boosters/booster_service.h"
#include "growth/relics/relic_service.h"
#include "growth/talents/mastery_service.h"
#include "growth/traits/trait_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "home/mainmenu/side_buttons.h"
#include "home/sleep/sleep_mode_manager.h"
#include "shop/purchases/iap_service.h"
#include "shop/summon/gacha_service.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "support/game_test.h"
#include "support/close_all_views.h"
#include "uikit/ads_service.h"
#include "uikit/menu_messages.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"

extern const ModalType modal_events;

namespace {

struct EveryEvent : testing::Test {
    FreshFolder folder;
    std::optional<GameTest> game;
    std::streamoff read = 0;  // where in the log the events begin that are still to be read

    void Begin(bool lessons) {
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud", .lessons = lessons});
        game->Start();
    }

    // The events since the last call, as "button_click category=main_menu name=hero". A star marks those for advertisers.
    std::vector<std::string> ReadNewEvents() {
        std::ifstream log(folder / "cloud/events.log");
        log.seekg(read);
        std::vector<std::string> news;
        for (std::string line; std::getline(log, line);) {
            read = log.tellg();
            engine::Value event;
            EXPECT_TRUE(engine::ParseJson(line, event)) << line;
            const auto& parts = event.AsMap();
            if (parts.size() < 3 || parts[0].first != "time" || parts[1].first != "player") {
                ADD_FAILURE() << "nobody knows when, or of whom: " << line;
                continue;
            }
            if (parts[2].first == "user_properties") continue;
            std::string text = (parts[2].first == "attribution" ? "*" : "") + parts[2].second.AsText();
            for (size_t i = 3; i < parts.size(); ++i)
                text +=
                    " " + parts[i].first + "=" + (parts[i].second.IsText() ? parts[i].second.AsText() : engine::WriteJson(parts[i].second));
            news.push_back(std::move(text));
        }
        return news;
    }
    // Whether an event is left out of the comparison. The fight goes on and earns money meanwhile, so such events count only if one of their kind is
    // expected.
    static bool IsIgnored(const std::string& event, const std::vector<std::string>& expected) {
        // The event's name with its first parameter, such as "earn_resource source=gacha_item".
        const auto kind = [](const std::string& e) { return e.substr(0, e.find(' ', e.find(' ') + 1)); };
        return (event.find("_resource ") != event.npos || event.starts_with("battle_") || event.starts_with("*af_complete_stage")) &&
               std::ranges::none_of(expected, [&](const std::string& e) { return kind(e) == kind(event); });
    }
    // Calls `play` and lets the game run for `seconds`. Exactly the expected events have to be logged meanwhile, in this order; * stands for any text.
    void ExpectEvents(const std::function<void()>& play, const std::vector<std::string>& expected, double seconds = 0.6) {
        ReadNewEvents();
        play();
        game->Play(seconds);
        std::vector<std::string> news = ReadNewEvents();
        std::erase_if(news, [&](const std::string& event) { return IsIgnored(event, expected); });
        std::string text;
        for (const std::string& event : news) text += "\n  " + event;
        ASSERT_EQ(news.size(), expected.size())
            << "expected " << (expected.empty() ? "nothing" : expected.front()) << ", and was told:" << text;
        for (size_t i = 0; i < news.size(); ++i)
            EXPECT_EQ(fnmatch(expected[i].c_str(), news[i].c_str(), 0), 0) << "expected " << expected[i] << "\nwas told " << news[i];
    }
    void Click(const std::string& button) {
        auto* found = game->Find<engine::Button>(button);
        ASSERT_TRUE(found) << button;
        found->Click();
    }
    void ExpectClickEvent(const std::string& button, const std::string& category, const std::string& name) {
        ExpectEvents([&] { Click(button); }, {"button_click category=" + category + " name=" + name});
    }
    static void CloseAll() { UIService::CloseAllModals(); }
};

}  // namespace

TEST_F(EveryEvent, OfTheFirstEveningIsToldOnce) {
    Begin(true);
    std::vector<std::string> all = ReadNewEvents();
    EXPECT_EQ(all, (std::vector<std::string>{
                       "activate_app", "*af_first_open", "loading_screen_equipping_equipment", "loading_screen_going_to_battle"}));
    ASSERT_TRUE(game->PlayUntil(MessageId::campaign_stage_change, 400));
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, 1000);
    for (int i = 0; i < 2; ++i) {  // the first tap leads to what the quest asks for, the second takes its reward
        Click("mainQuestUI/_claimBtn");
        game->Play(1);
        for (int level = 0, risen = 0; level < 5; ++level)
            PlayerService::Of<PlayerStatsService>().OnStatEnhance(EnhanceStatType::ATTACK_1, 1000, 1, risen);
        game->Play(1);
    }
    for (const std::string& event : ReadNewEvents()) all.push_back(event);
    std::map<std::string, int> count;
    for (const std::string& event : all) ++count[event];
    for (const auto& [event, number] : count)
        if (event.find("_resource ") == event.npos) EXPECT_EQ(number, 1) << event;
    for (const char* expected : {"intro intro_scene=0 intro_page=0", "tutorial tutorial_type=1 step_id=1 step_name=null",
             "tutorial tutorial_type=0 step_id=1 step_name=null", "click_quest_1",
             "tutorial tutorial_type=0 step_id=1 step_name=enhance_stat", "tutorial tutorial_type=0 step_id=2 step_name=claim_main_quest",
             "*af_complete_tut", "*af_complete_stage_1"})
        EXPECT_TRUE(count.contains(expected)) << expected;
    const auto fight = std::ranges::find_if(all, [](const std::string& event) { return event.starts_with("battle_end"); });
    ASSERT_LT(fight + 1, all.end());
    EXPECT_EQ(fnmatch("battle_end battle_type=CAMPAIGN stage_id=10101 win=1 play_time=* hero_used=\\[101\\] max_wave=* "
                      "battle_info={\"start_time\":*,\"start_wave\":*,\"boss_remaining_hp\":*}",
                  fight->c_str(), 0),
        0)
        << *fight;
    EXPECT_EQ(fnmatch("battle_stats stage_id=10101 attack=* health=1 health_regen=1 attack_speed=1 critical_chance=1 critical_damage=1 "
                      "double_shot=1 triple_shot=1 adv_atk=1 damage_bonus_enemy=1",
                  fight[1].c_str(), 0),
        0)
        << fight[1];
}

TEST_F(EveryEvent, OfAPlayerOfSomeMonthsIsToldWithItsParameters) {
    Begin(false);
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    CloseAllViews(*game);

    // The events of the menus
    for (const auto& [button, name] :
        {std::pair{"menu_skill", "skill_galery"}, {"menu_pet", "pets"}, {"menu_dungeon", "dungeon"}, {"menu_expedition", "tower"}})
        ExpectClickEvent(button, "main_menu", name);
    for (const auto& [door, name] : {std::pair{"tower", "tower"}, {"alchemy", "alchemy"}, {"mine", "mine"}, {"zodiac", "zodiac"}}) {
        ExpectClickEvent(std::string("sheet_expedition/") + door + "/enterBtn", "tower", name);
        CloseAll();
    }
    ExpectEvents([&] { Click("menu_hero"); }, {"button_click category=hero name=character", "button_click category=main_menu name=hero"});
    ExpectClickEvent("sheet_character/_content[1]", "hero", "1??");
    for (const auto& [tab, name] : {std::pair{1, "hero_infor"}, {2, "mastery"}, {3, "relic"}, {4, "trait"}})
        ExpectClickEvent(fmt::format("sheet_hero/buttons[{}]", tab), "hero", name);
    ExpectEvents([&] { Click("menu_shop"); }, {"button_click category=shop name=gacha", "button_click category=main_menu name=shop"});
    for (const auto& [tab, name] : {std::pair{1, "bundle_shop"}, {2, "special_shop"}, {3, "limited_shop"}})
        ExpectClickEvent(fmt::format("sheet_shop/buttons[{}]", tab), "shop", name);
    Pub(this, MessageId::close_all_main_menu_sheet);
    game->Device().clock = game->Device().clock + Duration::FromSeconds(3 * 3600);  // gathers idle rewards in their chest
    game->Play(12);
    CloseAllViews(*game);
    for (const auto& [button, name] : {std::pair{"roulette", "roulette"}, {"membership", "membership"}, {"itemLinking", "item_linking"},
             {"dailyQuest", "daily_quest"}, {"diary", "diary"}, {"booster", "booster"}, {"leaderboard", "leaderboard"},
             {"idleReward", "idle_reward"}, {"events", "events"}}) {
        game->Game().Interface().GetBelow<SideButtons>()->Unfold(true);
        ExpectClickEvent(fmt::format("screen_main_menu/{}Btn", button), "main_menu", name);
        if (std::string_view(name) != "events") CloseAll();
    }
    for (const std::string event : {"event_summon", "event_login", "event_halloween_login", "event_letter", "event_new_year",
             "event_lunar_new_year", "event_angry_giant"}) {
        ExpectClickEvent(event + "/enterBtn", "events", event);
        CloseAll();
        UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
        UIService::OpenModal(modal_events);
        game->Play(0.6);
    }
    CloseAll();
    game->Game().Interface().GetBelow<SideButtons>()->Unfold(true);
    ExpectEvents([&] { Click("screen_main_menu/battlePassBtn"); }, {});
    ExpectClickEvent("modal_pass/passElements[0]/enterBtn", "main_menu", "battle_pass");
    UIService::CloseModal(false);
    ExpectClickEvent("modal_pass/passElements[1]/enterBtn", "main_menu", "flame_born_pass");
    CloseAll();
    for (const std::string entry : {"mail", "setting"}) {
        Pub(this, MessageId::open_activity_expand_setting);
        ExpectClickEvent("activity_expand_setting/" + entry + "Btn", "main_menu", entry);
        if (entry == "mail") CloseAll();
    }
    ExpectClickEvent("sheet_setting/_languageBtn", "setting", "language");
    ExpectClickEvent("modal_select_language/_content[1]/btn", "language", "");
    ExpectClickEvent("modal_pop_up_confirm/_buttonNo", "language_notice", "cancel");
    CloseAll();
    SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    game->Play(1);
    ExpectEvents([&] { game->Drag("activity_sleep_mode/_sliderUnlock", {900, 0}); }, {"button_click category=main_menu name=unlock"});
    Click("activity_hub_main_menu/autoSkillBtn");
    ExpectClickEvent(
        "activity_hub_main_menu/autoSkillBtn", "auto_skill", std::to_string(PlayerService::Of<CampaignService>().GetCurrentStage()));

    // The events of everything that makes the hero stronger
    auto& money = PlayerService::Of<MoneyService>();
    for (const MoneyType type : {MoneyType::exp_shard, MoneyType::trait_key, MoneyType::trait_orb, MoneyType::soul, MoneyType::gem})
        money.AddMoney(type, BigNumber(UnitType::A, 900));
    auto& heroes = PlayerService::Of<HeroService>();
    heroes.CheatLevelHero(102, 1);
    ExpectEvents(
        [&] {
            while (heroes.GetHeroLevel(102) == 1) heroes.OnEnhanceHero(102);
        },
        {"upgrade_power power_type=HERO power_id=102 level=2"});
    ExpectEvents(
        [] {
            PlayerBoosterCollection record;
            for (int i = 0; i < BoosterConstant::NUMBER_REQUIRE_PER_LEVEL; ++i) record.OnReceiveBuff(1, 60);
        },
        {"upgrade_power power_type=BOOSTER power_id=1 level=2"});
    ExpectEvents([] { EXPECT_TRUE(PlayerService::Of<TraitService>().TryRollNewTraits()); },
        {"trait trait_1=[0-9]* trait_2=* trait_3=* trait_4=* trait_5=-1"});
    auto& stars = PlayerService::Of<ZodiacService>();
    ExpectEvents([&] { stars.OnReceiveZodiacStar(2, 500); }, {"zodiac_change action_type=level_up star_id="});
    for (int id = 1; id <= 40; ++id) {
        const auto items = stars.GetItemIdStarCanEquip(id);
        const auto fits = std::ranges::find_if(items, [&](int item) { return stars.CanEquipItem(id, item).IsSuccess(); });
        if (fits == items.end()) continue;
        ExpectEvents([&] { stars.OnEquipItemToStar(id, *fits); }, {fmt::format("zodiac_change action_type=equip star_id={}", id)});
        break;
    }
    auto& lands = PlayerService::Of<WorldLandService>();
    ExpectEvents([&] { lands.OnBindingHeroToLand(103, 3); }, {"land_change action_type=equip_hero land_id=3 hero_id=103"});
    while (lands.GetPlayerLand(5)->Level % 5 != 3) lands.OnEnhanceLand(5);
    ExpectEvents([&] { lands.OnEnhanceLand(5); }, {});
    ExpectEvents(
        [&] { lands.OnEnhanceLand(5); }, {"spend_resource source=land_level_up source_id=5 item_category_1=0 item_id_1=20 value_1=[0-9]*"});
    auto& tower = PlayerService::Of<MiniGameService>();
    money.SetMoney(MoneyType::mini_game_magic_wand, BigNumber(UnitType::normal, 9));
    std::vector<Array2DIndex> cleared;
    for (int32_t row = 0; row < MiniGameConstant::ROW; ++row) tower.Clear(MoneyType::mini_game_magic_wand, {row, 3}, cleared);
    tower.ClaimChestReward();
    ExpectEvents([&] { EXPECT_TRUE(tower.UnlockNewRoom()); }, {fmt::format("tower room_type=? floor={}", tower.GetFloor())});

    // The events of the shop
    ExpectEvents([] { Singleton::Of<IAPService>().PurchasePack("gem_gem_1", "a pack").Forget(); }, {"purchase_click product_id=gem_gem_1"});
    ExpectEvents(
        [&] { game->Tap("local_card/_yes"); }, {"buy_resource source=shop source_id=* item_category_1=0 item_id_1=1 value_1=100"}, 3);
    CloseAllViews(*game);
    std::vector<GachaResourceData> found;
    ExpectEvents([&] { PlayerService::Of<GachaService>().GachaNormal(GachaType::gear, found); },
        {"spend_resource source=gacha_item source_id=* item_category_1=0 item_id_1=1 value_1=*",
            "earn_resource source=gacha_item source_id=* item_category_1=* item_id_1=* value_1=*"});
    ExpectEvents([] { PlayerService::Of<AdsService>().ShowAd([](bool) {}, AdPlacementType::booster, ""); },
        {"ad_click",
            "ad_impression ad_platform=appLovin ad_source=Lampfolk ad_unit_name=sketch ad_format=REWARDED currency=USD source=booster "
            "value=0.0",
            "\\*ad_revenue monetization_network=Lampfolk mediation_network=appLovin revenue=0 currency=USD country= ad_unit=sketch "
            "ad_type=reward_ads placement=booster",
            "\\*af_ad_complete ads_type=reward_ads ads_network=Lampfolk ad_location=booster revenue=0"});
    game->Play(6);
    game->Tap("local_ad/_close");

    // The events of the fights
    auto& dungeons = PlayerService::Of<DungeonService>();
    for (const auto& [mode, type] : {std::pair{GameplayMode::gold_dungeon, "GOLD"}, {GameplayMode::gem_dungeon, "GEM"},
             {GameplayMode::relic_dungeon, "RELIC"}, {GameplayMode::trait_dungeon, "TRAIT"}}) {
        ExpectEvents(
            [&, mode = mode] {
                EXPECT_TRUE(dungeons.EnterDungeon(mode).IsSuccess());
                game->Play(0.3);
                Click("runAwayBtn");
            },
            {fmt::format("battle_end battle_type={} DUNGEON stage_id=* win=* play_time=* hero_used=* max_wave=*", type)}, 3);
    }
    money.AddMoney(MoneyType::dungeon_ring_key, 3);
    ASSERT_TRUE(dungeons.OnEnterRingDungeon(0, false).IsSuccess());
    dungeons.OnSelectRingDungeonCard(dungeons.GetRingDungeonCardOptions()[1]);
    dungeons.OnWinRingDungeonFloor();
    ExpectEvents([&] { dungeons.OnGetOutOfRingDungeon(); }, {"ring_dungeon level=1 max_wave=2*"});
}

// The list of events that a play test keeps, without the first two parameters of each. Meanwhile no analytics are written.
TEST_F(EveryEvent, OfAPlayTestIsNoted) {
    Begin(false);
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    CloseAllViews(*game);
    PlayerService::SetCheatMode(true);
    ToolTrackingService::StartSession();
    ReadNewEvents();
    const auto notes = [](const std::function<void()>& play, const std::string& expected) {
        const size_t before = ToolTrackingService::Events().size();
        play();
        std::string all;
        for (size_t i = before; i < ToolTrackingService::Events().size(); ++i) {
            const TrackingEvent& event = ToolTrackingService::Events()[i];
            std::string text = event.EventName;
            for (size_t part = 2; part < event.Params.AsMap().size(); ++part) {
                const auto& [key, value] = event.Params.AsMap()[part];
                EXPECT_EQ(key, fmt::format("param_{}", part - 1));
                text += "|" + (value.IsText() ? value.AsText() : engine::WriteJson(value));
            }
            if (fnmatch(expected.c_str(), text.c_str(), 0) == 0) return;
            all += "\n  " + text;
        }
        ADD_FAILURE() << "expected " << expected << ", and noted was:" << all;
    };

    auto& money = PlayerService::Of<MoneyService>();
    for (const MoneyType type :
        {MoneyType::trait_key, MoneyType::trait_orb, MoneyType::soul, MoneyType::gem, MoneyType::relic, MoneyType::ore})
        money.AddMoney(type, BigNumber(UnitType::C, 900));
    auto& relics = PlayerService::Of<RelicService>();
    for (const int relic : relics.GetAllOwnedId()) {  // the event lacks the second effect's parameters if the relic has only one effect
        const size_t effects = relics.Config().GetOwnedEffect(relic, 1).size();
        notes([&] { relics.Enhance(relic); }, fmt::format("relic_upgrade|{}|{}|[!|]*|[0-9]*.[0-9][0-9]{}", relic,
                                                  relics.GetLevel(relic) + 1, effects > 1 ? "|[!|]*|[0-9]*.[0-9][0-9]" : ""));
    }
    auto& talents = PlayerService::Of<MasteryService>();
    for (const auto& [tree, name] :
        {std::pair<PointTree&, const char*>{talents.Mastery(), "mastery"}, {talents.Ascension(), "ascension"}}) {
        tree.Points() = 100'000;
        const auto next = std::ranges::find_if(tree.Nodes(), [&tree = tree](const TalentNode& node) { return tree.CanLearn(node.id); });
        ASSERT_NE(next, tree.Nodes().end());
        const int id = next->id;
        notes([&tree = tree, id] { tree.Learn(id); }, fmt::format("{}_upgrade|{}|{}|*|*.[0-9][0-9]", name, id, tree.GetLevel(id) + 1));
    }
    notes([] { PlayerService::Of<TraitService>().TryRollNewTraits(); }, "trait_upgrade|1|*|*.[0-9][0-9]");
    notes([] { PlayerService::Of<ZodiacService>().OnReceiveZodiacStar(2, 1); }, "star_upgrade|2|[01]|*|*|*.[0-9][0-9]");
    notes(
        [] {
            for (const int star : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}) PlayerService::Of<ZodiacService>().OnReceiveZodiacStar(star, 1);
        },
        "constellation_effect|*|*|*.[0-9][0-9]");
    notes([] { PlayerService::Of<WorldLandService>().OnEnhanceLand(5); }, "land_upgrade|5|0|*|-1");
    notes([] { PlayerService::Of<HeroService>().OnEarnNewHero(105); }, "item_unlock|hero|105");
    notes([] { PlayerService::Of<GearService>().QuickEquip(GearType::weapon); }, "item_equip|gear_weapon|*|*|0");
    std::vector<GachaResourceData> found;
    notes([&] { PlayerService::Of<GachaService>().GachaNormal(GachaType::skill, found); }, "item_summon|skill|50|11");
    notes([] { IAPConfirmService::OnPurchaseSuccess({.number = "1", .product = "gem_gem_1"}); }, "pack_purchase|gem_gem_1|*.*");
    notes(
        [this] {
            PlayerService::Of<DungeonService>().EnterDungeon(GameplayMode::gem_dungeon);
            Click("runAwayBtn");
            game->Play(1);
        },
        "battle_lose|gem_dungeon|1|3");
    EXPECT_EQ(ReadNewEvents(), std::vector<std::string>());
}
