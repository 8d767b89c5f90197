#include "growth/ring_service.h"

#include <algorithm>

#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"

void PlayerRing::SortEffects() {
    const std::vector<EffectDataSave> before = RingEffects;
    const auto first = [&before](const EffectDataSave& effect, bool sameTarget) {
        return std::find_if(before.begin(), before.end(), [&](const EffectDataSave& e) {
            return e.EffectType == effect.EffectType && (!sameTarget || e.EffectTargetId == effect.EffectTargetId);
        });
    };
    std::stable_sort(RingEffects.begin(), RingEffects.end(), [&first](const EffectDataSave& a, const EffectDataSave& b) {
        return std::pair(first(a, false), first(a, true)) < std::pair(first(b, false), first(b, true));
    });
}

RingService::RingService() : PlayerServiceOf("player_rings") {}

void RingService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<::RingConfigData>();
    UpdatePlayerCollection();
}

void RingService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    RekeyById(GetRecord().RingOwned, &PlayerRing::Id);
    ReloadEquippedRingEffectSummary();
}

std::vector<int64_t> RingService::GetAllRingsId() {
    std::vector<int64_t> ids;
    for (const auto& [id, ring] : GetRecord().RingOwned) ids.push_back(id);
    return ids;
}

int64_t RingService::NewRingId() {
    int64_t id = TimeExtension::TimeInSeconds(TimeService::CurrentTime());
    while (GetRing(id)) ++id;
    return id;
}

PlayerRing RingService::OnEarnRing(PlayerRing ring) {
    if (GetRing(ring.Id)) ring.Id = NewRingId();
    ring.SortEffects();
    ring.RingSkillId = _config->GetRingSkillId(ring.Rarity);
    EffectData skill;
    if (_config->TryGetRingSkillEffectData(ring.Rarity, ring.RingSkillId, ring.Level, skill))
        ring.RingEffects.emplace_back().InitData(skill);
    else engine::LogError("[RING SKILL] Not have data for RingSkillId={}", ring.RingSkillId);
    GetRecord().RingOwned[ring.Id] = ring;
    SavePlayerCollection();
    return ring;
}

void RingService::ReloadEquippedRingEffectSummary() {
    _effects.clear();
    const PlayerRing* ring = GetEquippingRing();
    if (!ring) return;
    _effects = _config->GetEquippedStats(ring->GetTotalLevel());
    for (const EffectDataSave& effect : ring->RingEffects) _effects.push_back(effect.ToEffectData());
}

ResultCode RingService::EquipRing(int64_t ringId) {
    if (!GetRing(ringId)) return LogicCode::RING_NOT_OWNED;
    GetRecord().RingEquipped = ringId;
    ReloadEquippedRingEffectSummary();
    SavePlayerCollection();
    Pub(this, MessageId::ring_equipped_change);
    return LogicCode::SUCCESS;
}

ResultCode RingService::UnEquipRing() {
    GetRecord().RingEquipped = -1;
    ReloadEquippedRingEffectSummary();
    SavePlayerCollection();
    Pub(this, MessageId::ring_equipped_change);
    return LogicCode::SUCCESS;
}

ResultCode RingService::EnhanceRing(int64_t ringId) {
    PlayerRing* ring = GetRecord().RingOwned.Find(ringId);
    if (!ring) return LogicCode::RING_NOT_OWNED;
    auto& money = PlayerService::Of<MoneyService>();
    const BigNumber cost = _config->GetRingEnhanceCost(ring->Star + 1);
    if (!money.IsHaveEnoughMoney(MoneyType::ring_dust, cost)) return LogicCode::NOT_ENOUGH_RESOURCES;
    money.SubMoney(MoneyType::ring_dust, cost, SpendSource::ring_enhance);
    ++ring->Star;
    if (IsEquipping(ringId)) ReloadEquippedRingEffectSummary();
    SavePlayerCollection();
    if (IsEquipping(ringId)) Pub(this, MessageId::ring_equipped_enhanced);
    Pub(this, MessageId::ring_enhanced);
    return LogicCode::SUCCESS;
}

ResultCode RingService::DismantleRing(int64_t ringId) {
    const PlayerRing* ring = GetRing(ringId);
    if (!ring) return LogicCode::RING_NOT_OWNED;
    const BigNumber dust = _config->GetRingDismantleReturn(ring->Star);
    if (IsEquipping(ringId)) UnEquipRing();
    GetRecord().RingOwned.Remove(ringId);
    SavePlayerCollection();
    ResourceService::AddMoney(MoneyType::ring_dust, dust, EarnSource::ring_dismantle, {});
    Pub(this, MessageId::ring_dismantle);
    return LogicCode::SUCCESS;
}
