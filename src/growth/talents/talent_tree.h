#pragma once
#include <algorithm>

#include "economy/effect_service.h"
#include "foundation/result_code.h"
#include "playerdata/rekey_by_id.h"

// The effect of a talent, and how it grows with the talent's level.
struct MasteryBuffDetailCsv {
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0, enhanceEffectValue = 0;  // at level 1, and for each level more
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData(int level) const;
    DESCRIBE(MasteryBuffDetailCsv, effectType, effectValue, enhanceEffectValue, effectCalculation, effectTarget, effectTargetId)
};

// A node, and the level that it must have before another node can be learned.
struct MasteryBuffIdRequire {
    int32_t requireBuffId = 0, requireBuffIdLevel = 0;
    DESCRIBE(MasteryBuffIdRequire, requireBuffId, requireBuffIdLevel)
};

// A node of a talent tree: its row on the board, its highest level, what each level takes, and which nodes have to be learned before it.
struct TalentNode : MasteryBuffDetailCsv {
    int32_t id = 0;
    int32_t levelMax = 0;          // -1: without a limit
    int32_t horizontalLine = 0;    // nodes with the same number stand in one row
    int32_t cost = 0, costUp = 0;  // the cost of level 1, and how much more each further level costs
    int32_t time = 0, timeUp = 0;  // the seconds that level 1 takes, and how many more each further level takes
    std::vector<MasteryBuffIdRequire> buffIdRequires;

    bool IsEndless() const { return levelMax < 0; }
    BigNumber GetCost(int level) const { return BigNumber(UnitType::normal, cost + costUp * (level - 1)); }
    int GetLevelUpSeconds(int level) const { return time + timeUp * (level - 1); }
    DESCRIBE(TalentNode, id, levelMax, horizontalLine, cost, costUp, time, timeUp, buffIdRequires)
};

namespace Mastery {
struct MasteryConfigData {
    std::vector<TalentNode> mastery, ascension;
    DESCRIBE(MasteryConfigData, mastery, ascension)
};
}  // namespace Mastery
using Mastery::MasteryConfigData;

namespace Research {
struct ResearchConfigData {
    std::vector<TalentNode> research;
    // costPerMinute: gems for each minute of research that the player skips. timeWatchAdsPerDay: how many ads a day may shorten research.
    int32_t costPerMinute = 1, timeWatchAdsPerDay = 0, minutesReduceByWatchAd = 0;
    DESCRIBE(ResearchConfigData, research, costPerMinute, timeWatchAdsPerDay, minutesReduceByWatchAd)
};
}  // namespace Research
using Research::ResearchConfigData;

// The rules that all trees of talents share. The derived class says where levels are saved, what pays for them and how long learning takes.
// A node that the table does not know counts as closed and full.
class TalentTree {
public:
    virtual ~TalentTree() = default;
    virtual const std::vector<TalentNode>& Nodes() const = 0;
    virtual int GetLevel(int id) = 0;
    virtual BigNumber GetBalance() = 0;                  // the player's amount of the currency that pays for levels
    virtual int GetLearningId() { return -1; }           // the node being learned, which blocks all others; -1: none
    virtual int GetLevelUpSeconds(int id) { return 0; }  // seconds that the next level takes
    virtual ResultCode Learn(int id) = 0;                // learns the next level, or begins to

    bool IsBusy() { return GetLearningId() != -1; }
    const TalentNode* Find(int id) const;
    bool IsUnlocked(int id);  // whether the nodes before it have the levels that it requires
    bool IsMaxLevel(int id);
    BigNumber GetCost(int id);  // the cost of the next level
    bool CanPay(int id) { return GetCost(id) <= GetBalance(); }
    // Whether the next level can be learned now. A level that takes neither a price nor time never can.
    bool CanLearn(int id) {
        return !IsBusy() && IsUnlocked(id) && !IsMaxLevel(id) && CanPay(id) &&
               (GetCost(id).IsGreaterThanZero() || GetLevelUpSeconds(id) > 0);
    }
    bool CanLearnAny();
    // The node at which the board opens: an open node that is not full, if possible one whose next level can be paid. Among these, nodes with a
    // maximum level go before nodes without one, and of the latter the one with the lowest level is chosen.
    int GetFirstNodeToLearn();
    EffectList GetEffects();                         // the effects of all learned levels
    void Track(std::string_view eventName, int id);  // notes the level of a node in the record of a play test
};

// Repairs the entries of a loaded record: files them by their ids, and brings their levels into a range that cannot overflow.
template <class Entry>
void MendLevels(engine::Dictionary<int32_t, Entry>& owned) {
    RekeyById(owned, &Entry::Id);
    for (auto& [id, entry] : owned) entry.Level = std::clamp(entry.Level, 0, 1'000'000);
}
