// CollectibleLadder, which keeps levels and copies and fuses them, and CollectibleSockets, tested with items made up for this file.
#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "heroes/collectible/collectible_config.h"
#include "heroes/collectible/collectible_sockets.h"
#include "playerdata/rekey_by_id.h"
#include "support/features.h"
#include "support/game_test.h"
#include "uikit/unlock_feature_config_data.h"

namespace {

// A thing that the player owns, as his record has it.
struct Thing {
    int32_t ThingId = 0, Number = 0, Level = 0;  // Number: of copies
};
// A socket and the thing in it, as the player's record has them.
struct SocketRecord {
    int32_t Place = 0, ThingId = 0;
};

class Collectibles : public testing::Test {
protected:
    static constexpr int FIRST = 10, LAST = 16;  // the first and the last id; there is one thing of each rarity

    Collectibles() {
        ladder.SetUp(
            {ResourceType::pet, LogicCode::PET_ALREADY_MAX_LEVEL, {16, 10, 12, 11, 13, 15, 14}, [](int level) { return level / 2; },
                [](int id) { return static_cast<RarityEnum>(id - FIRST); }},
            [this]() -> auto& { return owned; }, &Thing::ThingId);
    }
    void Own(int id, int level, int copies) { owned[id] = {id, copies, level}; }

    engine::Dictionary<int32_t, Thing> owned;
    CollectibleLadder ladder;  // what is tested: raises and fuses the things in `owned`
};

}  // namespace

TEST_F(Collectibles, ComeWithTheFirstCopy) {
    EXPECT_EQ(ladder.Earn(12, 3), CollectibleLadder::Earned::New);
    EXPECT_EQ(ladder.Earn(12, 2), CollectibleLadder::Earned::Copies);
    EXPECT_EQ(owned.Find(12)->ThingId, 12);
    EXPECT_EQ(ladder.GetLevel(12), 1);
    EXPECT_EQ(ladder.GetCopies(12), 5);
    for (const auto& [id, number] : {std::pair{13, 0}, {13, -4}, {99, 5}})
        EXPECT_EQ(ladder.Earn(id, number), CollectibleLadder::Earned::Nothing);
    ladder.Earn(12, std::numeric_limits<int>::max());
    EXPECT_GT(ladder.GetCopies(12), 5);
    EXPECT_EQ(ladder.GetOwned(), std::vector{12});
}

TEST_F(Collectibles, RiseForCopiesUpToTheLastLevel) {
    Own(10, 7, 9);
    EXPECT_EQ(ladder.EnhanceOne(10), LogicCode::SUCCESS);
    EXPECT_EQ(ladder.GetLevel(10), 8);
    EXPECT_EQ(ladder.GetCopies(10), 5);
    EXPECT_EQ(ladder.EnhanceOne(10), LogicCode::SUCCESS);
    EXPECT_EQ(ladder.EnhanceOne(10), LogicCode::NOT_ENOUGH_RESOURCES);
    EXPECT_EQ(ladder.EnhanceOne(11), LogicCode::NOT_ENOUGH_RESOURCES) << "not owned";
    Own(10, 100, 1000);
    EXPECT_EQ(ladder.EnhanceOne(10), LogicCode::PET_ALREADY_MAX_LEVEL);
    EXPECT_EQ(ladder.GetLevel(10), 100);
}

TEST_F(Collectibles, FiveOfTheLastLevelMakeOneOfTheNext) {
    struct {
        int id, level, copies;
        LogicCode code;
    } cases[] = {{10, 99, 50, LogicCode::FUSE_ITEM_NOT_GET_MAX_LEVEL_YET}, {10, 100, 4, LogicCode::FUSE_ITEM_NOT_HAVE_ENOUGH_FRAGMENT},
        {LAST, 100, 50, LogicCode::FUSE_ITEM_IS_MAX_ITEM}, {LAST, 99, 50, LogicCode::FUSE_ITEM_NOT_GET_MAX_LEVEL_YET},
        {10, 100, 13, LogicCode::SUCCESS}};
    for (const auto& one : cases) {
        Own(one.id, one.level, one.copies);
        EXPECT_EQ(ladder.CanFuse(one.id), one.code == LogicCode::SUCCESS);
        EXPECT_EQ(ladder.FuseCopies(one.id).LogicCode, static_cast<int>(one.code)) << one.id << " at " << one.level;
        if (one.code != LogicCode::SUCCESS) EXPECT_EQ(ladder.GetCopies(one.id), one.copies);
    }
    EXPECT_EQ(ladder.GetCopies(10), 3);
    EXPECT_EQ(ladder.GetCopies(11), 2);
}

TEST_F(Collectibles, OneTapClimbsSeveralRungs) {
    Own(10, 99, 50 + 5 * 12 + 2);  // copies: 50 for level 100, 5 for each of 12 things of the next rarity, and 2 left over
    Own(11, 100, 3);
    Own(99, 1, 1000);  // not in the tables
    EXPECT_TRUE(ladder.CanEnhanceAll());
    const EnhanceAllResult result = ladder.EnhanceAll();
    ASSERT_EQ(result.fused.size(), 2u);
    EXPECT_EQ(result.fused[0], ResourceItem(ResourceType::pet, 11, 0));
    EXPECT_EQ(result.fused[0].ResourceBigNumber.GetValueInInteger(), 12);
    EXPECT_EQ(result.fused[1].ResourceBigNumber.GetValueInInteger(), 3);
    ASSERT_EQ(result.enhanced.size(), 2u) << "the third of them is new and rises at once";
    EXPECT_EQ(result.enhanced[0].LevelAfter, 100);
    EXPECT_EQ(result.enhanced[1].EnhancedItem.ResourceId, 12);
    EXPECT_EQ(result.enhanced[1].LevelAfter, 3);
    EXPECT_EQ(ladder.GetCopies(10), 2);
    EXPECT_EQ(ladder.GetCopies(12), 1);
    EXPECT_FALSE(ladder.EnhanceAll().IsChanged());
    EXPECT_EQ(owned.Find(99)->Number, 1000);
    EXPECT_FALSE(ladder.CanEnhanceAll());
}

TEST_F(Collectibles, MoreThanAnybodyCanHaveIsCheating) {
    struct {
        int id, level, copies;
        bool isCheating;
    } cases[] = {{10, 101, 0, true}, {LAST, 100, 400, false}, {LAST, 100, 401, true}, {LAST, 99, 1000, false}, {10, 100, 1000, false},
        {99, 101, 0, false}};
    for (const auto& one : cases) {
        owned.clear();
        Own(one.id, one.level, one.copies);
        EXPECT_EQ(ladder.IsCheating(), one.isCheating) << one.id << " at " << one.level << " with " << one.copies;
    }
}

TEST_F(Collectibles, AMissingPriceIsThatOfTheNearestEnd) {
    const std::map<int32_t, CollectibleLevelCsv> levels = {{2, {2, 5}}, {3, {3, 10}}};
    const auto price = [&](int level) { return CollectibleConfig::GetFragmentRequireOfLevel(levels, level); };
    EXPECT_EQ((std::vector{price(1), price(2), price(3), price(150)}), (std::vector{5, 5, 10, 10}));
}

TEST(RekeyById, AThingIsWhatItsOwnEntrySays) {
    engine::Dictionary<int32_t, Thing> things = {{3, {7, 1, 1}}, {5, {0, 2, 1}}, {7, {7, 3, 1}}};
    RekeyById(things, &Thing::ThingId);
    EXPECT_EQ(things.Find(7)->Number, 1) << "the first counts";
    EXPECT_EQ(things.Find(5)->ThingId, 5) << "it does not say";
    EXPECT_EQ(things.size(), 2u);
}

// ---------------------------------------------------------------- sockets

namespace {

class Sockets : public Collectibles {
protected:
    Sockets() {
        IgnoreMissingFeaturePages();
        UnlockFeature::UnlockFeatureCsv second;
        Singleton::Of<LoadResourceService>().LoadCsv<UnlockFeature::UnlockFeatureConfigData>()->TryGetUnlockFeatureData(
            FeatureType::pet_slot2, second);
        Asked().maxCampaignStage = [stage = second.conditions.at(0).conditionValue] { return stage; };
        sockets.SetUp(
            {.count = 5,
                .firstFeature = FeatureType::pet_slot1,
                .notOwned = LogicCode::PET_NOT_OWNED_YET,
                .alreadyEquipped = LogicCode::PET_ALREADY_EQUIPPED,
                .notUnlocked = LogicCode::PET_SLOT_IS_NOT_UNLOCKED},
            ladder, [this]() -> auto& { return seats; }, &SocketRecord::Place, &SocketRecord::ThingId);
        for (int id = FIRST; id <= 13; ++id) Own(id, 1, 1);
    }
    std::vector<int> EquippedIds() const {
        std::vector<int> ids;
        for (const auto& [slot, id] : sockets.GetSlots()) ids.push_back(id);
        return ids;
    }

    GameTest game;
    engine::Dictionary<int32_t, SocketRecord> seats;
    CollectibleSockets sockets;
};

}  // namespace

TEST_F(Sockets, TakeWhoIsOwnedIntoWhatIsOpen) {
    EXPECT_EQ(sockets.Equip(15, 1), LogicCode::PET_NOT_OWNED_YET);
    for (const int slot : {3, 0, 6, -1}) EXPECT_EQ(sockets.Equip(10, slot), LogicCode::PET_SLOT_IS_NOT_UNLOCKED) << slot;
    EXPECT_EQ(sockets.Equip(10, 2), LogicCode::SUCCESS);
    EXPECT_EQ(sockets.Equip(10, 1), LogicCode::PET_ALREADY_EQUIPPED);
    const SocketResult replaced = sockets.Equip(11, 2);
    ASSERT_EQ(replaced.changes.size(), 1u);
    EXPECT_EQ(replaced.changes[0].before, 10);
    EXPECT_EQ(sockets.QuickEquip(10).changes.at(0).slot, 1);
    EXPECT_EQ(sockets.QuickEquip(12), LogicCode::FAILED) << "both are taken";
    EXPECT_EQ(sockets.UnEquip(11).changes.at(0).slot, 2);
    EXPECT_TRUE(sockets.UnEquip(11).changes.empty());
    EXPECT_EQ(EquippedIds(), (std::vector{10, -1, -1, -1, -1}));
}

TEST_F(Sockets, TheHighestTakeAllAndOnlyChangesAreTold) {
    seats[1].ThingId = 13;  // stays in its socket
    seats[4].ThingId = 10;  // in a socket that is still locked
    const SocketResult result = sockets.EquipHighest();
    EXPECT_EQ(EquippedIds(), (std::vector{13, 12, -1, -1, -1}));
    ASSERT_EQ(result.changes.size(), 2u);
    EXPECT_EQ(result.changes[0].now, 12);
    EXPECT_EQ(result.changes[1].before, 10);
    EXPECT_EQ(result.changes[1].slot, 4);
}

TEST_F(Sockets, AreMadeAnewWhenTheirNumberIsWrong) {
    seats[1].ThingId = 13;
    sockets.RepairSockets();
    EXPECT_EQ(sockets.GetIdInSlot(1), 13);
    seats[6].ThingId = 12;
    sockets.RepairSockets();
    EXPECT_EQ(EquippedIds(), std::vector(5, -1));
    EXPECT_EQ(seats.size(), 5u);
}
