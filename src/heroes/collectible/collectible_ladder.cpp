#include "heroes/collectible/collectible_ladder.h"

#include <algorithm>
#include <limits>

#include "foundation/ui/ui_service.h"

using namespace CollectibleConstant;

void EnhanceAllResult::ShowFusedItems() const {
    if (fused.empty()) return;
    UIService::ShowFuseEnhanceModal(enhanced.empty() ? Args{fused, false} : Args{fused, true, enhanced});
}

void CollectibleLadder::SetKind(CollectibleKind kind) {
    _kind = std::move(kind);
    std::ranges::sort(_kind.ids);
}

// ---------------------------------------------------------------- reading the state

bool CollectibleLadder::IsKnown(int id) const { return std::ranges::binary_search(_kind.ids, id); }

int CollectibleLadder::GetLevel(int id) const {
    const Copies thing = Find(id);
    return thing.level ? *thing.level : LEVEL_DEFAULT;
}

int CollectibleLadder::GetCopies(int id) const {
    const Copies thing = Find(id);
    return thing.number ? *thing.number : 0;
}

CollectibleState CollectibleLadder::GetState(int id) const {
    const int level = GetLevel(id);
    return {id, GetRarity(id), IsOwned(id), level, GetCopies(id), GetCopiesNeeded(level), level >= MAX_LEVEL, CanEnhance(id), CanFuse(id)};
}

std::vector<int> CollectibleLadder::GetOwned() const {
    std::vector<int> ids = _getOwnedIds();
    std::erase_if(ids, [this](int id) { return !IsKnown(id); });
    return ids;
}

std::vector<int> CollectibleLadder::GetHighestOwned(int number) const {
    std::vector<int> ids = GetOwned();
    std::ranges::sort(ids, std::greater());
    ids.resize(std::min(ids.size(), static_cast<size_t>(std::max(number, 0))));
    return ids;
}

int CollectibleLadder::GetFirstOwned() const {
    const std::vector<int> ids = GetOwned();
    return ids.empty() ? NONE : std::ranges::min(ids);
}

bool CollectibleLadder::CanEnhance(int id) const {
    const Copies thing = Find(id);
    return thing.level && *thing.level < MAX_LEVEL && *thing.number >= GetCopiesNeeded(*thing.level);
}

bool CollectibleLadder::CanEnhanceAll() const {
    return std::ranges::any_of(GetOwned(), [this](int id) { return CanEnhance(id) || CanFuse(id); });
}

bool CollectibleLadder::IsCheating() const {
    constexpr int MOST_COPIES = 400;  // more copies than this of an exotic thing at the last level count as cheating
    return std::ranges::any_of(GetOwned(), [this](int id) {
        const int level = GetLevel(id);
        return level > MAX_LEVEL || (level == MAX_LEVEL && GetCopies(id) > MOST_COPIES && GetRarity(id) == RarityEnum::exotic);
    });
}

// ---------------------------------------------------------------- changing the state

void CollectibleLadder::Add(int id, int number) {
    int32_t& copies = *_findCopies(id, true).number;
    copies = static_cast<int32_t>(std::min<int64_t>(int64_t{copies} + number, std::numeric_limits<int32_t>::max()));
}

CollectibleLadder::Earned CollectibleLadder::Earn(int id, int number) {
    if (number <= 0 || !IsKnown(id)) return Earned::Nothing;
    const bool isNew = !IsOwned(id);
    Add(id, number);
    return isNew ? Earned::New : Earned::Copies;
}

ResultCode CollectibleLadder::EnhanceOne(int id) {
    if (IsMaxLevel(id)) return _kind.alreadyMaxLevel;
    if (!CanEnhance(id)) return LogicCode::NOT_ENOUGH_RESOURCES;
    const Copies thing = Find(id);
    *thing.number -= GetCopiesNeeded(*thing.level);
    ++*thing.level;
    return LogicCode::SUCCESS;
}

ResultCode CollectibleLadder::CheckFuse(int id) const {
    if (!IsMaxLevel(id)) return LogicCode::FUSE_ITEM_NOT_GET_MAX_LEVEL_YET;
    if (GetCopies(id) < COPIES_PER_FUSION) return LogicCode::FUSE_ITEM_NOT_HAVE_ENOUGH_FRAGMENT;
    if (!IsKnown(id + 1)) return LogicCode::FUSE_ITEM_IS_MAX_ITEM;
    return LogicCode::SUCCESS;
}

ResultCodeWithReward CollectibleLadder::FuseCopies(int id) {
    ResultCodeWithReward result;
    if (const ResultCode check = CheckFuse(id); !check.IsSuccess()) return result.WithLogicCode(check.LogicCode, {});
    int32_t& copies = *Find(id).number;
    const int made = copies / COPIES_PER_FUSION;
    copies %= COPIES_PER_FUSION;
    Add(id + 1, made);
    return result.WithLogicCode(0, ResourceItem(_kind.type, id + 1, made));
}

EnhanceAllResult CollectibleLadder::EnhanceAll() {
    EnhanceAllResult result;
    for (const int id : _kind.ids) {  // in ascending order, so that copies made by fusing are spent in the same run
        if (!IsOwned(id)) continue;
        const int before = GetLevel(id);
        while (EnhanceOne(id).IsSuccess()) {}
        if (const int after = GetLevel(id); after > before) result.enhanced.push_back({ResourceItem(_kind.type, id, 1), before, after});
        if (const auto fused = FuseCopies(id); fused.IsSuccess()) result.fused.push_back(*fused.Reward);
    }
    return result;
}
