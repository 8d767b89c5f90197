#include "growth/relics/curio_collection.h"

#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

// ---------------------------------------------------------------- the record

void CurioCollection::Initialize() {
    ReloadOwnedEffects();
    _skills.UpdateEquipped(GetEquippedIds());
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(&_skills);
}

void CurioCollection::OnNewRecord() {
    ReloadOwnedEffects();
    RestartSkillsInNextFrame().Forget();
}

// Waits a frame, because PetService may get its new record after this service, and triggers ask which pets are equipped.
engine::Task<> CurioCollection::RestartSkillsInNextFrame() {
    co_await engine::NextFrame(engine::Game::Current().Forever());
    _skills.UpdateEquipped(GetEquippedIds(), true);
}

// ---------------------------------------------------------------- owned and equipped things

int CurioCollection::GetLevel(int id) const {
    const int32_t* level = _self.FindLevel(id, false);
    return level ? std::max(*level, LEVEL_DEFAULT) : LEVEL_DEFAULT;
}

// Returns only owned things that the tables know. Others stay in the record, but are ignored.
std::vector<int> CurioCollection::GetAllOwnedId() const {
    std::vector<int> ids = _config->GetAllId();
    std::erase_if(ids, [this](int id) { return !IsOwned(id); });
    return ids;
}

bool CurioCollection::HasAnyOfKind(int kind) const {
    return std::ranges::any_of(_config->GetAllIdByType(kind), [this](int id) { return IsOwned(id); });
}

std::string CurioCollection::GetDiscoveredText() const { return fmt::format("{}/{}", GetAllOwnedId().size(), _config->GetAllId().size()); }

int CurioCollection::GetEquippedId(int kind) const {
    const int32_t* id = _self.FindEquippedId(kind, false);
    return id && IsOwned(*id) && _config->GetTypeById(*id) == kind ? *id : NONE;
}

std::vector<int> CurioCollection::GetEquippedIds() const {
    std::vector<int> ids = GetAllOwnedId();
    std::erase_if(ids, [this](int id) { return !IsEquipped(id); });
    return ids;
}

bool CurioCollection::GetEnhanceCost(int id, BigNumber& enhanceCost) const {
    const int next = GetLevel(id) + 1;
    enhanceCost = next <= MAX_LEVEL ? GetCostOfLevel(id, next) : BigNumber::Zero();
    return next <= MAX_LEVEL;
}

bool CurioCollection::CanEnhance(int id) const {
    BigNumber cost;
    return IsOwned(id) && GetEnhanceCost(id, cost) && Money().IsHaveEnoughMoney(_identity.money, cost);
}

// ---------------------------------------------------------------- bonuses

void CurioCollection::ReloadOwnedEffects() {
    _ownedEffects.clear();
    for (const int id : GetAllOwnedId()) std::ranges::copy(_config->GetOwnedEffect(id, GetLevel(id)), std::back_inserter(_ownedEffects));
    ReloadTotalEffects();
}

void CurioCollection::ReloadTotalEffects() {
    _totalEffects = _ownedEffects;
    std::ranges::copy(_skills.GetPassiveEffects(), std::back_inserter(_totalEffects));
}

void CurioCollection::OnPassiveChange() {
    ReloadTotalEffects();
    Pub(this, _identity.skillChangeEffect);
}

Stats CurioCollection::GetTotalOwnedEffectByStats() const {
    Stats total;
    for (const int id : GetAllOwnedId()) CollectibleConfig::AddStats(total, GetSingleOwnedEffectByStats(id));
    return total;
}

// ---------------------------------------------------------------- changing the record

void CurioCollection::Add(int id) { FindLevel(id, true); }

void CurioCollection::Put(int id) {
    *FindEquippedId(_config->GetTypeById(id), true) = id;
    Save();
    _skills.UpdateEquipped(GetEquippedIds());
}

ResultCode CurioCollection::Equip(int id) {
    if (!IsOwned(id)) return _identity.notOwned;
    if (IsEquipped(id)) return LogicCode::SUCCESS;
    Put(id);
    Pub(this, _identity.equipped, int{id});
    PushNotification();
    return LogicCode::SUCCESS;
}

ResultCode CurioCollection::Enhance(int id) {
    if (!IsOwned(id)) return _identity.notOwned;
    BigNumber cost;
    if (!GetEnhanceCost(id, cost)) return _identity.maxLevel;
    if (!Money().IsHaveEnoughMoney(_identity.money, cost)) return LogicCode::NOT_ENOUGH_RESOURCES;
    Money().SubMoney(_identity.money, cost, _identity.enhance, std::to_string(id));
    *FindLevel(id, false) = GetLevel(id) + 1;
    Save();
    ReloadOwnedEffects();
    _skills.OnEnhance(id);
    Pub(this, _identity.enhanced, int{id});
    if (_identity.recordsEveryLevel) RecordLevelForPlayTest(id);
    PushNotification();
    return LogicCode::SUCCESS;
}

void CurioCollection::CheatLevel(int id, int level) {
    if (_config->GetTypeById(id) == CurioConfig::NO_KIND) return;
    Add(id);
    *FindLevel(id, false) = level;
    Put(id);
    _skills.OnEnhance(id);
    ReloadOwnedEffects();
    Pub(this, _identity.enhanced, int{id});
    Pub(this, _identity.equipped, int{id});
}

void CurioCollection::PushNotification() const { Singleton::Of<NotificationService>().PushNotification(_identity.dot); }

void CurioCollection::RecordLevelForPlayTest(int id) const {
    std::vector<engine::Value> told{id, GetLevel(id)};
    const auto effects = _config->GetOwnedEffect(id, GetLevel(id));
    for (size_t i = 0; i < std::min<size_t>(effects.size(), 2); ++i) {
        told.emplace_back(effects[i].GetEffectName());
        told.emplace_back(engine::Format("{0:F}", {effects[i].effectValue}));
    }
    ToolTrackingService::TrackEvent(fmt::format("{}_upgrade", _identity.word), told);
}

// ---------------------------------------------------------------- skills of equipped things

const CurioSkillCsv* CurioCollection::GetSkillData(int id) const {
    const CurioSkillCsv* row = _config->GetSkillData(id);
    if (!row) engine::LogError("{} not have data Id={}", _identity.logName, id);
    return row;
}

std::unique_ptr<CurioDeed> CurioCollection::MakeDeed(int id) const {
    const CurioSkillCsv* row = _config->GetSkillData(id);
    std::unique_ptr<CurioDeed> deed = CurioDeed::Make(row ? row->deed : CurioDeedType::none);
    if (deed) deed->InitData(*row, {_identity.giver, id}, GetLevel(id), GetIcon(id));
    return deed;
}

std::string CurioCollection::GetName(int id) const { return Localized(fmt::format("{}_name_{}", _identity.word, id)); }

ClickableTextDescriptionMessage CurioCollection::GetSkillDescription(int id) const {
    const CurioSkillCsv* row = GetSkillData(id);
    return row ? row->GetSkillDescription(fmt::format("{}_skill_{}", _identity.word, id), GetLevel(id)) : ClickableTextDescriptionMessage();
}

void CurioCollection::ShowPopupDescriptionDetail(int id, int linkId) const {
    const CurioSkillCsv* row = GetSkillData(id);
    if (!row) return;
    const CurioLink link = row->GetSkillDescriptionLink(linkId);
    std::vector<int> ids;
    switch (link.kind) {
        case CurioTargetKind::none: return;
        case CurioTargetKind::pet_id:
        case CurioTargetKind::skill_id: ids = {link.targetId}; break;
        case CurioTargetKind::pet_type: ids = PlayerService::Of<PetService>().GetPetIdByPetType(static_cast<PetType>(link.targetId)); break;
        case CurioTargetKind::skill_type:
            ids = PlayerService::Of<SkillService>().SkillConfigData().GetSkillIdByRarity(static_cast<RarityEnum>(link.targetId));
            break;
    }
    const std::string title = link.kind == CurioTargetKind::skill_type ? std::string() : link.GetName();
    if (!ids.empty()) UIService::OpenModal(_identity.wordListPage, {link.kind, ids, title});
}
