#include "heroes/gear/gear_service.h"

#include "analytics/tool_tracking_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "heroes/collectible/copies_message.h"
#include "uikit/notification_service.h"

using GearConstant::EQUIP_NONE;

namespace {

constexpr std::array TYPES = {GearType::weapon, GearType::armor};

// What differs between weapons and armour.
struct Kind {
    ResourceType resource;
    MessageId equipped, enhanced, fused;  // the messages that are published after each of these changes
    NotificationType redDot;
};
const Kind& KindOf(GearType type) {
    using enum MessageId;
    static constexpr Kind kinds[] = {
        {ResourceType::gear_weapon, gear_weapon_equipped, gear_weapon_enhanced, gear_weapon_fused, NotificationType::weapon},
        {ResourceType::gear_armor, gear_armor_equipped, gear_armor_enhanced, gear_armor_fused, NotificationType::armor}};
    return kinds[static_cast<size_t>(type)];
}

// Updates the red dot of this place, which may also hide it.
void PushRedDot(NotificationType place) { Singleton::Of<NotificationService>().PushNotification(place); }

}  // namespace

GearService::GearService() : PlayerServiceOf("player_gears") {}

void GearService::Initialize() {
    _config = &Gear::GearConfigData::Load();
    for (const GearType type : TYPES)
        _byType[static_cast<size_t>(type)].ladder.SetUp(
            {KindOf(type).resource, LogicCode::FAILED, _config->GetAllId(type),
                [this](int level) { return _config->GetFragmentRequireOfLevel(level); },
                [this, type](int id) { return _config->GetRarity(type, id); }},
            [this, type]() -> auto& { return type == GearType::weapon ? GetRecord().WeaponOwned : GetRecord().ArmorOwned; },
            &PlayerGear::GearType);
    UpdatePlayerCollection();
}

void GearService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    RekeyById(GetRecord().WeaponOwned, &PlayerGear::GearType);
    RekeyById(GetRecord().ArmorOwned, &PlayerGear::GearType);
    Rebuild();
}

// ---------------------------------------------------------------- reading the state

int GearService::GetEquipped(GearType type) {
    const int id = Equipped(type);
    return Ladder(type).IsOwned(id) ? id : EQUIP_NONE;
}

// Finds the strongest owned piece, by the first effect that it has when worn. Among equal ones, the piece that the player got first is
// kept.
void GearService::ChooseBest(GearType type) {
    int& best = _byType[static_cast<size_t>(type)].best = EQUIP_NONE;
    float most = 0;
    for (const int id : Ladder(type).GetOwned()) {
        const auto worn = _config->GetEquipEffect(type, id, Ladder(type).GetLevel(id));
        if (worn.empty() || (best != EQUIP_NONE && worn[0].effectValue <= most)) continue;
        best = id;
        most = worn[0].effectValue;
    }
}

void GearService::Rebuild() {
    const auto add = [this](const std::vector<EffectData>& more) { _effects.insert(_effects.end(), more.begin(), more.end()); };
    _effects.clear();
    for (const GearType type : TYPES)
        for (const int id : Ladder(type).GetOwned()) add(_config->GetOwnedEffect(type, id, Ladder(type).GetLevel(id)));
    for (const GearType type : TYPES) {
        if (const int id = GetEquipped(type); id != EQUIP_NONE) add(_config->GetEquipEffect(type, id, Ladder(type).GetLevel(id)));
        ChooseBest(type);
    }
}

Stats GearService::GetOwnedEffectByStats(GearType type, int id, int level) const {
    return CollectibleConfig::ToStats(_config->GetOwnedEffect(type, id, GivenOrOwnLevel(type, id, level)));
}

Stats GearService::GetEquipEffectByStats(GearType type, int id, int level) const {
    return CollectibleConfig::ToStats(_config->GetEquipEffect(type, id, GivenOrOwnLevel(type, id, level)));
}

Stats GearService::GetTotalOwnedEffectByStats(GearType type) const {
    Stats total;
    for (const int id : Ladder(type).GetOwned()) CollectibleConfig::AddStats(total, GetOwnedEffectByStats(type, id));
    return total;
}

// ---------------------------------------------------------------- changing the state

void GearService::OnEarn(GearType type, int id, int number) {
    const auto earned = _byType[static_cast<size_t>(type)].ladder.Earn(id, number);
    if (earned == CollectibleLadder::Earned::Nothing) return;
    Rebuild();
    SavePlayerCollection();
    if (earned == CollectibleLadder::Earned::New) {
        Pub(this, MessageId::gear_new_owned, id);
        ToolTrackingService::TrackingItemUnlock(engine::EnumName(KindOf(type).resource), id);
    }
    Pub(this, CopiesMessage::Earned);
    UpdateRedDots(type);
}

void GearService::OnEnhancedOrFused(GearType type, MessageId message) {
    Rebuild();
    SavePlayerCollection();
    Pub(this, message);
    UpdateRedDots(type);
}

void GearService::UpdateRedDots(GearType type) {
    PushRedDot(KindOf(type).redDot);
    if (type == GearType::weapon) PushRedDot(NotificationType::item_linking_weapon);  // sets are made of weapons, not of armour
}

void GearService::EnhanceOne(GearType type, int id) {
    const ResultCode result = _byType[static_cast<size_t>(type)].ladder.EnhanceOne(id);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    OnEnhancedOrFused(type, KindOf(type).enhanced);
}

EnhanceAllResult GearService::EnhanceAll(GearType type) {
    EnhanceAllResult result = _byType[static_cast<size_t>(type)].ladder.EnhanceAll();
    if (result.IsChanged()) OnEnhancedOrFused(type, KindOf(type).enhanced);
    return result;
}

ResultCodeWithReward GearService::FuseCopies(GearType type, int id) {
    const ResultCodeWithReward result = _byType[static_cast<size_t>(type)].ladder.FuseCopies(id);
    if (result.IsSuccess()) OnEnhancedOrFused(type, KindOf(type).fused);
    return result;
}

void GearService::Equip(GearType type, int id) {
    if (!Ladder(type).IsOwned(id)) return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::GEAR_NOT_OWNED_YET));
    Equipped(type) = id;
    Rebuild();
    SavePlayerCollection();
    Pub(this, MessageId::gear_equipped_change);
    Pub(this, KindOf(type).equipped, id);
    PushRedDot(KindOf(type).redDot);
    ToolTrackingService::TrackingItemEquip(engine::EnumName(KindOf(type).resource), id, Ladder(type).GetLevel(id), 0);
}

void GearService::QuickEquip(GearType type) {
    if (GetBest(type) != EQUIP_NONE) Equip(type, GetBest(type));
}
