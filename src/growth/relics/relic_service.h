#pragma once
#include "growth/relics/curio_collection.h"
#include "growth/relics/curio_types.h"
#include "playerdata/player_service.h"

namespace Relic {

// The tier of a relic.
struct RelicCommonInfoCsv {
    int32_t id = 0;
    ::RelicType relicType = ::RelicType::R1;
    DESCRIBE(RelicCommonInfoCsv, id, relicType)
};

struct RelicUnlockCostCsv {
    int32_t turn = 0;  // which relic this is the cost of finding: 1 for the player's first
    Unit unlockCost;
    DESCRIBE(RelicUnlockCostCsv, turn, (unlockCost, Columns("cost")))
};

struct RelicEnhanceCostCsv {
    int32_t id = 0;
    Unit baseEnhanceCost;  // reaching level n costs this times enhanceCostMultiply to the power of n - 1
    float enhanceCostMultiply = 1;
    DESCRIBE(RelicEnhanceCostCsv, id, (baseEnhanceCost, Columns("enhance_base")), enhanceCostMultiply)
    BigNumber GetCost(int level) const;  // the cost of reaching `level`
};

class RelicConfigData : public CurioConfig {
public:
    // Builds the maps from the rows, once after loading.
    void Convert();
    ::RelicType GetLastestRelicTypeByIds(const std::vector<int>& relicIds) const;  // the highest tier among these relics
    // How many relics can be found in all.
    int GetTotalUnlockTurn() const { return static_cast<int>(unlockCosts.size()); }
    BigNumber GetUnlockCost(int turnNumber) const;           // the price of the player's n-th new relic
    BigNumber GetRelicEnhanceCost(int id, int level) const;  // the cost of reaching `level` from the one below
    // Draws a relic of this tier that is not owned yet, or one of the next tier when all are owned. Returns false when both are complete.
    bool TryFindRelicFromType(::RelicType relicType, const std::vector<int>& ownedRelicId, int& randomRelicId) const;

private:
    std::vector<RelicCommonInfoCsv> commons;
    std::vector<RelicUnlockCostCsv> unlockCosts;
    std::vector<RelicEnhanceCostCsv> enhanceCosts;
    DESCRIBE(RelicConfigData, commons, unlockCosts, enhanceCosts)
};

}  // namespace Relic

struct PlayerRelic {
    int32_t Id = 0;
    int32_t Level = 0;
    DESCRIBE(PlayerRelic, (Id, Key("relic_id")), (Level, Key("level")))
};

struct PlayerRelicSlot {
    ::RelicType RelicType = ::RelicType::R1;
    int32_t Id = CurioCollection::NONE;
    DESCRIBE(PlayerRelicSlot, (RelicType, Key("relic_type")), (Id, Key("relic_id")))
};

struct PlayerRelicCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerRelic> RelicOwned;
    engine::Dictionary<RelicType, PlayerRelicSlot> RelicEquipped;
    engine::Dictionary<RelicType, bool> RelicCollectionCollapse;  // true or no entry: the tier is unfolded
    DESCRIBE(PlayerRelicCollection, (RelicOwned, Key("relic_owned")), (RelicEquipped, Key("relic_equipped")),
        (RelicCollectionCollapse, Key("relic_collection_collapse"), DeviceOnly))
};

// The player's relics. A find costs fragments and brings a relic that the player does not own yet, from the lowest tier that is not
// complete.
class RelicService final : public PlayerServiceOf<PlayerRelicCollection>, public CurioCollection {
public:
    RelicService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    bool GetFindCost(BigNumber& findCost) const;              // false when no relic is left to find
    bool UnlockNewRelic(int& relicId, RelicType& relicType);  // shows the player a message when it is impossible
    void EquipRelic(int relicId);                             // shows the player a message when it is impossible
    bool IsCollapse(RelicType relicType);                     // whether the collection shows that tier unfolded
    void SetCollapse(RelicType relicType, bool value);        // true: the tier's list is unfolded
    ShowNotificationType GetShowNotificationType() const;
    bool IsCheatRelic() const;  // whether a relic is above the highest level, so that the player must have cheated

private:
    void MendRecord(PlayerRelicCollection& record) override;
    // What it costs to raise the relic from the level below to this one.
    BigNumber GetCostOfLevel(int id, int level) const override { return _config->GetRelicEnhanceCost(id, level); }
    void Save() override { SavePlayerCollection(); }
    int32_t* FindLevel(int id, bool add) override;
    int32_t* FindEquippedId(int kind, bool add) override;
    const Relic::RelicConfigData* _config = nullptr;
};
