#include "growth/relics/curio_skills.h"

#include "growth/relics/curio_collection.h"
#include "heroes/pets/pet_service.h"

CurioSkills::~CurioSkills() {
    for (auto& [id, worn] : _equippedThings) worn.StopListening();
}

std::vector<int> CurioSkills::EquippedIds() const {
    std::vector<int> ids;
    for (const auto& [id, worn] : _equippedThings) ids.push_back(id);
    return ids;
}

void CurioSkills::UpdateEquipped(const std::vector<int>& ids, bool anew) {
    _isUpdating = true;
    for (const int id : EquippedIds())
        if (anew || std::ranges::find(ids, id) == ids.end()) Unequip(id);
    for (const int id : ids) {
        const CurioSkillCsv* row = _collection.GetSkillData(id);
        if (!row || _equippedThings.Contains(id)) continue;
        _equippedThings[id].row = row;
        WatchTrigger(id, _equippedThings[id]);
    }
    _isUpdating = false;
    if (_arePassivesOutdated) ReloadPassiveEffects();
}

void CurioSkills::Unequip(int id) {
    StopSkill(id);
    _equippedThings[id].StopListening();
    _equippedThings.Remove(id);
}

static bool AreRequiredPetsEquipped(const CurioSkillCsv& row) {
    const auto& pets = PlayerService::Of<PetService>();
    if (row.triggerType == CurioTrigger::equip_pet_id) return pets.IsPetEquipped(row.triggerTargetId);
    const auto numbers = pets.GetEquippedPetTypeByNumber();
    const auto found = numbers.find(static_cast<PetType>(row.triggerTargetId));
    return found != numbers.end() && found->second >= row.triggerValue;
}

void CurioSkills::WatchTrigger(int id, EquippedThing& worn) {
    const auto listen = [&](MessageId message, Messenger::Callback callback) {
        worn.triggerSubscriptions.push_back(Sub(this, message, std::move(callback)));
    };
    const CurioSkillCsv& row = *worn.row;
    switch (row.triggerType) {
        case CurioTrigger::none: return StartSkill(id);
        case CurioTrigger::skill_active:
            listen(MessageId::skill_active, [this, id, &row](const Message& m) {
                if (m.As<int>() == row.triggerTargetId) StartSkill(id);
            });
            listen(MessageId::skill_exit, [this, id, &row](const Message& m) {
                if (m.As<int>() == row.triggerTargetId) StopSkill(id);
            });
            return listen(MessageId::skill_refresh_cool_down_new_mode, [this, id](const Message&) { StopSkill(id); });
        case CurioTrigger::equip_pet_type:
        case CurioTrigger::equip_pet_id: break;
    }
    const auto check = [this, id, &row] { AreRequiredPetsEquipped(row) ? StartSkill(id) : StopSkill(id); };
    for (const MessageId message : {MessageId::pet_equipped, MessageId::pet_un_equipped})
        listen(message, [check](const Message&) { check(); });
    check();
}

void CurioSkills::StartSkill(int id) {
    EquippedThing* worn = _equippedThings.Find(id);
    if (!worn || std::exchange(worn->isTriggerMet, true)) return;
    if (worn->row->isPassive) return ReloadPassiveEffects();
    worn->deed = _collection.MakeDeed(id);
    if (const auto deed = worn->deed; deed && _secondsUntilDeeds <= 0) deed->OnEnterStatus();
}

void CurioSkills::StopSkill(int id) {
    EquippedThing* worn = _equippedThings.Find(id);
    if (!worn || !std::exchange(worn->isTriggerMet, false)) return;
    if (const auto deed = std::exchange(worn->deed, nullptr)) deed->Dispose();
    if (worn->row->isPassive) ReloadPassiveEffects();
}

void CurioSkills::OnEnhance(int id) {
    const EquippedThing* worn = _equippedThings.Find(id);
    if (!worn || !worn->isTriggerMet) return;
    if (const auto deed = worn->deed) deed->SetLevel(_collection.GetLevel(id));
    if (worn->row->isPassive) ReloadPassiveEffects();
}

void CurioSkills::ReloadPassiveEffects() {
    _arePassivesOutdated = _isUpdating;
    if (_isUpdating) return;
    _passiveEffects.clear();
    for (const auto& [id, worn] : _equippedThings)
        if (worn.isTriggerMet && worn.row->isPassive)
            std::ranges::copy(worn.row->GetEffectsOriginal(_collection.GetLevel(id)), std::back_inserter(_passiveEffects));
    _collection.OnPassiveChange();
}

void CurioSkills::UpdateInGameTime(float dt) {
    const double now = engine::Game::Current().ScaledNow();  // dt lacks one frame at each tick, which adds up to 2 seconds in 40
    dt = static_cast<float>(now - std::exchange(_lastTick, now).value_or(now - dt));
    const bool isBeginning = _secondsUntilDeeds > 0;
    if (isBeginning && (_secondsUntilDeeds -= dt) > 0) return;
    for (const int id : EquippedIds()) {  // a copy of the ids, as the skill of one thing may change what is equipped
        const EquippedThing* worn = _equippedThings.Find(id);
        const auto deed = worn ? worn->deed : nullptr;
        if (!deed) continue;
        if (isBeginning) deed->OnEnterStatus();
        else deed->OnUpdate(dt);
    }
}
