#include "heroes/collectible/collectible_sockets.h"

#include "foundation/singleton.h"
#include "uikit/unlock_feature_service.h"

using CollectibleConstant::NONE;

FeatureType CollectibleSockets::GetFeature(int slot) const {
    if (slot < 1 || slot > _kind.count) return FeatureType::none;
    return static_cast<FeatureType>(static_cast<int>(_kind.firstFeature) + slot - 1);
}

bool CollectibleSockets::IsOpen(int slot) const {
    const FeatureType feature = GetFeature(slot);
    return feature != FeatureType::none && Singleton::Of<UnlockFeatureService>().IsUnlocked(feature);
}

int CollectibleSockets::GetIdInSlot(int slot) const {
    const int32_t* seat = _idInSlot(slot);
    return seat && _ownedThings->IsOwned(*seat) ? *seat : NONE;
}

int CollectibleSockets::GetSlotOf(int id) const {
    for (int slot = 1; slot <= _kind.count; ++slot)
        if (id != NONE && GetIdInSlot(slot) == id) return slot;
    return NONE;
}

bool CollectibleSockets::IsAnyEquipped() const {
    for (int slot = 1; slot <= _kind.count; ++slot)
        if (GetIdInSlot(slot) != NONE) return true;
    return false;
}

std::map<int, int> CollectibleSockets::GetSlots() const {
    std::map<int, int> slots;
    for (int slot = 1; slot <= _kind.count; ++slot) slots[slot] = GetIdInSlot(slot);
    return slots;
}

void CollectibleSockets::Put(int slot, int id, std::vector<SocketChange>& changes) {
    int32_t* seat = _idInSlot(slot);
    const int before = GetIdInSlot(slot);
    if (!seat || before == id) return;
    *seat = id;
    changes.push_back({slot, before, id});
}

ResultCode CollectibleSockets::CheckEquip(int id) const {
    if (!_ownedThings->IsOwned(id)) return _kind.notOwned;
    if (IsEquipped(id)) return _kind.alreadyEquipped;
    return LogicCode::SUCCESS;
}

SocketResult CollectibleSockets::Equip(int id, int slot) {
    if (const ResultCode check = CheckEquip(id); !check.IsSuccess()) return static_cast<LogicCode>(check.LogicCode);
    if (!IsOpen(slot)) return _kind.notUnlocked;
    std::vector<SocketChange> changes;
    Put(slot, id, changes);
    return SocketResult(std::move(changes));
}

SocketResult CollectibleSockets::QuickEquip(int id) {
    if (const ResultCode check = CheckEquip(id); !check.IsSuccess()) return static_cast<LogicCode>(check.LogicCode);
    for (int slot = 1; slot <= _kind.count; ++slot)
        if (GetIdInSlot(slot) == NONE && IsOpen(slot)) return Equip(id, slot);
    return LogicCode::FAILED;
}

SocketResult CollectibleSockets::UnEquip(int id) {
    std::vector<SocketChange> changes;
    if (const int slot = GetSlotOf(id); slot != NONE) Put(slot, NONE, changes);
    return SocketResult(std::move(changes));
}

SocketResult CollectibleSockets::EquipHighest() {
    std::vector<int> open;
    for (int slot = 1; slot <= _kind.count; ++slot)
        if (IsOpen(slot)) open.push_back(slot);
    const std::vector<int> best = _ownedThings->GetHighestOwned(static_cast<int>(open.size()));
    std::map<int, int> wanted;
    for (size_t i = 0; i < best.size(); ++i) wanted[open[i]] = best[i];
    std::vector<SocketChange> changes;
    for (int slot = 1; slot <= _kind.count; ++slot) Put(slot, wanted.contains(slot) ? wanted[slot] : NONE, changes);
    return SocketResult(std::move(changes));
}
