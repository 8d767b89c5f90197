#pragma once
#include "growth/talents/talent_tree.h"
#include "uikit/notification_service.h"

// How many levels of a node of the mastery tree the player has learned.
struct PlayerMastery {
    int32_t Id = 0, Level = 0;
    DESCRIBE(PlayerMastery, (Id, Key("mastery_id")), (Level, Key("level")))
};
// How many levels of a node of the ascension tree the player has learned.
struct PlayerAscension {
    int32_t Id = 0, Level = 0;
    DESCRIBE(PlayerAscension, (Id, Key("ascension_id")), (Level, Key("level")))
};

struct PlayerMasteryCollection : BasePlayerComponent {
    int32_t MasteryPoint = 0, AscensionPoint = 0;                 // not spent yet
    engine::Dictionary<int32_t, PlayerMastery> MasteryOwned;      // learned nodes of the mastery tree, by id
    engine::Dictionary<int32_t, PlayerAscension> AscensionOwned;  // learned nodes of the ascension tree, by id
    DESCRIBE(PlayerMasteryCollection, (MasteryPoint, Key("mastery_point")), (MasteryOwned, Key("mastery_owned")),
        (AscensionPoint, Key("ascension_point")), (AscensionOwned, Key("ascension_owned")))
};

// A tree that is paid for with points, which the heroes' levels bring. A reset, for gems, gives all of them back.
class PointTree : public TalentTree {
public:
    static constexpr int RESET_COST = 50;  // gems

    virtual int32_t& Points() = 0;  // the points that are left to spend
    virtual ResultCode Reset() = 0;
    virtual bool CanReset() = 0;        // whether any node has been learned
    virtual void Earn(int points) = 0;  // adds points to spend
    virtual const EffectList& GetAllActiveEffects() const = 0;
    BigNumber GetBalance() override { return BigNumber(UnitType::normal, Points()); }
};

// What the heroes have learned, in two trees: levels up to 100 pay for mastery, those beyond it for ascension.
class MasteryService final : public PlayerServiceOf<PlayerMasteryCollection> {
public:
    MasteryService();
    ~MasteryService() override;
    void Initialize() override;
    void UpdatePlayerCollection() override;
    PointTree& Mastery();
    PointTree& Ascension();

protected:
    void FillNewRecord(PlayerMasteryCollection& record) override;
    void MendRecord(PlayerMasteryCollection& record) override;

private:
    struct TreeSettings;
    template <class Node>
    class Tree;
    void ReloadEffects();
    const MasteryConfigData* _config = nullptr;
    std::unique_ptr<Tree<PlayerMastery>> _mastery;
    std::unique_ptr<Tree<PlayerAscension>> _ascension;
};
