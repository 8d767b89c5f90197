#pragma once
// Levels and copies of weapons, armour, skills and pets. Copies of a thing pay for its levels; at the last level, five copies are fused
// into one of the next thing. This class changes the player's record and returns the changes. The calling service saves, and updates
// bonuses, messages, red dots and toasts.
//
//   _ladder.SetUp({ResourceType::pet, LogicCode::PET_ALREADY_MAX_LEVEL, config.GetAllPetId(), prices, rarities},
//                 [this]() -> auto& { return GetRecord().PetOwned; }, &PlayerPet::PetType);
//
// A thing that is owned but unknown to the tables stays in the record and is ignored.
#include <functional>
#include <vector>

#include "economy/result_code_with_rewards.h"
#include "foundation/rarity_enum.h"

namespace CollectibleConstant {
inline constexpr int LEVEL_DEFAULT = 1;
inline constexpr int MAX_LEVEL = 100;
inline constexpr int COPIES_PER_FUSION = 5;
inline constexpr int NONE = -1;
}  // namespace CollectibleConstant

// A thing whose level rose.
struct EnhanceMessage {
    ResourceItem EnhancedItem;
    int LevelBefore = 0, LevelAfter = 0;
};

// What EnhanceAll has done.
struct EnhanceAllResult {
    std::vector<ResourceItem> fused;  // the things made by fusing, and how many of each
    std::vector<EnhanceMessage> enhanced;
    bool IsChanged() const { return !fused.empty() || !enhanced.empty(); }
    void ShowFusedItems() const;  // opens the page that lists fused things and raised levels, if anything was fused
};

// The player's level and copies of one thing.
struct CollectibleState {
    int id = CollectibleConstant::NONE;
    RarityEnum rarity = RarityEnum::none;
    bool isOwned = false;
    int level = CollectibleConstant::LEVEL_DEFAULT;
    int copies = 0, copiesNeeded = 0;  // copiesNeeded: to reach the next level
    bool isMaxLevel = false, canEnhance = false, canFuse = false;
};

// Describes a kind of things, such as all pets, to CollectibleLadder.
struct CollectibleKind {
    ResourceType type{};                           // the type of these things in rewards
    LogicCode alreadyMaxLevel{};                   // returned by EnhanceOne at the last level
    std::vector<int> ids;                          // of every thing of the kind
    std::function<int(int level)> copiesForLevel;  // the copies needed to reach `level` from the level before
    std::function<RarityEnum(int id)> rarityOf;
};

// The levels and copies of all things of one kind, such as the player's pets.
class CollectibleLadder {
public:
    // `owned` returns the player's things in the current record, by their ids. `id` is the member in which a thing keeps its id.
    template <class Owned, class Thing>
    void SetUp(CollectibleKind kind, Owned owned, int32_t Thing::*id) {
        _findCopies = [owned, id](int thingId, bool add) -> Copies {
            auto& things = owned();
            Thing* thing = things.Find(thingId);
            if (!thing && add) {
                thing = &things[thingId];
                thing->*id = thingId;
                thing->Level = CollectibleConstant::LEVEL_DEFAULT;
            }
            return thing ? Copies{&thing->Number, &thing->Level} : Copies{};
        };
        _getOwnedIds = [owned] {
            std::vector<int> ids;
            for (const auto& [thingId, thing] : owned()) ids.push_back(thingId);
            return ids;
        };
        SetKind(std::move(kind));
    }

    // ---- reading the state
    const std::vector<int>& GetAll() const { return _kind.ids; }  // all ids of the tables, in ascending order
    bool IsKnown(int id) const;                                   // whether the tables have a thing with this id
    bool IsOwned(int id) const { return Find(id).number; }
    int GetLevel(int id) const;                                                       // 1 when it is not owned
    int GetCopies(int id) const;                                                      // 0 when it is not owned
    int GetCopiesNeeded(int level) const { return _kind.copiesForLevel(level + 1); }  // to rise from `level` to the next one
    RarityEnum GetRarity(int id) const { return _kind.rarityOf(id); }
    CollectibleState GetState(int id) const;
    std::vector<int> GetOwned() const;                   // in the order in which the player got them
    std::vector<int> GetHighestOwned(int number) const;  // highest id first
    int GetFirstOwned() const;                           // the lowest id; -1 when there is none
    bool IsMaxLevel(int id) const { return GetLevel(id) >= CollectibleConstant::MAX_LEVEL; }
    bool CanEnhance(int id) const;
    bool CanFuse(int id) const { return CheckFuse(id).IsSuccess(); }
    bool CanEnhanceAll() const;  // whether anything at all can be raised or fused
    bool IsCheating() const;     // whether a level or a number of copies is higher than play can bring

    // ---- changing the state
    enum class Earned { Nothing, Copies, New };  // Copies: of a thing that the player owned already
    Earned Earn(int id, int number);             // returns Nothing when number is below 1 or the tables lack the id
    ResultCode EnhanceOne(int id);               // raises the thing by one level
    ResultCodeWithReward FuseCopies(int id);     // turns every five copies into one of the next thing; the rest stays
    EnhanceAllResult EnhanceAll();               // raises and fuses all things, also those made on the way

private:
    struct Copies {
        int32_t *number = nullptr, *level = nullptr;  // the thing's copies and level in the player's record; null if he does not own it
    };
    void SetKind(CollectibleKind kind);
    Copies Find(int id) const { return IsKnown(id) ? _findCopies(id, false) : Copies(); }
    ResultCode CheckFuse(int id) const;
    void Add(int id, int number);

    CollectibleKind _kind;
    // Finds a thing in the player's record. With `add`, a thing that is not there yet is added.
    std::function<Copies(int id, bool add)> _findCopies;
    std::function<std::vector<int>()> _getOwnedIds;
};
