#include "heroes/collectible/socketed_collection.h"

#include "analytics/tool_tracking_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "heroes/collectible/collectible_config.h"
#include "heroes/collectible/copies_message.h"

// Updates the red dot of this place, which may also hide it.
static void PushRedDot(NotificationType place) { Singleton::Of<NotificationService>().PushNotification(place); }

void SocketedCollection::RegisterRedDots() {
    auto& dots = Singleton::Of<NotificationService>();
    // Shows no dot before the first socket is unlocked, because the page on which things are enhanced is locked until then.
    dots.SetTest(_signals.canEnhance, [this] { return Dot(_sockets.IsOpen(1) && CanEnhanceAll()); });
    for (int slot = 1; slot <= _sockets.Count(); ++slot)
        dots.SetTest(RedDotOf(_signals.firstSlotRedDot, slot), [this, slot] { return Dot(CanFillSlot(slot)); });
}

bool SocketedCollection::CanFillSlot(int slot) const {
    return _sockets.GetIdInSlot(slot) == CollectibleConstant::NONE && _sockets.IsOpen(slot) &&
           std::ranges::any_of(_ladder.GetOwned(), [this](int id) { return !_sockets.IsEquipped(id); });
}

void SocketedCollection::UpdateSocketDots() {
    for (int slot = 1; slot <= _sockets.Count(); ++slot) PushRedDot(RedDotOf(_signals.firstSlotRedDot, slot));
}

void SocketedCollection::OnNewRecord() {
    _sockets.RepairSockets();
    Rebuild();
    RegisterRedDots();
}

void SocketedCollection::Rebuild() {
    _ownedEffects.clear();
    for (const int id : _ladder.GetOwned()) std::ranges::copy(GetOwnedEffect(id, _ladder.GetLevel(id)), std::back_inserter(_ownedEffects));
}

Stats SocketedCollection::GetSingleOwnedEffectByStats(int id, int level) const {
    return CollectibleConfig::ToStats(GetOwnedEffect(id, level < 0 ? _ladder.GetLevel(id) : level));
}

Stats SocketedCollection::GetTotalOwnedEffectByStats() const {
    Stats total;
    for (const int id : _ladder.GetOwned()) CollectibleConfig::AddStats(total, GetSingleOwnedEffectByStats(id));
    return total;
}

// ---------------------------------------------------------------- copies and levels

void SocketedCollection::OnEarn(int id, int number) {
    const auto earned = _ladder.Earn(id, number);
    if (earned == CollectibleLadder::Earned::Nothing) return;
    Rebuild();
    Save();
    if (earned == CollectibleLadder::Earned::New) {
        Pub(this, _signals.newOwned, id);
        ToolTrackingService::TrackingItemUnlock(engine::EnumName(_signals.type), id);
        UpdateSocketDots();
    }
    Pub(this, CopiesMessage::Earned);
    PushRedDot(_signals.canEnhance);
    PushRedDot(_signals.type == ResourceType::pet ? NotificationType::item_linking_pet : NotificationType::item_linking_skill);
}

void SocketedCollection::OnEnhancedOrFused(MessageId message) {
    Rebuild();
    Save();
    Pub(this, message);
    UpdateSocketDots();  // fusing may have made a thing that can be put into a free socket
    PushRedDot(_signals.canEnhance);
    PushRedDot(_signals.type == ResourceType::pet ? NotificationType::item_linking_pet : NotificationType::item_linking_skill);
}

void SocketedCollection::EnhanceOne(int id) {
    const ResultCode result = _ladder.EnhanceOne(id);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    OnEnhancedOrFused(_signals.enhanced);
}

EnhanceAllResult SocketedCollection::EnhanceAll() {
    EnhanceAllResult result = _ladder.EnhanceAll();
    if (result.IsChanged()) OnEnhancedOrFused(_signals.enhanced);
    return result;
}

ResultCodeWithReward SocketedCollection::FuseCopies(int id) {
    const ResultCodeWithReward result = _ladder.FuseCopies(id);
    if (result.IsSuccess()) OnEnhancedOrFused(_signals.fused);
    return result;
}

// ---------------------------------------------------------------- sockets

ResultCode SocketedCollection::SaveAndPublish(const SocketResult& result) {
    if (!result.IsSuccess() || result.changes.empty()) return result;
    Save();
    for (const SocketChange& change : result.changes) PublishSocketChange(change);
    UpdateSocketDots();  // a free socket has a dot only while there is a thing that is not equipped
    return result;
}

ResultCode SocketedCollection::SavePlayersChoice(const SocketResult& result) {
    SaveAndPublish(result);
    for (const SocketChange& change : result.changes) TrackEquippedItem(change.now, change.slot);
    return result;
}

void SocketedCollection::TrackEquippedItem(int id, int slot) const {
    ToolTrackingService::TrackingItemEquip(engine::EnumName(_signals.type), id, _ladder.GetLevel(id), slot);
}

void SocketedCollection::QuickEquip() {
    SaveAndPublish(_sockets.EquipHighest());
    if (!_signals.recordsQuickEquip) return;
    for (const auto& [slot, id] : _sockets.GetSlots())
        if (id != CollectibleConstant::NONE) TrackEquippedItem(id, slot);
}

ResultCode SocketedCollection::Equip(int id, int slot) { return SavePlayersChoice(_sockets.Equip(id, slot)); }
ResultCode SocketedCollection::TryQuickEquip(int id) { return SavePlayersChoice(_sockets.QuickEquip(id)); }
