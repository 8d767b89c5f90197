// What relics do to their owner, and to a fight.
#include "battle/fight.h"
#include "battle/gameplay_mode_controller.h"
#include "battle/skills/skill_base.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "growth/relics/artifact_service.h"
#include "growth/relics/curio_views.h"
#include "growth/relics/relic_service.h"
#include "heroes/skills/skill_service.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_artifact_main;

namespace {

MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
void SetMoney(MoneyType type, double amount) { Money().SetMoney(type, BigNumber(UnitType::normal, amount)); }

class Relics : public Fight {
protected:
    RelicService& relics = PlayerService::Of<RelicService>();

    int Find() {  // unlocks a new relic and returns its id
        int id = 0;
        RelicType tier{};
        EXPECT_TRUE(relics.UnlockNewRelic(id, tier));
        return id;
    }
    static double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
    // A foe that doesn't die and does no damage, in front of a hero who doesn't strike.
    void AddOpponents() {
        Stage().AddFoe(EnemyType::e1, {.distance = 2.4f, .health = 1e12, .attack = 0}).StopAction();
        Hero().StopAction();
        game.Play(2.5);  // relics act only some moments after the fight has begun
    }
    int CountCasts(int skillId) {
        return static_cast<int>(
            std::ranges::count_if(All<SkillBase>(), [=](const SkillBase* skill) { return skill->isFree && skill->skillId == skillId; }));
    }
    bool HasRelicEffect(EffectType type, int relic) {
        EffectBase* effect = nullptr;
        return Hero().CharacterEffectBridge->TryGetCurrentEffect(type, {EffectGiver::Relic, relic}, effect);
    }
    // Plays until the condition holds, and returns how many seconds of game time that took.
    double SecondsUntil(const std::function<bool()>& holds) {
        const double began = game.Game().ScaledNow();
        EXPECT_TRUE(game.PlayUntil(holds, 90));
        return game.Game().ScaledNow() - began;
    }
};

}  // namespace

// ---------------------------------------------------------------- the Museum

TEST_F(Relics, TheFirstFindOfATierIsWornAtOnce) {
    ScreenNavigatorLauncher::Launch();
    const double bare = Attack();
    SetMoney(MoneyType::relic, 60 + 75 + 94 + 117 + 146);
    for (int find = 1; find <= 5; ++find) {
        const int id = Find();
        EXPECT_EQ(relics.Config().GetTypeById(id), find <= 4 ? 0 : 1);
        EXPECT_EQ(relics.IsEquipped(id), find == 1 || find == 5) << find;
    }
    EXPECT_FALSE(Money().GetMoney(MoneyType::relic).IsGreaterThanZero());
    EXPECT_GT(Attack(), bare * 1.15);
    int id = 0;
    RelicType tier{};
    EXPECT_FALSE(relics.UnlockNewRelic(id, tier)) << "for nothing";
    EXPECT_EQ(relics.GetDiscoveredText(), fmt::format("5/{}", PlayerService::Of<RelicService>().Config().GetAllId().size()));

    SetMoney(MoneyType::relic, 1e9);
    for (int find = 6; find <= static_cast<int>(relics.Config().GetAllId().size()); ++find) Find();
    BigNumber cost;
    EXPECT_FALSE(relics.GetFindCost(cost));
    EXPECT_FALSE(relics.UnlockNewRelic(id, tier));
    EXPECT_EQ(relics.GetEquippedIds().size(), 7u);
}

TEST_F(Relics, LevelsCostMoreAndMoreAndEndAtAHundred) {
    const auto code = [](const ResultCode& result) { return static_cast<LogicCode>(result.LogicCode); };
    SetMoney(MoneyType::relic, 60 + 22.4f);
    EXPECT_EQ(code(relics.Enhance(101)), LogicCode::RELIC_NOT_OWNED_YET);
    const int id = Find();
    const double before = Attack();
    EXPECT_EQ(code(relics.Enhance(id)), LogicCode::SUCCESS);
    EXPECT_EQ(relics.GetLevel(id), 2);
    EXPECT_GT(Attack(), before);
    EXPECT_EQ(code(relics.Enhance(id)), LogicCode::NOT_ENOUGH_RESOURCES);
    relics.CheatLevel(id, 99);
    SetMoney(MoneyType::relic, 1e9);
    EXPECT_EQ(code(relics.Enhance(id)), LogicCode::SUCCESS);
    EXPECT_EQ(code(relics.Enhance(id)), LogicCode::RELIC_MAX_LEVEL);
    EXPECT_FALSE(relics.IsCheatRelic());
    relics.CheatLevel(id, 101);
    EXPECT_TRUE(relics.IsCheatRelic());
}

// ---------------------------------------------------------------- pets

TEST_F(Relics, TwoOfAKindWakeTheSock) {
    Arena::BringPets({3, 1});
    relics.CheatLevel(101, 1);
    Stage();
    game.Play(0.5);
    const auto strokes = [this] {  // the attack of pet 1, which stays equipped, as a share of the hero's
        for (CharacterBridge* pet : All<CharacterBridge>())
            if (pet->petId == 1) return Stat(*pet, StatType::attack) / Attack();
        return 0.0;
    };
    const double alone = strokes();
    EXPECT_GT(alone, 0);
    auto& pets = PlayerService::Of<PetService>();
    pets.OnEarn(6, 1);
    pets.TryQuickEquip(6);
    EXPECT_NEAR(strokes() / alone, 1.2, 0.001) << "at once";
    pets.UnEquip(3);
    EXPECT_NEAR(strokes() / alone, 1, 0.001);
    pets.TryQuickEquip(3);
    relics.CheatLevel(102, 1);  // puts relic 102 on in place of the one worn so far
    EXPECT_NEAR(strokes() / alone, 1, 0.001);
}

// ---------------------------------------------------------------- deeds

TEST_F(Relics, TheUmbrellaOpensAtItsInterval) {
    relics.CheatLevel(103, 1);
    AddOpponents();
    const auto pours = [this] { return CountCasts(106) > 0; };
    const auto nextTime = [&] {
        EXPECT_TRUE(game.PlayUntil([&] { return !pours(); }, 10));
        EXPECT_TRUE(game.PlayUntil(pours, 60));
        return game.Game().ScaledNow();
    };
    const double first = nextTime();
    relics.CheatLevel(103, 100);
    const double second = nextTime(), third = nextTime();
    EXPECT_NEAR(second - first, 40, 0.3) << "what has begun goes on";
    EXPECT_NEAR(third - second, 25.15, 0.3);
    relics.CheatLevel(102, 1);
    EXPECT_TRUE(game.PlayUntil([&] { return !pours(); }, 10));
    game.Play(45);
    EXPECT_FALSE(pours()) << "it is no longer worn";
}

// Each relic that casts a skill casts the one that its description names.
TEST_F(Relics, WhatCastsDoesSoAfterItsInterval) {
    auto& artifacts = PlayerService::Of<ArtifactService>();
    AddOpponents();
    for (CurioCollection* things : std::initializer_list<CurioCollection*>{&relics, &artifacts})
        for (const int id : things->Config().GetAllId()) {
            const CurioSkillCsv& row = *things->GetSkillData(id);
            if (row.isPassive || row.skillValue <= 1 || row.triggerType != CurioTrigger::none ||
                row.effects[0].effectType != EffectType::use_skill)
                continue;
            SCOPED_TRACE(testing::Message() << things->GetIdentity().word << " " << id);
            const int skill = row.effects[0].effectTargetId;
            things->CheatLevel(id, 100);
            EXPECT_NEAR(SecondsUntil([&] { return CountCasts(skill) > 0; }), row.skillValue + 99 * row.skillEnhanceValue, 0.4);
        }
}

TEST_F(Relics, TheSkateRunsWithWhoeverFights) {
    relics.CheatLevel(106, 1);
    AddOpponents();
    EXPECT_TRUE(HasRelicEffect(EffectType::move_speed, 106));
    Hero().ReloadData();
    EXPECT_TRUE(HasRelicEffect(EffectType::move_speed, 106)) << "he fell and came back";
    Stage().SetHero(103);
    EXPECT_TRUE(HasRelicEffect(EffectType::move_speed, 106)) << "another hero";
    EXPECT_EQ(Hero().CharacterEffectBridge->Count(), 1);
    relics.CheatLevel(105, 1);
    EXPECT_FALSE(HasRelicEffect(EffectType::move_speed, 106));
}

TEST_F(Relics, TheHotWaterBottleHelpsOnceAWave) {
    relics.CheatLevel(107, 1);
    AddOpponents();
    auto& body = *Hero().CharacterStatsBridge;
    body.ChangeHealthByPercent(0.31f);
    EXPECT_FALSE(HasRelicEffect(EffectType::regen_health, 107));
    body.ChangeHealthByPercent(0.3f);
    EXPECT_TRUE(HasRelicEffect(EffectType::regen_health, 107));
    game.Play(6);
    EXPECT_GT(body.GetCurrentHealthPercent(), 0.48f);
    body.ChangeHealthByPercent(0.1f);
    EXPECT_FALSE(HasRelicEffect(EffectType::regen_health, 107));
    Pub(this, MessageId::campaign_wave_change);
    body.ChangeHealth(false, BigNumber(UnitType::A, 900), false);
    EXPECT_FALSE(HasRelicEffect(EffectType::regen_health, 107)) << "a dead hero needs no bottle";
    Hero().ReloadData();
    body.ChangeHealthByPercent(0.2f);
    EXPECT_TRUE(HasRelicEffect(EffectType::regen_health, 107));
}

TEST_F(Relics, TheKettleBoilsUntilTheWaveEnds) {
    relics.CheatLevel(114, 1);
    AddOpponents();
    const auto boils = [this] { return HasRelicEffect(EffectType::stat_change, 114); };
    EXPECT_NEAR(SecondsUntil(boils), 12 - 0.25, 0.5);
    Stage().SetHero(103);
    EXPECT_TRUE(boils());
    Pub(this, MessageId::campaign_wave_change);
    EXPECT_FALSE(boils());
    EXPECT_NEAR(SecondsUntil(boils), 12, 0.3);
    relics.CheatLevel(113, 1);
    EXPECT_FALSE(boils());
}

TEST_F(Relics, TheGramophoneOpensEachWave) {
    relics.CheatLevel(118, 1);
    AddOpponents();
    const auto plays = [this] { return CountCasts(119) > 0; };
    for (int wave = 0; wave < 2; ++wave) {
        EXPECT_LT(SecondsUntil(plays), 0.6);
        EXPECT_TRUE(game.PlayUntil([&] { return !plays(); }, 10));
        game.Play(3);
        EXPECT_FALSE(plays());
        Pub(this, MessageId::campaign_wave_change);
    }
}

// The organ, a relic, casts a skill as long as the drum sounds. When the drum ends in the middle of such a cast, no other may follow.
TEST_F(Relics, TheOrganPlaysWhileTheDrumSounds) {
    relics.CheatLevel(126, 1);
    AddOpponents();
    Pub(this, MessageId::skill_active, 104);
    EXPECT_NEAR(SecondsUntil([this] { return CountCasts(120) > 0; }), 5, 0.4);
    Pub(this, MessageId::skill_exit, 103);
    Pub(this, MessageId::skill_exit, 104);
    EXPECT_TRUE(game.PlayUntil([this] { return CountCasts(120) == 0; }, 10));
    game.Play(6);
    EXPECT_EQ(CountCasts(120), 0);
}

// ---------------------------------------------------------------- records

TEST_F(Relics, ADamagedRecordHarmsNobody) {
    relics.CheatLevel(103, 50);
    // Owned is a relic that this version doesn't know. Worn are one of another tier, one that is not owned, and an unknown one.
    PlayerSaveLoadService::Slot("player_relics")
        .Restore(R"({"relic_owned": {"105": {"relic_id": 105}, "999": {"relic_id": 999, "level": 5}}, "relic_equipped": {
        "R1": {"relic_type": 0, "relic_id": 105}, "R2": {"relic_type": 1, "relic_id": 106}, "R3": {"relic_type": 2, "relic_id": 999}}})");
    const double strong = Attack();
    Pub(this, MessageId::select_snapshot_finish);
    game.Play(0.1);
    EXPECT_LT(Attack(), strong) << "what the other copy gave is gone";
    EXPECT_EQ(relics.GetDiscoveredText(), fmt::format("1/{}", PlayerService::Of<RelicService>().Config().GetAllId().size()));
    EXPECT_TRUE(relics.GetEquippedIds().empty());
    EXPECT_EQ(relics.GetLevel(105), 1);
    SetMoney(MoneyType::relic, 1000);
    EXPECT_EQ(relics.Config().GetTypeById(Find()), 1);
    EXPECT_TRUE(relics.Equip(105).IsSuccess());
    EXPECT_TRUE(relics.Enhance(105).IsSuccess());
    EXPECT_EQ(relics.GetLevel(105), 2);
}

// Opens the museum for a player who has some fragments.
static void OpenMuseum(GameTest& game) {
    game.Start();
    Asked().maxCampaignStage = [] { return 60101; };
    Singleton::Of<UnlockFeatureService>().ReloadData();
    SetMoney(MoneyType::relic, 150);
    game.Tap("menu_hero");
    game.Play(1);
    game.Tap("sheet_hero/buttons[3]");
    game.Play(1);
}

TEST(Museum, AFindGoesIntoItsCaseAndItsWordsAnswer) {
    GameTest game;
    OpenMuseum(game);
    auto& relics = PlayerService::Of<RelicService>();
    EXPECT_EQ(
        game.TextOf("sheet_relic/relicDiscoveredTxt"), fmt::format("0/{}", PlayerService::Of<RelicService>().Config().GetAllId().size()));
    EXPECT_TRUE(game.IsShown("sheet_relic/relicEquipped[0]/cover"));
    game.Tap("sheet_relic/findRelicBtn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_reic_new_unlocked/relicName"), relics.GetName(relics.GetAllOwnedId().at(0)));
    EXPECT_TRUE(game.IsShown("modal_reic_new_unlocked/handTutorial"));
    EXPECT_EQ(
        game.TextOf("sheet_relic/relicDiscoveredTxt"), fmt::format("1/{}", PlayerService::Of<RelicService>().Config().GetAllId().size()));
    game.Tap("modal_reic_new_unlocked/equipBtn");
    game.PlayUntil([&] { return !game.IsShown("modal_reic_new_unlocked"); }, 2);
    EXPECT_FALSE(game.IsShown("sheet_relic/relicEquipped[0]/cover"));
    SetMoney(MoneyType::relic, 75 + 94);
    for (int tap = 0; tap < 3; ++tap) game.Find<engine::Button>("sheet_relic/findRelicBtn")->Click();
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_reic_new_unlocked"));
    game.Tap("modal_reic_new_unlocked/_close");
    game.Play(1);
    EXPECT_EQ(
        game.TextOf("sheet_relic/relicDiscoveredTxt"), fmt::format("2/{}", PlayerService::Of<RelicService>().Config().GetAllId().size()));
    SetMoney(MoneyType::relic, 93);
    game.Tap("sheet_relic/findRelicBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_reic_new_unlocked")) << "it costs more than he has";

    relics.CheatLevel(103, 99);
    SetMoney(MoneyType::relic, 1e9);
    game.Tap("sheet_relic/relicEquipped[0]/selectBtn");
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_relic_detail/levelTxt"), "Lv.99");
    std::vector<CurioItemUI*> cases;
    game.Find("modal_relic_detail")->GetAllBelow(cases);
    EXPECT_EQ(std::ranges::count_if(cases, [](const CurioItemUI* relic) { return relic->dot->IsActive(); }), 2)
        << "both that he has can rise";
    game.Hold("modal_relic_detail/enhanceBtn", 1);
    EXPECT_EQ(relics.GetLevel(103), 100);
    EXPECT_FALSE(game.IsShown("modal_relic_detail/enhanceBtn"));
    EXPECT_TRUE(game.IsShown("modal_relic_detail/enhanceMaxObj"));
    const auto* text = game.Find<engine::Text>("modal_relic_detail/textTarget");
    ASSERT_TRUE(text && text->Get().find("Thunderstorm") != std::string::npos);
    relics.ShowPopupDescriptionDetail(103, 1);
    game.Play(1);
    EXPECT_EQ(game.TextOf("modal_relic_description_detail/_title"), "Thunderstorm");
}

TEST(Museum, ARestartKeepsWhatIsWornAndWhatIsFolded) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    BigNumber power;
    {
        GameTest game(options);
        OpenMuseum(game);
        auto& relics = PlayerService::Of<RelicService>();
        relics.CheatLevel(124, 30);
        relics.CheatLevel(123, 7);
        relics.CheatLevel(106, 1);
        game.Tap("sheet_relic/collectionBtn");
        game.Play(1);
        game.Tap("modal_relic_collection/_content[0]/expandButtonUI");
        EXPECT_FALSE(relics.IsCollapse(RelicType::R1));
        power = PlayerService::Of<PlayerStatsService>().Power;
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        game.Kill();
    }
    GameTest game(options);
    bool isGreeted = false;
    const ISubscription toast = Sub(&game, MessageId::on_update_power, [&](const Message&) { isGreeted = true; });
    game.Start();
    game.Play(5);
    EXPECT_FALSE(isGreeted) << "for what he had before";
    auto& relics = PlayerService::Of<RelicService>();
    EXPECT_EQ(PlayerService::Of<PlayerStatsService>().Power, power);
    EXPECT_TRUE(relics.IsEquipped(123) && relics.IsEquipped(106) && !relics.IsEquipped(124));
    EXPECT_EQ(relics.GetLevel(124), 30);
    EXPECT_FALSE(relics.IsCollapse(RelicType::R1));
    EXPECT_TRUE(relics.IsCollapse(RelicType::R2));
    EffectBase* effect = nullptr;
    const auto runs = [&] {
        return ManagerModeBase::instance->Player->CharacterEffectBridge->TryGetCurrentEffect(
            EffectType::move_speed, {EffectGiver::Relic, 106}, effect);
    };
    EXPECT_TRUE(runs());
    for (const GameplayMode mode : {GameplayMode::relic_dungeon, GameplayMode::campaign}) {
        Singleton::Of<GameplayModeController>().OpenGameplayMode(mode);
        EXPECT_TRUE(runs()) << engine::EnumName(mode);
    }
}

// ---------------------------------------------------------------- the gods

TEST_F(Relics, ArtifactsWaitForTheirLand) {
    auto& artifacts = PlayerService::Of<ArtifactService>();
    std::optional<int> level;
    Asked().landLevel = [&level](int land) { return land == 3 ? level : std::nullopt; };
    const auto buy = [&](int id) { return static_cast<LogicCode>(artifacts.OnBuyArtifact(id).LogicCode); };
    SetMoney(MoneyType::soul, 256'000);
    EXPECT_EQ(buy(105), LogicCode::ARTIFACT_NOT_MEET_UNLOCK_CONDITION);
    level = 4;
    EXPECT_FALSE(artifacts.IsAnyArtifactUnlocked());
    level = 5;
    EXPECT_TRUE(artifacts.IsAnyArtifactUnlocked());
    EXPECT_EQ(buy(106), LogicCode::ARTIFACT_NOT_MEET_UNLOCK_CONDITION) << "the second one takes longer";
    EXPECT_EQ(buy(999), LogicCode::ARTIFACT_NOT_HAVE_DATA);
    const double before = Attack();
    EXPECT_EQ(buy(105), LogicCode::SUCCESS);
    EXPECT_EQ(buy(105), LogicCode::ARTIFACT_ALREADY_OWNED);
    EXPECT_GT(Attack(), before);
    EXPECT_TRUE(artifacts.IsHaveArtifactCanEquip());
    EXPECT_FALSE(artifacts.IsEquipped(105));
    EXPECT_TRUE(artifacts.Equip(105).IsSuccess());
    EXPECT_FALSE(artifacts.IsHaveArtifactCanEquip());
    EXPECT_EQ(static_cast<LogicCode>(artifacts.Enhance(105).LogicCode), LogicCode::NOT_ENOUGH_RESOURCES);
    level = 25;
    SetMoney(MoneyType::soul, 1e9);
    EXPECT_EQ(buy(106), LogicCode::SUCCESS);
    EXPECT_EQ(static_cast<LogicCode>(artifacts.Equip(107).LogicCode), LogicCode::ARTIFACT_NOT_OWNED_YET);
}

TEST_F(Relics, AGodIsVeiledUntilHisLandAsksForHim) {
    Asked().landLevel = [](int land) { return land == 3 ? std::optional(5) : std::nullopt; };
    ScreenNavigatorLauncher::Launch();
    UIService::OpenModal(modal_artifact_main);
    game.Play(1);
    for (int god = 0; god < 12; ++god) {
        const std::string place = fmt::format("modal_artifact_main/artifactEquipped[{}]", god);
        EXPECT_EQ(game.IsShown(place + "/holder"), god == 2) << god;
        EXPECT_EQ(game.IsShown(place + "/veil"), god != 2) << god;
    }
}
