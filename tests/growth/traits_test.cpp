#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "growth/traits/trait_service.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"
#include "uikit/sheet_custom_menu_bar_controller.h"

namespace {

// The player's traits, which the game shows as masks.
struct Masks : testing::Test {
    FreshFolder folder;
    GameTest::Options saved{.saves = folder / "saves", .cloud = folder / "cloud"};
    GameTest game{saved};

    static TraitService& Table() { return PlayerService::Of<TraitService>(); }
    static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
    static int AmountOf(MoneyType type) { return Money().GetMoney(type).GetValueInInteger(); }
    static double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
    static void Give(int keys, int orbs) {
        Money().SetMoney(MoneyType::trait_key, BigNumber(UnitType::normal, keys));
        Money().SetMoney(MoneyType::trait_orb, BigNumber(UnitType::normal, orbs));
    }
    // Gives the player masks of these races, all of one kind and rank. Returns the record, so that a test can change it.
    static std::shared_ptr<PlayerTraitCollection> PutMasks(
        std::initializer_list<TraitSynergy> races, TraitRarity rank = TraitRarity::C, int level = 5) {
        auto record = std::make_shared<PlayerTraitCollection>();
        record->TraitLevel = level;
        int slot = 0;
        for (const TraitSynergy race : races)
            record->TraitSlots[++slot].emplace(
                PlayerTrait{.Slot = slot, .ID = 1, .Value = 0.05f, .TraitLocked = false, .TraitRarity = rank, .TraitSynergy = race});
        PlayerSaveLoadService::Slot<PlayerTraitCollection>("player_traits").SaveData(record);
        Table().UpdatePlayerCollection();
        return record;
    }
    static std::string DescribeTraits(const std::map<int, PlayerTrait>& traits) {
        std::string text;
        for (const auto& [slot, t] : traits)
            text +=
                fmt::format("{}:{}/{}/{}/{:.5f} ", slot, t.ID, static_cast<int>(t.TraitRarity), static_cast<int>(t.TraitSynergy), t.Value);
        return text;
    }
    void OpenPage() {
        game.Start();
        PlayerService::Of<CampaignService>().CheatState(20105);
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_hero});
        game.Play(1);
        game.Find<SheetCustomMenuBarController>("sheet_hero/controller")->GoToSheet(SheetType::sheet_trait, -1);
        game.Play(1);
    }
};

}  // namespace

TEST_F(Masks, ARollWaitsBesideTheOldOnesOverARestartToo) {
    game.Start();
    Give(25, 0);
    const double before = Attack();
    ASSERT_TRUE(Table().TryRollNewTraits());
    EXPECT_EQ(AmountOf(MoneyType::trait_key), 15);
    EXPECT_EQ(Table().CurrentTraitProgress(), 10);
    EXPECT_FALSE(Table().IsHaveTrait());
    EXPECT_EQ(Attack(), before);
    const std::string waiting = DescribeTraits(Table().GetShowTraits(true));
    EXPECT_EQ(Table().GetShowTraits(true).size(), 1u) << "one stand is open";
    game.Close();

    GameTest again(saved);
    again.Start();
    ASSERT_TRUE(Table().HasNewTraits());
    EXPECT_EQ(DescribeTraits(Table().GetShowTraits(true)), waiting);
    Table().UpdateTraits();
    EXPECT_FALSE(Table().HasNewTraits());
    EXPECT_EQ(DescribeTraits(Table().GetShowTraits(false)), waiting);
    EXPECT_EQ(Table().GetAllActiveTraitEffects().size(), 1u);
}

TEST_F(Masks, ALockedOneStaysAndCostsAnOrbARoll) {
    using enum TraitSynergy;
    PutMasks({Elf, Elf, Dwarf});
    const std::string old = DescribeTraits(Table().GetShowTraits(false));
    Table().ChangeLockTraitStatus(1);
    Table().ChangeLockTraitStatus(3);
    Give(20, 3);
    ASSERT_TRUE(Table().TryRollNewTraits());
    EXPECT_EQ(AmountOf(MoneyType::trait_orb), 1);
    const auto now = Table().GetShowTraits(true);
    EXPECT_EQ(now.size(), 5u);
    for (const auto& [slot, trait] : now) EXPECT_EQ(trait.IsNew, slot != 1 && slot != 3) << slot;
    EXPECT_FALSE(Table().TryRollNewTraits()) << "one orb is too few for two locks";
    EXPECT_EQ(AmountOf(MoneyType::trait_key), 10);
    EXPECT_EQ(DescribeTraits(Table().GetShowTraits(false)), old);
    Table().ChangeLockTraitStatus(2);
    EXPECT_TRUE(Table().CanLockTrait());
    Table().UpdateTraits();
    Table().ChangeLockTraitStatus(4);
    Table().ChangeLockTraitStatus(5);
    EXPECT_FALSE(Table().CanLockTrait()) << "one stays free";
}

TEST_F(Masks, EachRacePaysItsHighestSetOnly) {
    using enum TraitSynergy;
    const auto together = [] { return Table().GetTraitSynergyEffects(); };
    const auto set = [](TraitSynergy race, int count) { return Table().TraitConfig().GetActiveEffectDataFromSynergy(race, count); };
    PutMasks({Dragon, Elf, Dwarf, Tauren, Human});
    EXPECT_TRUE(together().empty());
    PutMasks({Dragon, Elf, Dragon, Elf, Elf});
    EffectList both = set(Elf, 3);
    for (const EffectData& effect : set(Dragon, 2)) both.push_back(effect);
    EXPECT_EQ(together(), both);
    const double two = Attack();
    PutMasks({Dragon, Dragon, Dragon, Dragon, Dragon});
    EXPECT_EQ(together(), set(Dragon, 5));
    EXPECT_EQ(together().size(), 1u);
    PlayerService::Of<EffectService>().ReloadEffectSource(EffectSource::TRAIT_SYNERGY);
    EXPECT_GT(Attack(), two);
}

TEST_F(Masks, KeysRaiseTheTableByAsManyLevelsAsTheyPay) {
    std::vector<int> levels;
    Sub(&levels, MessageId::trait_level_up, [&levels](const Message& m) { levels.push_back(m.As<int32_t>()); });
    Table().CheatTraitProgress(260);
    EXPECT_EQ(levels, (std::vector<int>{2, 3}));
    EXPECT_EQ(Table().CurrentTraitProgress(), 10);
    EXPECT_TRUE(Table().HasOpenTraitSlot(3));
    EXPECT_FALSE(Table().HasOpenTraitSlot(4));
    Table().CheatTraitProgress(1'000'000);
    EXPECT_TRUE(Table().IsTraitLvMax());
}

TEST_F(Masks, ADamagedRecordLeavesATableToPlayOn) {
    auto record = PutMasks({TraitSynergy::Elf, TraitSynergy::Elf}, TraitRarity::B, -3);
    record->TraitSlots.Remove(4);
    record->TraitSlots[17].emplace();
    record->TraitSlots[2]->TraitRarity = static_cast<TraitRarity>(99);
    record->TraitSlots[1]->Slot = 5;
    record->NewTraitSlots[0] = {};
    Table().UpdatePlayerCollection();
    EXPECT_EQ(Table().CurrentTraitLevel(), 1);
    EXPECT_FALSE(Table().HasNewTraits());
    const auto traits = Table().GetShowTraits(false);
    ASSERT_EQ(traits.size(), 1u);
    EXPECT_EQ(traits.at(5).Slot, 5) << "as the mask says itself";
    Give(10, 1);
    EXPECT_TRUE(Table().TryRollNewTraits());
}

TEST_F(Masks, AreCalledPerfectOnlyWhenTheyAre) {
    OpenPage();
    const float best = Table().TraitConfig().GetTraitBuffDetail(1, TraitRarity::F)->maxEffectValue;
    PutMasks({TraitSynergy::Elf}, TraitRarity::F)->TraitSlots[1]->Value = 0.996f * best;
    Pub(this, MessageId::select_snapshot_finish);
    const std::string said = game.TextOf("sheet_trait/traitRows[0]/_descriptionTxt");
    EXPECT_TRUE(said.ends_with("(99.6%)")) << said;
}

TEST_F(Masks, AreNeverThrownAwayUnasked) {
    OpenPage();
    Give(100, 5);
    const auto old = PutMasks({TraitSynergy::Elf}, TraitRarity::F, 1);
    game.Tap("sheet_trait/changeTraitBtn");
    game.Play(0.5);
    ASSERT_TRUE(Table().HasNewTraits());
    // A mask that is locked only after the roll is replaced all the same, so the player is warned.
    game.Tap("sheet_trait/showOriginalBtn");
    Table().ChangeLockTraitStatus(1);
    game.Tap("sheet_trait/updateTraitBtn");
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("modal_pop_up_warning"));
    game.Tap("modal_pop_up_warning/_buttonNo");
    game.Play(0.5);
    EXPECT_TRUE(Table().HasNewTraits());
    game.Tap("sheet_trait/updateTraitBtn");
    game.Play(0.5);
    game.Tap("modal_pop_up_warning/_buttonYes");
    game.Play(0.5);
    EXPECT_FALSE(Table().HasNewTraits());

    // Rolling again would lose a new mask of rank S, so the player is asked first.
    old->NewTraitSlots[1] = {.Slot = 1, .ID = 1, .TraitLocked = false, .TraitRarity = TraitRarity::S};
    const int keys = AmountOf(MoneyType::trait_key);
    game.Tap("sheet_trait/changeTraitBtn");
    game.Play(0.5);
    EXPECT_TRUE(game.IsShown("modal_pop_up_warning"));
    EXPECT_EQ(AmountOf(MoneyType::trait_key), keys);
    game.Tap("modal_pop_up_warning/_buttonYes");
    game.Play(0.5);
    EXPECT_EQ(AmountOf(MoneyType::trait_key), keys - 10);
}
