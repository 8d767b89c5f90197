#pragma once
// Base of the services of relics and artifacts. Each owned thing gives the hero a small bonus and can be raised to level 100 for money. One
// of each kind (a tier of relics, a god's artifacts) can be equipped; only then its skill works, too. How things are won and what they cost
// is up to the services:
//
//   class RelicService final : public PlayerServiceOf<PlayerRelicCollection>, public CurioCollection { ... };
//
// The record may name what is not owned, or lies in the wrong place: such a place counts as empty.
#include "analytics/sources.h"
#include "economy/money_type.h"
#include "foundation/result_code.h"
#include "foundation/view_types.h"
#include "growth/relics/curio_skills.h"
#include "uikit/notification_service.h"

class CurioCollection {
public:
    static constexpr int LEVEL_DEFAULT = 1, NONE = -1, MAX_LEVEL = 100;
    struct Identity {
        const char* word;  // "relic": with it begin its texts, and its lines in the record of a play test
        const char* logName;
        const engine::Sprite* (*icon)(int kind, int id);
        ModalType wordList;  // lists the pets or skills that a tapped word of a description stands for
        MoneyType money;
        SpendSource enhance;
        LogicCode notOwned, maxLevel;
        MessageId equipped, enhanced, skillChangeEffect;
        NotificationType dot;
        EffectGiver::Kind giver;       // marks the effects that its deeds give
        bool notesEveryLevel = false;  // for play tests; else only what is new
    };

    // ---- what there is
    const CurioConfig& Config() const { return *_config; }
    const Identity& GetIdentity() const { return _identity; }
    const CurioSkillCsv* GetSkillData(int id) const;  // null, and an error in the log, when it has none
    std::string GetName(int id) const;
    const engine::Sprite* GetIcon(int id) const { return _identity.icon(_config->GetTypeById(id), id); }
    ClickableTextDescriptionMessage GetSkillDescription(int id) const;  // with the values of its present level
    void ShowPopupDescriptionDetail(int id, int linkId) const;          // the pets or skills that a tapped word means

    // ---- what the player has
    int GetLevel(int id) const;  // 1 when it is not owned
    bool IsOwned(int id) const { return _config->GetTypeById(id) != CurioConfig::NO_KIND && _self.FindLevel(id, false); }
    std::vector<int> GetAllOwnedId() const;
    bool IsHasAnyOf(int kind) const;
    std::string GetDiscovered() const;  // "3/28"
    int GetIdEquip(int kind) const;     // NONE: nothing
    bool IsEquipped(int id) const { return id != NONE && GetIdEquip(_config->GetTypeById(id)) == id; }
    std::vector<int> GetEquippedIds() const;
    bool GetEnhanceCost(int id, BigNumber& enhanceCost) const;  // false at the last level
    bool CanEnhance(int id) const;                              // whether it is owned, below the last level, and can be paid

    // ---- what it gives
    Stats GetSingleOwnedEffectByStats(int id) const { return CollectibleConfig::ToStats(_config->GetOwnedEffect(id, GetLevel(id))); }
    Stats GetTotalOwnedEffectByStats() const;
    const EffectList& GetTotalEffects() const { return _totalEffects; }  // also of the equipped ones' passive skills

    // ---- what happens to it
    ResultCode Enhance(int id);
    ResultCode Equip(int id);            // what lay in its place leaves it
    void CheatLevel(int id, int level);  // for developers: owned, at that level, and worn

    // ---- for what the worn ones do
    std::unique_ptr<CurioDeed> MakeDeed(int id) const;
    void OnPassiveChange();

protected:
    ~CurioCollection() = default;
    void SetUp(const Identity& identity, const CurioConfig& config) { _identity = identity, _config = &config; }
    // The level of a thing, and below the place of a kind, in the player's record. Null if it is missing there, unless `add` creates it.
    virtual int32_t* FindLevel(int id, bool add) = 0;
    virtual int32_t* FindPlace(int kind, bool add) = 0;  // the id of what lies in it
    virtual BigNumber GetCostOfLevel(int id, int level) const = 0;
    virtual void Save() = 0;
    void Initialize();   // once the record is there
    void OnNewRecord();  // after it has been replaced
    void Add(int id);    // at level 1
    void Put(int id);    // into its place
    void ReloadOwnedEffects();
    void TrackUpdate(int id) const;  // in the record of a play test
    void PushNotification() const;

private:
    engine::Task<> RestartSkillsInNextFrame();
    void ReloadTotal();
    Identity _identity{};
    const CurioConfig* _config = nullptr;
    CurioCollection& _self = *this;  // lets const functions call FindLevel and FindPlace, which they use to read only
    CurioSkills _skills{*this};
    EffectList _ownedEffects, _totalEffects;
};
