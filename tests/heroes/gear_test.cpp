// Weapons, armour and their sets, as rewards bring them and as a player uses them.
#include "economy/effect_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "economy/stat_calculator.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/gear/gear_views.h"
#include "heroes/linking/linking_views.h"
#include "support/expect_error.h"
#include "support/game_test.h"

extern const ModalType modal_weapon_detail, modal_gear_weapon, modal_gear_armor, modal_linking;

namespace {

constexpr GearType WEAPON = GearType::weapon, ARMOR = GearType::armor;

class GearTest : public testing::Test {
protected:
    GearTest() { PlayerService::Of<EffectService>(); }
    static GearService& Gears() { return PlayerService::Of<GearService>(); }
    static ItemLinkingService& Sets() { return PlayerService::Of<ItemLinkingService>(); }
    static void Get(ResourceType kind, int id, int number) { ResourceService::Add({kind, id, number}, EarnSource::shop, ""); }
    static void RaiseTo(int id, int level) {
        while (Gears().Ladder(WEAPON).GetLevel(id) < level) {
            Gears().OnEarn(WEAPON, id, 20);
            Gears().EnhanceOne(WEAPON, id);
        }
    }
    GameTest game;
};

}  // namespace

TEST_F(GearTest, TheFirstPieceWornRaisesAttackTheFirstCoatHealth) {
    const ExpectError expected("ActivitiesNotification");
    EXPECT_EQ(Gears().GetBest(WEAPON), -1);
    Gears().QuickEquip(WEAPON);  // equips nothing, as the player has no weapon yet
    EXPECT_EQ(Gears().GetEquipped(WEAPON), -1);
    const float bare = StatCalculator::CalculateAttackBuff();
    Get(ResourceType::gear_weapon, 2, 1);
    const float owned = StatCalculator::CalculateAttackBuff();
    EXPECT_GT(owned, bare);
    Gears().QuickEquip(WEAPON);
    EXPECT_GT(StatCalculator::CalculateAttackBuff(), owned + 0.1f);
    EXPECT_EQ(StatCalculator::CalculateHealthBuff(), 1);
    Get(ResourceType::gear_armor, 2, 1);
    Gears().Equip(ARMOR, 2);
    EXPECT_GT(StatCalculator::CalculateHealthBuff(), 1.1f);
    Gears().Equip(ARMOR, 5);  // the player doesn't own it
    EXPECT_EQ(Gears().GetEquipped(ARMOR), 2);
}

TEST_F(GearTest, TheBestIsTheOneThatIsStrongestWhenWorn) {
    Gears().OnEarn(WEAPON, 3, 1);
    Gears().OnEarn(WEAPON, 2, 1);
    EXPECT_EQ(Gears().GetBest(WEAPON), 3);
    EXPECT_TRUE(Gears().CanShowNoti(WEAPON));
    Gears().QuickEquip(WEAPON);
    RaiseTo(2, 30);
    EXPECT_EQ(Gears().GetBest(WEAPON), 2) << "thirty levels make up for its number";
    EXPECT_TRUE(Gears().CanEquipBetter(WEAPON));
}

TEST_F(GearTest, ADotWaitsUntilTheBestIsWornAndAllHaveRisen) {
    const auto dot = [](NotificationType place) {
        return Singleton::Of<NotificationService>().CheckCanShowNotification(place) == ShowNotificationType::dot;
    };
    EXPECT_FALSE(dot(NotificationType::hero_info));
    Gears().OnEarn(WEAPON, 3, 1);
    EXPECT_TRUE(dot(NotificationType::hero_info));  // the new weapon can be worn and raised
    Gears().Equip(WEAPON, 3);
    EXPECT_TRUE(dot(NotificationType::weapon));
    Gears().EnhanceAll(WEAPON);
    EXPECT_FALSE(dot(NotificationType::hero_info));
}

TEST_F(GearTest, NothingOfAnotherCopyOfThePlayerIsLeft) {
    Gears().OnEarn(WEAPON, 9, 3);
    Gears().Equip(WEAPON, 9);
    EXPECT_GT(StatCalculator::CalculateAttackBuff(), 1);
    PlayerSaveLoadService::Slot("player_gears").Restore("{}");
    Pub(nullptr, MessageId::select_snapshot_finish);
    game.Step(0.1);
    EXPECT_EQ(Gears().GetBest(WEAPON), -1);
    EXPECT_EQ(Gears().GetEquipped(WEAPON), -1);
    EXPECT_FALSE(Gears().CanShowNoti(WEAPON));
    EXPECT_EQ(StatCalculator::CalculateAttackBuff(), 1);
}

TEST_F(GearTest, ASetRisesToTheLowestOfItsThings) {
    const auto level = [] { return Sets().GetLinkingLevel(ItemLinkingType::gear_weapon, 1); };
    Gears().OnEarn(WEAPON, 1, 1);
    Gears().OnEarn(WEAPON, 2, 1);
    EXPECT_FALSE(Sets().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, 1)) << "one is missing";
    RaiseTo(1, 3);
    RaiseTo(2, 8);
    RaiseTo(3, 20);
    const float before = StatCalculator::CalculateAttackBuff();
    EXPECT_TRUE(Sets().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, 1));
    EXPECT_EQ(level(), 3);
    const float one = Sets().GetSets(ItemLinkingType::gear_weapon).Find(1)->GetEffectStatData(1).effectValue;
    EXPECT_NEAR(StatCalculator::CalculateAttackBuff(), before * (1 + 3 * one), 1e-4);
    EXPECT_FALSE(Sets().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, 1));
    RaiseTo(1, 9);
    EXPECT_TRUE(Sets().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, 1));
    EXPECT_EQ(level(), 8);
    EXPECT_FALSE(Sets().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, 99));
}

// ---------------------------------------------------------------- pages

namespace {

class GearPages : public GearTest {
protected:
    GearPages() {
        game.Game().MakeCurrent();
        LocalizeService::Initialize().Forget();
        ScreenNavigatorLauncher::Launch();
    }
    void Open(ModalType modal, Args args = {}) {
        UIService::OpenModal(modal, std::move(args));
        game.Play(1.2);
    }
};

}  // namespace

TEST_F(GearPages, AMissingPieceShowsWhatItWouldGive) {
    Open(modal_weapon_detail, {7});
    EXPECT_TRUE(game.IsShown("modal_weapon_detail/notOwnedObj"));
    EXPECT_FALSE(game.IsShown("modal_weapon_detail/enhanceBtn"));
    EXPECT_NE(game.TextOf("modal_weapon_detail/_equipedEffectText").find("%"), std::string::npos);
}

TEST_F(GearPages, ATapOnARewardShowsThePieceToLookAt) {
    Gears().OnEarn(ARMOR, 4, 9);
    Asked().showPreview(ResourceType::gear_armor, 4, false, false);
    game.Play(1.2);
    EXPECT_EQ(game.TextOf("modal_preview_armor/_title"), LocalizeService::GetLocalizedString("armor_name_4"));
    EXPECT_FALSE(game.IsShown("modal_preview_armor/enhanceBtn"));
    game.Tap("modal_preview_armor/_close");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_preview_armor"));
}

TEST_F(GearPages, RaisingAPieceChangesThePageAtOnce) {
    Gears().OnEarn(WEAPON, 7, 2);
    Open(modal_weapon_detail, {7});
    const std::string before = game.TextOf("modal_weapon_detail/_equipedEffectText");
    const engine::Vec2 size = game.Find("modal_weapon_detail/card")->Scale();
    game.Tap("modal_weapon_detail/enhanceBtn");
    game.Play(0.2);
    game.Tap("modal_weapon_detail/card");  // while it is larger for a moment
    game.Play(0.5);
    EXPECT_EQ(game.Find("modal_weapon_detail/card")->Scale(), size);
    EXPECT_EQ(game.TextOf("modal_weapon_detail/processLevelDetail/_level"), "2");
    EXPECT_NE(game.TextOf("modal_weapon_detail/_equipedEffectText"), before);
    game.Tap("modal_weapon_detail/equipBtn");
    game.Play(1);
    EXPECT_EQ(Gears().GetEquipped(WEAPON), 7);
    EXPECT_FALSE(game.IsShown("modal_weapon_detail"));
}

TEST_F(GearPages, TheHandLeavesAPieceThatIsWorn) {
    Gears().OnEarn(WEAPON, 7, 2);
    Open(modal_gear_weapon);
    auto* page = game.Find<ModalGearUI>("modal_gear_weapon");
    page->ShowTutorialHand();
    game.Play(0.5);
    game.Tap("modal_gear_weapon/quickEquipBtn");
    game.Play(0.5);
    EXPECT_EQ(TutorialHand::PointedWidget(), &page->enhanceAllBtn->Owner());
}

TEST_F(GearPages, EnhanceAllTellsWhatWasFusedAndThenWhoRose) {
    Gears().OnEarn(ARMOR, 1, 687 + 60);
    Open(modal_gear_armor);
    game.Tap("modal_gear_armor/enhanceAllBtn");
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_fuse_enhance/fuseObject"));
    game.Tap("modal_fuse_enhance/okBtn");
    game.Tap("modal_fuse_enhance/okBtn");  // a second tap while the pages change must not close the modal
    game.Play(1);
    ASSERT_TRUE(game.IsShown("modal_fuse_enhance/enhanceObject"));
    int rows = 0;
    for (const Object* row : game.Find("modal_fuse_enhance/enhanceScroll/_content")->Children()) rows += row->IsActive();
    EXPECT_EQ(rows, 2);
    game.Tap("modal_fuse_enhance/okBtn");
    game.Play(1);
    EXPECT_FALSE(game.IsShown("modal_fuse_enhance"));
}

TEST_F(GearPages, ThePatternBookOpensAtWhatCanRise) {
    for (const int id : {16, 17, 18}) Gears().OnEarn(WEAPON, id, 1);
    Open(modal_linking);
    game.Play(1);
    const auto* page = game.Find<SheetLinkingUI>("sheet_linking_gear_weapon");
    ASSERT_TRUE(page);
    EXPECT_LT(page->_scrollRect->Normalized().y, 0.5f);
    game.Tap("sheet_linking_gear_weapon/_content[10]/_enhanceBtn");
    game.Play(1);
    EXPECT_EQ(Sets().GetLinkingLevel(ItemLinkingType::gear_weapon, 11), 1);
}
