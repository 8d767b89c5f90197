#include "growth/traits/trait_service.h"

#include <algorithm>
#include <cmath>

#include "analytics/analytics.h"
#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "foundation/load_resource_service.h"

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static bool IsAtLeastTierS(const PlayerTrait& trait) { return trait.TraitRarity <= TraitRarity::S; }

// ---------------------------------------------------------------- the record

engine::Value TraitSlot::Save() const { return has_value() ? engine::ToValue(**this) : engine::Value(); }

bool TraitSlot::Load(const engine::Value& from) {
    reset();
    if (from.IsNull()) return true;
    bool isWhole = true;
    engine::LoadValue(
        engine::TypeOf<PlayerTrait>(), &emplace(), from, engine::Store::Device, [&isWhole](const std::string&) { isWhole = false; });
    return isWhole;
}

const PlayerTrait* PlayerTraitCollection::GetTraitInSlot(int slot) const {
    const TraitSlot* stand = TraitSlots.Find(slot);
    return stand && *stand ? &**stand : nullptr;
}

int PlayerTraitCollection::GetNumberOfTraitLocked() const {
    return static_cast<int>(std::count_if(
        TraitSlots.begin().at, TraitSlots.end().at, [](const auto& stand) { return stand->second && stand->second->TraitLocked; }));
}

bool PlayerTraitCollection::HasFullTrait() const {
    for (const auto& [slot, stand] : TraitSlots)
        if (!stand) return false;
    return true;
}

void PlayerTraitCollection::SetNewTraits(const std::vector<PlayerTrait>& traits) {
    NewTraitSlots.clear();
    for (const PlayerTrait& trait : traits) NewTraitSlots[trait.Slot] = trait;
}

bool PlayerTraitCollection::ChangeLockTraitStatus(int slot) {
    TraitSlot* stand = TraitSlots.Find(slot);
    return stand && *stand && ((*stand)->TraitLocked = !(*stand)->TraitLocked);
}

void PlayerTraitCollection::UpdateTraits() {
    for (const auto& [slot, trait] : NewTraitSlots) {
        TraitSlots[slot].emplace(trait);
        TraitSlots[slot]->IsNew = false;
    }
    NewTraitSlots.clear();
}

// ---------------------------------------------------------------- loading the record

TraitService::TraitService() : PlayerServiceOf("player_traits") {}

void TraitService::Initialize() {
    _traitConfigData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Trait::TraitConfigData>();
    CreateOrLoadPlayerCollection();
    UpgradeOldUser();
    ReloadEffects();
    Listen(MessageId::money_earn, [](const Message& m) {
        const MoneyType type = m.As<MoneyMessage>().type;
        if (type == TraitConstant::TRAIT_MONEY_TYPE || type == MoneyType::trait_orb) PushNotification();
    });
}

void TraitService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    UpgradeOldUser();
    ReloadEffects();
}

void TraitService::MendRecord(PlayerTraitCollection& record) {
    const auto isOnTheTable = [](int slot) { return slot >= 1 && slot <= TraitConstant::TRAIT_SLOT_MAX; };
    const auto isKnown = [](const PlayerTrait& trait) {
        return std::isfinite(trait.Value) && !engine::EnumName(trait.TraitRarity).empty() && !engine::EnumName(trait.TraitSynergy).empty();
    };
    engine::Dictionary<int32_t, PlayerTrait> masks;
    for (const auto& [slot, stand] : record.TraitSlots)
        if (stand) masks[slot] = *stand;
    for (auto* slots : {&masks, &record.NewTraitSlots}) RekeyById(*slots, &PlayerTrait::Slot);
    engine::Dictionary<int32_t, TraitSlot> stands;
    for (int slot = 1; slot <= TraitConstant::TRAIT_SLOT_MAX; ++slot) {
        const PlayerTrait* trait = masks.Find(slot);
        if (!trait || !isKnown(*trait)) stands[slot].reset();
        else stands[slot].emplace(*trait);
    }
    record.TraitSlots = std::move(stands);
    std::vector<PlayerTrait> waiting;
    for (auto& [slot, trait] : record.NewTraitSlots)
        if (isOnTheTable(slot) && isKnown(trait)) waiting.push_back(trait);
    record.SetNewTraits(waiting);
    record.TraitLevel = std::max(1, record.TraitLevel);
    record.TraitProgress = std::max(0, record.TraitProgress);
}

void TraitService::UpgradeOldUser() {
    PlayerTraitCollection& record = GetRecord();
    if (!record.HasFullTrait() || record.TraitLevel >= _traitConfigData->oldUserLevel) return;
    LogHelper::Log("Update Trait For Old User");
    record.TraitProgress = 0;
    record.TraitLevel = _traitConfigData->oldUserLevel;
    for (auto& [slot, stand] : record.TraitSlots)
        if (const TraitBuffDetailCsv* detail = _traitConfigData->GetTraitBuffDetail(stand->ID, stand->TraitRarity))
            stand->Value = detail->maxEffectValue;
    SavePlayerCollection();
}

void TraitService::ReloadEffects() {
    _traitActiveEffects.clear();
    _traitSynergyEffects.clear();
    EffectData effect;
    for (const auto& [slot, stand] : GetRecord().TraitSlots)
        if (stand && _traitConfigData->TryGetEffectDataFromTrait(stand->ID, stand->TraitRarity, stand->Value, effect))
            _traitActiveEffects.push_back(effect);
    for (const auto& [synergy, count] : GetActiveTraitSynergy())
        for (const EffectData& together : _traitConfigData->GetActiveEffectDataFromSynergy(synergy, count))
            _traitSynergyEffects.push_back(together);
}

void TraitService::PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::trait); }

// ---------------------------------------------------------------- rolling

bool TraitService::CanChangeTrait() {
    return Money().IsHaveEnoughMoney(TraitConstant::TRAIT_MONEY_TYPE, TraitPointRequire()) &&
           Money().IsHaveEnoughMoney(MoneyType::trait_orb, TraitOrbRequire());
}

bool TraitService::TryRollNewTraits() {
    if (!CanChangeTrait()) return false;
    std::vector<PlayerTrait> traits;
    for (const auto& [slot, stand] : GetRecord().TraitSlots)
        if (HasOpenTraitSlot(slot) && !(stand && stand->TraitLocked)) traits.push_back(GetRandomTrait(slot));
    if (traits.empty()) return false;  // all masks are locked
    GetRecord().SetNewTraits(traits);

    Analytics::Parameters told;
    for (size_t i = 0; i < TraitConstant::TRAIT_SLOT_MAX; ++i)
        told.emplace_back("trait_" + std::to_string(i + 1), i < traits.size() ? traits[i].ID : -1);
    Analytics::Log("trait", told);

    const int orbs = TraitOrbRequire();
    Money().SubMoney(TraitConstant::TRAIT_MONEY_TYPE, BigNumber(UnitType::normal, TraitPointRequire()), SpendSource::trait_change);
    if (orbs > 0) Money().SubMoney(MoneyType::trait_orb, BigNumber(UnitType::normal, orbs), SpendSource::trait_change);
    UpdateProgress(TraitPointRequire());
    SavePlayerCollection();
    Pub(this, MessageId::trait_buff_change);
    PushNotification();
    return true;
}

PlayerTrait TraitService::GetRandomTrait(int slot) {
    engine::Random& chance = engine::Game::Current().GetRandom();
    PlayerTrait trait{.Slot = slot, .TraitLocked = false};
    if (!_traitConfigData->buffs.empty()) trait.ID = chance.Pick(_traitConfigData->buffs).id;
    trait.TraitRarity = CurrentTraitRarityRate().GetRandomTraitRarity();
    trait.TraitSynergy = static_cast<TraitSynergy>(chance.Range(0, static_cast<int>(engine::EnumMembers<TraitSynergy>().size())));
    if (const TraitBuffDetailCsv* detail = _traitConfigData->GetTraitBuffDetail(trait.ID, trait.TraitRarity))
        trait.Value = chance.Range(detail->minEffectValue, detail->maxEffectValue);
    ToolTrackingService::TrackEvent("trait_upgrade", {slot, GetTraitEffectData(trait).GetEffectName(), fmt::format("{:.2f}", trait.Value)});
    return trait;
}

void TraitService::UpdateTraits() {
    if (!HasNewTraits()) return LogHelper::LogError("Don't have any trait to update");
    GetRecord().UpdateTraits();
    ReloadEffects();
    SavePlayerCollection();
    Pub(this, MessageId::trait_buff_change);
    PushNotification();  // a locked mask may have been replaced, which makes the next roll cheaper
}

bool TraitService::HasTraitTierSUnlocked() {
    for (const auto& [slot, trait] : GetRecord().NewTraitSlots)
        if (IsAtLeastTierS(trait)) return true;
    return false;
}

bool TraitService::WouldLoseValuableTrait() {
    for (const auto& [slot, trait] : GetRecord().NewTraitSlots)
        if (const PlayerTrait* old = GetRecord().GetTraitInSlot(slot); old && (old->TraitLocked || IsAtLeastTierS(*old))) return true;
    return false;
}

// ---------------------------------------------------------------- the masks on the table

bool TraitService::IsHaveTrait() { return !GetShowTraits(false).empty(); }

std::map<int, PlayerTrait> TraitService::GetShowTraits(bool isShowNew) {
    std::map<int, PlayerTrait> traits;
    for (const auto& [slot, stand] : GetRecord().TraitSlots)
        if (stand) traits[slot] = *stand;
    if (!isShowNew) return traits;
    for (const auto& [slot, trait] : GetRecord().NewTraitSlots) {
        traits[slot] = trait;
        traits[slot].IsNew = true;
    }
    return traits;
}

void TraitService::ChangeLockTraitStatus(int slot) {
    if (slot < 1 || slot > TraitConstant::TRAIT_SLOT_MAX) return;
    GetRecord().ChangeLockTraitStatus(slot);
    SavePlayerCollection();
    Pub(this, MessageId::lock_unlock_trait);
    PushNotification();
}

std::map<TraitSynergy, int> TraitService::GetActiveTraitSynergy() {
    std::map<TraitSynergy, int> counts;
    for (const auto& [slot, trait] : GetShowTraits(false)) ++counts[trait.TraitSynergy];
    return counts;
}

EffectData TraitService::GetTraitEffectData(const PlayerTrait& trait) const {
    EffectData effect;
    _traitConfigData->TryGetEffectDataFromTrait(trait.ID, trait.TraitRarity, trait.Value, effect);
    return effect;
}

float TraitService::GetValuePercent(const PlayerTrait& trait) const {
    const TraitBuffDetailCsv* detail = _traitConfigData->GetTraitBuffDetail(trait.ID, trait.TraitRarity);
    return detail && detail->maxEffectValue > 0 ? trait.Value / detail->maxEffectValue : 0;
}

// ---------------------------------------------------------------- the table's level

void TraitService::UpdateProgress(int progress) {
    PlayerTraitCollection& record = GetRecord();
    record.TraitProgress += progress;
    while (!IsTraitLvMax() && record.TraitProgress >= CurrentTraitRarityRate().traitPointRequire) {
        record.TraitProgress -= CurrentTraitRarityRate().traitPointRequire;
        Pub(this, MessageId::trait_level_up, ++record.TraitLevel);
    }
    Pub(this, MessageId::trait_update_progress);
}

void TraitService::CheatTraitLevel(int level) {
    PlayerTraitCollection& record = GetRecord();
    for (auto& [slot, stand] : record.TraitSlots) stand.reset();
    record.TraitProgress = 0;
    record.TraitLevel = std::max(1, level);
    ReloadEffects();
    SavePlayerCollection();
    Pub(this, MessageId::trait_level_up, record.TraitLevel);
    Pub(this, MessageId::trait_buff_change);
}

void TraitService::CheatTraitProgress(int progress) {
    UpdateProgress(progress);
    SavePlayerCollection();
}
