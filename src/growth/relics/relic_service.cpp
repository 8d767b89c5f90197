#include "growth/relics/relic_service.h"

#include <cmath>

#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/collectible/collectible_ladder.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_relic_description_detail;

using Relic::RelicConfigData;

// ---------------------------------------------------------------- the tables

BigNumber Relic::RelicEnhanceCostCsv::GetCost(int level) const {
    const BigNumber base(baseEnhanceCost.unitType, baseEnhanceCost.unitValue);
    return level < 2 ? base : base * std::pow(enhanceCostMultiply, static_cast<float>(level - 1));
}

void RelicConfigData::Convert() {
    FillMaps();
    for (const RelicCommonInfoCsv& row : commons) _kinds[row.id] = static_cast<int32_t>(row.relicType);
    std::ranges::sort(unlockCosts, {}, &RelicUnlockCostCsv::turn);
}

// RelicType lists the tiers from the lowest to the highest, so the greatest value is the highest tier.
RelicType RelicConfigData::GetLastestRelicTypeByIds(const std::vector<int>& relicIds) const {
    int latest = static_cast<int>(::RelicType::None);
    for (const int id : relicIds) latest = std::max(latest, GetTypeById(id));
    return static_cast<::RelicType>(latest);
}

BigNumber RelicConfigData::GetUnlockCost(int turnNumber) const {
    if (unlockCosts.empty()) return BigNumber::Zero();
    const auto row = std::ranges::find(unlockCosts, turnNumber, &RelicUnlockCostCsv::turn);
    const Unit& cost = (row != unlockCosts.end()               ? *row
                        : turnNumber > unlockCosts.back().turn ? unlockCosts.back()
                                                               : unlockCosts.front())
                           .unlockCost;
    return {cost.unitType, cost.unitValue};
}

BigNumber RelicConfigData::GetRelicEnhanceCost(int id, int level) const {
    const auto row = std::ranges::find(enhanceCosts, id, &RelicEnhanceCostCsv::id);
    return row == enhanceCosts.end() ? BigNumber::Zero() : row->GetCost(level);
}

bool RelicConfigData::TryFindRelicFromType(::RelicType relicType, const std::vector<int>& ownedRelicId, int& randomRelicId) const {
    for (const int tier : {static_cast<int>(relicType), static_cast<int>(relicType) + 1}) {
        std::vector<int> missing = GetAllIdByType(tier);
        std::erase_if(missing, [&](int id) { return std::ranges::find(ownedRelicId, id) != ownedRelicId.end(); });
        if (missing.empty()) continue;
        randomRelicId = engine::Game::Current().GetRandom().Pick(missing);
        return true;
    }
    randomRelicId = CurioCollection::NONE;
    return false;
}

// ---------------------------------------------------------------- the service

RelicService::RelicService() : PlayerServiceOf("player_relics") {}

void RelicService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<RelicConfigData>();
    SetUp({.word = "relic",
              .logName = "RELIC",
              .icon = [](int tier, int id) { return LoadSpriteService::LoadRelicIcon(static_cast<RelicType>(tier), id); },
              .wordListPage = modal_relic_description_detail,
              .money = MoneyType::relic,
              .enhance = SpendSource::relic_enhance,
              .notOwned = LogicCode::RELIC_NOT_OWNED_YET,
              .maxLevel = LogicCode::RELIC_MAX_LEVEL,
              .equipped = MessageId::relic_equipped,
              .enhanced = MessageId::relic_enhance_success,
              .skillChangeEffect = MessageId::relic_skill_change_effect,
              .dot = NotificationType::relic,
              .giver = EffectGiver::Relic,
              .recordsEveryLevel = true},
        *_config);
    CreateOrLoadPlayerCollection();
    CurioCollection::Initialize();
    Listen(MessageId::money_earn, [this](const Message& m) {
        if (m.As<MoneyMessage>().type == MoneyType::relic) PushNotification();
    });
    Listen(MessageId::unlock_feature_has_new_unlocked, [this](const Message&) { PushNotification(); });
}

int32_t* RelicService::FindLevel(int id, bool add) {
    auto& owned = GetRecord().RelicOwned;
    if (add) owned[id] = {.Id = id, .Level = LEVEL_DEFAULT};
    PlayerRelic* const found = owned.Find(id);
    return found ? &found->Level : nullptr;
}

int32_t* RelicService::FindEquippedId(int kind, bool add) {
    auto& places = GetRecord().RelicEquipped;
    const auto type = static_cast<RelicType>(kind);
    if (add) places[type].RelicType = type;
    PlayerRelicSlot* const found = places.Find(type);
    return found ? &found->Id : nullptr;
}

void RelicService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    OnNewRecord();
}

void RelicService::MendRecord(PlayerRelicCollection& record) {
    RekeyById(record.RelicOwned, &PlayerRelic::Id);
    RekeyById(record.RelicEquipped, &PlayerRelicSlot::RelicType);
}

bool RelicService::GetFindCost(BigNumber& findCost) const {
    const int turn = static_cast<int>(GetAllOwnedId().size()) + 1;
    const bool isLeft = turn <= _config->GetTotalUnlockTurn();
    findCost = isLeft ? _config->GetUnlockCost(turn) : BigNumber::Zero();
    return isLeft;
}

bool RelicService::UnlockNewRelic(int& relicId, RelicType& relicType) {
    relicId = NONE;
    relicType = RelicType::None;
    const auto refuse = [](LogicCode code) { return UIService::ShowLogicCodePopup(static_cast<int>(code)), false; };
    auto& money = PlayerService::Of<MoneyService>();
    const std::vector<int> owned = GetAllOwnedId();
    BigNumber cost;
    if (!GetFindCost(cost)) return refuse(LogicCode::RELIC_UNLOCKED_ALL_RELIC);
    if (!money.IsHaveEnoughMoney(MoneyType::relic, cost)) return refuse(LogicCode::NOT_ENOUGH_RESOURCES);
    if (!_config->TryFindRelicFromType(_config->GetLastestRelicTypeByIds(owned), owned, relicId))
        return refuse(LogicCode::RELIC_CAN_NOT_FIND);
    relicType = static_cast<RelicType>(_config->GetTypeById(relicId));
    money.SubMoney(MoneyType::relic, cost, SpendSource::relic_unlock);
    Add(relicId);
    if (GetEquippedId(_config->GetTypeById(relicId)) == NONE) Put(relicId);
    SavePlayerCollection();
    ReloadOwnedEffects();
    RecordLevelForPlayTest(relicId);
    Pub(this, MessageId::relic_unlock_new, int{relicId});
    PushNotification();
    return true;
}

void RelicService::EquipRelic(int relicId) {
    if (const ResultCode result = Equip(relicId); !result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}

bool RelicService::IsCollapse(RelicType relicType) {
    const bool* isUnfolded = GetRecord().RelicCollectionCollapse.Find(relicType);
    return !isUnfolded || *isUnfolded;
}

void RelicService::SetCollapse(RelicType relicType, bool value) {
    GetRecord().RelicCollectionCollapse[relicType] = value;
    SavePlayerCollection();
}

ShowNotificationType RelicService::GetShowNotificationType() const {
    BigNumber cost;
    const bool canFind = GetFindCost(cost) && PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::relic, cost);
    return Dot(FeatureGate::IsOpen(FeatureType::relic) &&
               (canFind || std::ranges::any_of(GetAllOwnedId(), [this](int id) { return CanEnhance(id); })));
}

bool RelicService::IsCheatRelic() const {
    return std::ranges::any_of(GetAllOwnedId(), [this](int id) { return GetLevel(id) > MAX_LEVEL; });
}
