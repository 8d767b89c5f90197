#include "growth/relics/curio_skills.h"

#include "growth/relics/curio_collection.h"
#include "heroes/pets/pet_service.h"

CurioSkills::~CurioSkills() {
    for (auto& [id, worn] : _worn) worn.StopListening();
}

std::vector<int> CurioSkills::Ids() const {
    std::vector<int> ids;
    for (const auto& [id, worn] : _worn) ids.push_back(id);
    return ids;
}

void CurioSkills::UpdateEquipped(const std::vector<int>& ids, bool anew) {
    _isUpdating = true;
    for (const int id : Ids())
        if (anew || std::ranges::find(ids, id) == ids.end()) TakeOff(id);
    for (const int id : ids) {
        const CurioSkillCsv* row = _things.GetSkillData(id);
        if (!row || _worn.Contains(id)) continue;
        _worn[id].row = row;
        Watch(id, _worn[id]);
    }
    _isUpdating = false;
    if (_isPassiveOld) ReloadPassive();
}

void CurioSkills::TakeOff(int id) {
    Sleep(id);
    _worn[id].StopListening();
    _worn.Remove(id);
}

static bool AreRequiredPetsEquipped(const CurioSkillCsv& row) {
    const auto& pets = PlayerService::Of<PetService>();
    if (row.triggerType == CurioTrigger::equip_pet_id) return pets.IsPetEquipped(row.triggerTargetId);
    const auto numbers = pets.GetEquippedPetTypeByNumber();
    const auto found = numbers.find(static_cast<PetType>(row.triggerTargetId));
    return found != numbers.end() && found->second >= row.triggerValue;
}

void CurioSkills::Watch(int id, Worn& worn) {
    const auto listen = [&](MessageId message, Messenger::Callback callback) {
        worn.trigger.push_back(Sub(this, message, std::move(callback)));
    };
    const CurioSkillCsv& row = *worn.row;
    switch (row.triggerType) {
        case CurioTrigger::none: return Wake(id);
        case CurioTrigger::skill_active:
            listen(MessageId::skill_active, [this, id, &row](const Message& m) {
                if (m.As<int>() == row.triggerTargetId) Wake(id);
            });
            listen(MessageId::skill_exit, [this, id, &row](const Message& m) {
                if (m.As<int>() == row.triggerTargetId) Sleep(id);
            });
            return listen(MessageId::skill_refresh_cool_down_new_mode, [this, id](const Message&) { Sleep(id); });
        case CurioTrigger::equip_pet_type:
        case CurioTrigger::equip_pet_id: break;
    }
    const auto check = [this, id, &row] { AreRequiredPetsEquipped(row) ? Wake(id) : Sleep(id); };
    for (const MessageId message : {MessageId::pet_equipped, MessageId::pet_un_equipped})
        listen(message, [check](const Message&) { check(); });
    check();
}

void CurioSkills::Wake(int id) {
    Worn* worn = _worn.Find(id);
    if (!worn || std::exchange(worn->isAwake, true)) return;
    if (worn->row->isPassive) return ReloadPassive();
    worn->deed = _things.MakeDeed(id);
    if (const auto deed = worn->deed; deed && _untilDeeds <= 0) deed->OnEnterStatus();
}

void CurioSkills::Sleep(int id) {
    Worn* worn = _worn.Find(id);
    if (!worn || !std::exchange(worn->isAwake, false)) return;
    if (const auto deed = std::exchange(worn->deed, nullptr)) deed->Dispose();
    if (worn->row->isPassive) ReloadPassive();
}

void CurioSkills::OnEnhance(int id) {
    const Worn* worn = _worn.Find(id);
    if (!worn || !worn->isAwake) return;
    if (const auto deed = worn->deed) deed->SetLevel(_things.GetLevel(id));
    if (worn->row->isPassive) ReloadPassive();
}

void CurioSkills::ReloadPassive() {
    _isPassiveOld = _isUpdating;
    if (_isUpdating) return;
    _passive.clear();
    for (const auto& [id, worn] : _worn)
        if (worn.isAwake && worn.row->isPassive)
            std::ranges::copy(worn.row->GetEffectsOriginal(_things.GetLevel(id)), std::back_inserter(_passive));
    _things.OnPassiveChange();
}

void CurioSkills::UpdateInGameTime(float dt) {
    const double now = engine::Game::Current().ScaledNow();  // dt lacks one frame at each tick, which adds up to 2 seconds in 40
    dt = static_cast<float>(now - std::exchange(_lastTick, now).value_or(now - dt));
    const bool isBeginning = _untilDeeds > 0;
    if (isBeginning && (_untilDeeds -= dt) > 0) return;
    for (const int id : Ids()) {  // over a copy of the ids, as a deed may wake or stop other things
        const Worn* worn = _worn.Find(id);
        const auto deed = worn ? worn->deed : nullptr;
        if (!deed) continue;
        if (isBeginning) deed->OnEnterStatus();
        else deed->OnUpdate(dt);
    }
}
