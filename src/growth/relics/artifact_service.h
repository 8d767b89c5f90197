#pragma once
#include "growth/relics/curio_collection.h"
#include "growth/relics/curio_types.h"
#include "playerdata/player_service.h"

namespace Artifact {

struct ArtifactCommonInfoCsv {
    int32_t id = 0;
    ::ArtifactType artifactType = ::ArtifactType::none;
    DESCRIBE(ArtifactCommonInfoCsv, id, artifactType)
};

// What an artifact costs, and the level that a land must have before it is sold.
struct ArtifactUnlockCsv {
    int32_t artifactId = 0;
    int32_t landIdRequire = 0, landLevelRequire = 0;
    Unit buyCost;  // in soul
    DESCRIBE(ArtifactUnlockCsv, artifactId, landIdRequire, landLevelRequire, (buyCost, Columns("buy_price")))
};

struct ArtifactEnhanceCostCsv {
    int32_t id = 0;
    Unit baseEnhanceCost, addEnhanceCost;  // cost = add + base * (level - 1)
    DESCRIBE(ArtifactEnhanceCostCsv, id, (baseEnhanceCost, Columns("enhance_base")), (addEnhanceCost, Columns("enhance_cost_add")))
    BigNumber GetCost(int level) const;  // the cost of reaching `level`
};

class ArtifactConfigData : public CurioConfig {
public:
    // Builds the maps from the rows, once after loading.
    void Convert();
    const ArtifactUnlockCsv* GetUnlockData(int artifactId) const;                             // null: the artifact is not for sale
    const ArtifactUnlockCsv* GetUnlockDataByArtifactType(::ArtifactType artifactType) const;  // the row of this type's first artifact
    BigNumber GetArtifactBuyCost(int artifactId) const;
    BigNumber GetArtifactEnhanceCost(int id, int level) const;

private:
    std::vector<ArtifactCommonInfoCsv> commons;  // the type of each artifact
    std::vector<ArtifactUnlockCsv> unlocks;      // the price of each artifact, and when it comes on sale
    std::vector<ArtifactEnhanceCostCsv> enhanceCosts;
    DESCRIBE(ArtifactConfigData, commons, unlocks, enhanceCosts)
};

}  // namespace Artifact

struct PlayerArtifact {
    int32_t Id = 0;
    int32_t Level = 0;
    DESCRIBE(PlayerArtifact, (Id, Key("artifact_id")), (Level, Key("level")))
};

struct PlayerArtifactSlot {
    ::ArtifactType ArtifactType = ::ArtifactType::none;
    int32_t Id = CurioCollection::NONE;
    DESCRIBE(PlayerArtifactSlot, (ArtifactType, Key("artifact_type")), (Id, Key("artifact_id")))
};

struct PlayerArtifactCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerArtifact> ArtifactOwned;
    engine::Dictionary<ArtifactType, PlayerArtifactSlot> ArtifactEquipped;
    DESCRIBE(PlayerArtifactCollection, (ArtifactOwned, Key("artifact_owned")), (ArtifactEquipped, Key("artifact_equipped")))
};

// The player's artifacts. Each belongs to a god and can be bought once the god's land has reached a level; souls pay for them and for their
// levels.
class ArtifactService final : public PlayerServiceOf<PlayerArtifactCollection>, public CurioCollection {
public:
    ArtifactService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    const Artifact::ArtifactConfigData& ArtifactConfigData() const { return *_config; }

    bool IsArtifactTypeUnlocked(ArtifactType artifactType) const;
    bool IsArtifactUnlocked(int artifactId) const;  // whether the artifact is owned and its god's land has reached the required level
    bool IsAnyArtifactUnlocked() const;             // whether the land of any god has reached the level for his artifacts
    std::string GetArtifactUnlockDescription(ArtifactType artifactType) const;
    bool IsHaveArtifactCanEquip() const;       // whether the player owns an artifact of a god whose place is empty
    ResultCode OnBuyArtifact(int artifactId);  // buys the artifact for soul

private:
    void MendRecord(PlayerArtifactCollection& record) override;
    // What it costs to raise the artifact from the level below to this one.
    BigNumber GetCostOfLevel(int id, int level) const override { return _config->GetArtifactEnhanceCost(id, level); }
    void Save() override { SavePlayerCollection(); }
    // FindLevel and FindEquippedId are explained in CurioCollection.
    int32_t* FindLevel(int id, bool add) override;
    int32_t* FindEquippedId(int kind, bool add) override;
    const Artifact::ArtifactConfigData* _config = nullptr;
};
