// The roster, the hero's pages and what opens from them, as a player uses them.
#include "economy/player_stats_service.h"
#include "engine/sound.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/hero_previews.h"
#include "heroes/roster/hero_modals.h"
#include "heroes/roster/sheet_hero_change_ui.h"
#include "support/expect_error.h"
#include "support/game_test.h"

extern const ModalType modal_ascension, modal_not_enough_exp_shard, modal_preview_hero, modal_preview_hero_battle_pass,
    modal_preview_hero_flame_born_pass, modal_swap_hero;

using enum MoneyType;

namespace {

constexpr int kHeroWick = 101, kHeroBriar = 102, kHeroFuse = 103, kHeroTallow = 111;

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
void Give(MoneyType money, int amount) { PlayerService::Of<MoneyService>().SetMoney(money, BigNumber(UnitType::normal, amount)); }
int AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }

// A game with its views, but without a fight.
struct Stage {
    Stage() {
        game.Game().MakeCurrent();
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
        PlayerService::Of<PlayerStatsService>().OnUpdateStats();
    }
    // Opens the roster in the lower half of the screen, as the menu bar does.
    void OpenRoster() {
        Object* place = Object::Make("place", &game.Game().Interface());
        place->SetSiblingIndex(0);
        place->SetAnchors({0, 0}, {1, 0.5f});
        place->SetSizeDelta({0, -196});
        place->JumpTo({0, 62});
        auto* page = game.Game().GetTemplates().Make("sheet_character", place)->Get<SheetHeroChangeUI>();
        page->Initialize({}).Forget();
        page->WillEnter({}).Forget();
        game.Play(0.5);
    }
    std::string CardPath(int heroId) {
        const auto rows = Heroes().GetAllHeroesDetails();
        for (size_t i = 0; i < rows.size(); ++i)
            if (rows[i].id == heroId) return "sheet_character/scroll/_content[" + std::to_string(i) + "]";
        return {};
    }
    void Choose(int heroId) { game.Find<SheetHeroChangeUI>("sheet_character")->OnSelectHero(heroId); }
    GameTest game;
};

class Roster : public testing::Test {
protected:
    Roster() {
        Asked().maxCampaignStage = [] { return 10201; };
        stage.OpenRoster();
    }
    bool Shows(const char* name) { return game.IsShown(std::string("sheet_character/") + name); }
    // Fills the hero's experience up to what the next level asks for.
    static void FillExperience(int heroId, int level) {
        Heroes().CheatLevelHero(heroId, level);
        Give(exp_shard, 100000);
        while (Heroes().OnEnhanceHero(heroId).IsSuccess() && Heroes().GetHeroLevel(heroId) == level) {}
    }
    Stage stage;
    GameTest& game = stage.game;
};

TEST_F(Roster, ShowsEverybodyAndWhatWinsHim) {
    EXPECT_EQ(game.TextOf(stage.CardPath(kHeroWick)), "Lv.1");
    EXPECT_EQ(game.TextOf(stage.CardPath(kHeroBriar)), "Not yours yet");
    EXPECT_TRUE(game.IsShown(stage.CardPath(kHeroBriar) + "/lockObj"));
    EXPECT_TRUE(game.IsShown(stage.CardPath(kHeroWick) + "/equippedObj"));
    EXPECT_EQ(game.TextOf("sheet_character/_heroNameTxt"), "Wick");
    EXPECT_FALSE(game.Find<BaseButtonUI>("sheet_character/_equipBtn")->interactable);  // the hero is in use already

    game.Tap(stage.CardPath(kHeroBriar));
    EXPECT_EQ(game.TextOf("sheet_character/_heroNameTxt"), "Briar");
    EXPECT_TRUE(Shows("_obtainTxt"));  // the hero comes with the login rewards of seven days
    EXPECT_FALSE(Shows("_equipBtn"));
    EXPECT_FALSE(Shows("_buyBtn"));
    for (const auto& hero : Heroes().GetAllHeroesDetails()) {
        if (hero.id == kHeroWick) continue;
        stage.Choose(hero.id);
        EXPECT_EQ(Shows("_obtainTxt") + Shows("_obtainHeroBtn") + Shows("_buyBtn"), 1) << hero.id;
    }
}

TEST_F(Roster, ABoughtHeroJoinsAndTakesTheStage) {
    Give(gem, 1500);
    game.Tap(stage.CardPath(kHeroFuse));
    game.Tap("sheet_character/_buyBtn");
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_pop_up_confirm"));
    EXPECT_EQ(AmountOf(gem), 1500);  // nothing is paid before the player has confirmed it
    game.Tap("modal_pop_up_confirm/_buttonYes");
    game.Play(1);
    game.Tap("activity_preview_hero");  // closes the page that presents the new hero
    game.Play(0.5);
    EXPECT_EQ(AmountOf(gem), 500);
    EXPECT_EQ(game.TextOf(stage.CardPath(kHeroFuse)), "Lv.1");
    EXPECT_FALSE(game.IsShown(stage.CardPath(kHeroFuse) + "/lockObj"));

    int onStage = 0;
    Sub(this, MessageId::hero_change, [&](const Message& m) { onStage = m.As<int>(); });
    game.Tap("sheet_character/_equipBtn");
    EXPECT_EQ(onStage, kHeroFuse);
    EXPECT_TRUE(game.Game().GetSound().IsPlaying("equip"));
    EXPECT_TRUE(game.IsShown(stage.CardPath(kHeroFuse) + "/equippedObj"));
    EXPECT_FALSE(game.IsShown(stage.CardPath(kHeroWick) + "/equippedObj"));
    EXPECT_EQ(Heroes().CanBuyHero(kHeroFuse), LogicCode::HERO_CAN_NOT_BUY);  // the player owns this hero already
}

TEST_F(Roster, OffersWhatTheLevelAsksFor) {
    struct Case {
        int level;
        const char* shown;
    } cases[] = {{1, "_enhanceBtn"}, {100, "ascensionBtn"}, {200, "_maxLevelObj"}};
    for (const Case& c : cases) {
        FillExperience(kHeroWick, c.level);
        stage.Choose(kHeroWick);
        for (const char* button : {"_enhanceBtn", "enhanceByElderStoneBtn", "ascensionBtn", "_maxLevelObj"})
            EXPECT_EQ(Shows(button), std::string_view(button) == c.shown) << button << " at level " << Heroes().GetHeroLevel(kHeroWick);
    }
    const auto& levels = Heroes().HeroConfigData().heroLevelConfigMap;
    for (const auto& [level, row] : levels)
        if (row.elderStoneRequire > 0 && !Heroes().HeroConfigData().heroAscensionConfigMap.Contains(level - 1)) {
            FillExperience(kHeroWick, level - 1);
            Give(elder_stone, 3);
            stage.Choose(kHeroWick);
            EXPECT_TRUE(Shows("enhanceByElderStoneBtn")) << level;
            EXPECT_EQ(game.TextOf("sheet_character/enhanceByElderStoneBtn/_quantity"), "3/" + std::to_string(row.elderStoneRequire));
            break;
        }
}

TEST_F(Roster, MissingShardsOpenThePageThatSaysWhereTheyComeFrom) {
    int opened = 0;
    Sub(this, TutorialMessageId::tutorial_modal_opened, [&](const Message&) { ++opened; });
    Give(exp_shard, 3);
    game.Hold("sheet_character/_enhanceBtn", 3);  // the button is still held when no further level can be bought
    EXPECT_EQ(AmountOf(exp_shard), 0);
    EXPECT_EQ(opened, 0) << "he has spent them all, and asked for no more";
    game.Tap("sheet_character/_enhanceBtn");
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_not_enough_exp_shard"));
    EXPECT_EQ(opened, 1);
}

TEST_F(Roster, AscendsAndItsEffectRaisesTheStats) {
    FillExperience(kHeroWick, 100);
    Give(elder_stone, 0);
    stage.Choose(kHeroWick);
    game.Tap("sheet_character/ascensionBtn");
    game.Play(1);
    game.Tap("modal_ascension/ascensionBtn");
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_not_enough_elder_stone"));
    Give(elder_stone, 500);
    Pub(nullptr, MessageId::shop_bundle_purchase_success, 16);
    UIService::CloseModal();
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_ascension/costTxt").substr(0, 4), "500/");  // updated while the other modal lay over it
    const BigNumber attack = PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack);
    game.Tap("modal_ascension/ascensionBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_ascension"));
    EXPECT_EQ(Heroes().GetHeroLevel(kHeroWick), 101);
    EXPECT_GT(PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack), attack);
}

TEST_F(Roster, AnAscensionOutOfPlaceClosesByItself) {
    UIService::OpenModal(modal_ascension, {kHeroWick});
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_ascension"));
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0);
    UIService::OpenModal(modal_not_enough_exp_shard);  // other pages can still be opened
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_not_enough_exp_shard"));
}

TEST_F(Roster, ABadgeTellsWhatItGivesAndFoldsAgain) {
    const auto board = [&] {
        return game.IsShown("sheet_character/_boardLeft") ? 'l' : game.IsShown("sheet_character/_boardRight") ? 'r' : '-';
    };
    game.Tap("sheet_character/ownedEffectItems[0]");
    EXPECT_EQ(board(), 'l');
    game.Tap("sheet_character/ownedEffectItems[3]");
    EXPECT_EQ(board(), 'r');
    game.Find<HeroEffectItem>("sheet_character/ascensionEffectItem")->seeDetailBtn->Click();
    EXPECT_EQ(board(), 'r');
    game.Find<HeroEffectItem>("sheet_character/ascensionEffectItem")->seeDetailBtn->Click();
    EXPECT_EQ(board(), '-');
}

TEST_F(Roster, APreviewPaysOnce) {
    for (const int expected : {20, 20}) {
        game.Tap(stage.CardPath(kHeroBriar));
        game.Tap("sheet_character/previewBtn");
        game.Play(3);
        ASSERT_TRUE(game.IsShown("modal_preview_hero/hero"));
        EXPECT_TRUE(game.PlayUntil([&] { return game.Game().GetSound().IsPlaying("hero_2_skill"); }, 3));
        game.Tap("modal_preview_hero/closeBtn");
        game.Play(1);
        EXPECT_EQ(AmountOf(gem), expected);
    }
    EXPECT_FALSE(Shows("previewReward"));
}

TEST_F(Roster, APreviewClosedWhileItLoadsIsLeftAlone) {
    UIService::OpenModal(modal_preview_hero, {kHeroBriar}, {.playAnimation = false});
    UIService::CloseModal(false);
    game.Play(1);
    EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0);
}

TEST(EarlyRoster, TheStageIsWicksUntilTheFirstPlaceIsWon) {
    Stage stage;
    Asked().maxCampaignStage = [] { return 10105; };
    Heroes().OnEarnNewHero(kHeroFuse);
    stage.game.Play(0.5);
    stage.game.Tap("activity_preview_hero");
    stage.OpenRoster();
    stage.Choose(kHeroFuse);
    EXPECT_NE(stage.game.TextOf("sheet_character/_equipBtn/localizedUnlockTxt"), "");
    stage.game.Tap("sheet_character/_equipBtn");
    EXPECT_EQ(Heroes().GetHeroUsing(), kHeroWick);
}

// In the running game, the fighter on the stage and his portrait change as soon as the player chooses another hero.
TEST(TheCast, TakesTurnsOnTheRunningStage) {
    GameTest game;
    game.Start();
    game.Play(2);
    Heroes().OnEarnNewHero(kHeroFuse);
    Give(exp_shard, 100000);
    while (Heroes().GetHeroLevel(kHeroFuse) < 40 && Heroes().OnEnhanceHero(kHeroFuse).IsSuccess()) {}
    const auto* portrait = game.Find<Image>("screen_main_menu/iconHero")->GetSprite();
    const auto fighter = [&] {
        std::vector<engine::PuppetView*> puppets;
        game.Game().World().GetAllBelow(puppets, false);
        for (const auto* puppet : puppets)
            if (puppet->puppet.starts_with("character_spine_1")) return puppet->puppet;
        return std::string();
    };
    EXPECT_EQ(fighter(), "character_spine_101");
    ASSERT_TRUE(Heroes().OnEquipHero(kHeroFuse).IsSuccess());
    game.Play(0.1);
    EXPECT_EQ(fighter(), "character_spine_103");
    EXPECT_NE(game.Find<Image>("screen_main_menu/iconHero")->GetSprite(), portrait);
    game.Play(20);
    EXPECT_EQ(fighter(), "character_spine_103");  // the new fighter stays after the page is closed
}

TEST(HeroPreview, EverybodyHasAScene) {
    Stage stage;
    for (const auto& hero : Heroes().GetAllHeroesDetails())
        EXPECT_TRUE(stage.game.Game().GetTemplates().Has("hero_preview_scene_" + std::to_string(hero.id))) << hero.id;
    EXPECT_EQ(ModalPreviewHero::SizeToCover({852, 480}, {1080, 1920}), engine::Vec2(3408, 1920));
    EXPECT_EQ(ModalPreviewHero::SizeToCover({852, 480}, {1704, 480}), engine::Vec2(1704, 960));
}

TEST(HeroPreview, ThePassSellsAlsoAHeroWithoutAnEntranceOfHisOwn) {
    Stage stage;
    UIService::OpenModal(modal_preview_hero_battle_pass, {kHeroBriar});
    stage.game.Play(2);
    const auto* showcase = stage.game.Find<ModalPreviewHeroBattlePass>("modal_preview_hero_battle_pass");
    EXPECT_TRUE(showcase->figure->IsActive());
    EXPECT_EQ(showcase->heroNameCanvasGroup->alpha, 1);
    EXPECT_EQ(showcase->canvasGroup->alpha, 1);
}

TEST(HeroPreview, TheFlamePassIsForSaleOnceItsHeroHasComeAndTheGameMayEndMeanwhile) {
    Stage stage;
    UIService::OpenModal(modal_preview_hero_flame_born_pass, {kHeroTallow});
    stage.game.Play(2);
    const auto* buy = stage.game.Find<BaseButtonUI>("modal_preview_hero_flame_born_pass/purchaseBtn");
    ASSERT_NE(buy, nullptr);
    EXPECT_FALSE(buy->interactable);
    EXPECT_EQ(stage.game.TextOf("modal_preview_hero_flame_born_pass/heroName"), "TALLOW");
    stage.game.Play(4);
    EXPECT_TRUE(buy->interactable);
    Pub(nullptr, MessageId::flame_born_pass_premium_pack_purchase_success);
    EXPECT_FALSE(stage.game.IsShown("modal_preview_hero_flame_born_pass/purchaseBtn"));
}

TEST(SwapHero, HandsTheChoiceBack) {
    const ExpectError expected("not have data hero");
    Stage stage;
    int chosen = 0;
    ModalSwapHeroData data{
        .heroSelected = 0, .poolHeroes = {kHeroWick, kHeroFuse, 999, kHeroTallow}, .callbackSwap = [&](int id) { chosen = id; }};
    UIService::OpenModal(modal_swap_hero, {data});
    stage.game.Play(1);
    EXPECT_EQ(stage.game.TextOf("modal_swap_hero/heroNameTxt"), "Fuse");
    EXPECT_TRUE(stage.game.Find<BaseButtonUI>("modal_swap_hero/swapBtn")->interactable);
    EXPECT_FALSE(stage.game.IsShown("modal_swap_hero/_content[3]"));  // there is no hero 999, so the list leaves it out
    stage.game.Tap("modal_swap_hero/_content[0]");
    EXPECT_FALSE(stage.game.Find<BaseButtonUI>("modal_swap_hero/swapBtn")->interactable);  // the player owns this hero already
    stage.game.Tap("modal_swap_hero/_content[2]");
    stage.game.Tap("modal_swap_hero/swapBtn");
    stage.game.Play(1);
    EXPECT_EQ(chosen, kHeroTallow);
}

}  // namespace
