#pragma once
// Base of the services of relics and artifacts. Each owned thing gives the hero a small bonus and can be raised to level 100 for money. One
// of each kind (a tier of relics, a god's artifacts) can be equipped; only then its skill works, too. How things are won and what they cost
// is up to the services:
//
//   class RelicService final : public PlayerServiceOf<PlayerRelicCollection>, public CurioCollection { ... };
//
// The player's record holds the id of the equipped thing of each kind. An id whose thing is not owned, or is of another kind, counts as none.
#include "analytics/sources.h"
#include "economy/money_type.h"
#include "foundation/result_code.h"
#include "foundation/view_types.h"
#include "growth/relics/curio_skills.h"
#include "uikit/notification_service.h"

// The player's relics, or his artifacts: their levels and bonuses, and which of them are equipped.
class CurioCollection {
public:
    static constexpr int LEVEL_DEFAULT = 1, NONE = -1, MAX_LEVEL = 100;
    // In what the services of relics and artifacts differ.
    struct Identity {
        const char* word;     // such as "relic": the prefix of the localization keys and of the events in a play test's record
        const char* logName;  // what errors in the log call the thing, such as "RELIC"
        const engine::Sprite* (*icon)(int kind, int id);
        ModalType wordListPage;  // the page that lists the pets or skills behind a tapped word of a description
        MoneyType money;
        SpendSource enhance;                              // the reason that analytics gets for what a new level costs
        LogicCode notOwned, maxLevel;                     // the errors for a thing that is not owned, and for one at its highest level
        MessageId equipped, enhanced, skillChangeEffect;  // skillChangeEffect: sent when a passive skill has changed the bonuses
        NotificationType dot;
        EffectGiver::Kind giver;         // marks the effects that the skills of the relics, or of the artifacts, give
        bool recordsEveryLevel = false;  // whether play tests record every new level, not only new things
    };

    // ---- tables and texts
    const CurioConfig& Config() const { return *_config; }
    const Identity& GetIdentity() const { return _identity; }  // the texts, pages and messages in which relics and artifacts differ
    const CurioSkillCsv* GetSkillData(int id) const;           // null, with an error in the log, for a thing without a skill
    std::string GetName(int id) const;
    const engine::Sprite* GetIcon(int id) const { return _identity.icon(_config->GetTypeById(id), id); }
    ClickableTextDescriptionMessage GetSkillDescription(int id) const;  // with the values of its present level
    void ShowPopupDescriptionDetail(int id, int linkId) const;          // opens the page of the pets or skills behind a tapped word

    // ---- owned and equipped things
    int GetLevel(int id) const;  // 1 when the player does not own the thing
    bool IsOwned(int id) const { return _config->GetTypeById(id) != CurioConfig::NO_KIND && _self.FindLevel(id, false); }
    std::vector<int> GetAllOwnedId() const;
    bool HasAnyOfKind(int kind) const;      // whether the player owns a relic of this tier or an artifact of this god
    std::string GetDiscoveredText() const;  // owned and existing things, such as "3/28"
    int GetEquippedId(int kind) const;      // the equipped thing of the kind; NONE when there is none
    bool IsEquipped(int id) const { return id != NONE && GetEquippedId(_config->GetTypeById(id)) == id; }
    std::vector<int> GetEquippedIds() const;
    bool GetEnhanceCost(int id, BigNumber& enhanceCost) const;  // false at the last level
    bool CanEnhance(int id) const;                              // whether the thing is owned, and the player can pay its next level

    // ---- bonuses
    Stats GetSingleOwnedEffectByStats(int id) const { return CollectibleConfig::ToStats(_config->GetOwnedEffect(id, GetLevel(id))); }
    Stats GetTotalOwnedEffectByStats() const;
    const EffectList& GetTotalEffects() const { return _totalEffects; }  // all bonuses, including the passive skills of equipped things

    // ---- changing the record
    ResultCode Enhance(int id);
    ResultCode Equip(int id);            // replaces the equipped thing of the same kind
    void CheatLevel(int id, int level);  // for developers: gives the player the thing at that level, and equips it

    // ---- used by CurioSkills, which runs the skills of equipped things
    std::unique_ptr<CurioDeed> MakeDeed(int id) const;  // makes what runs the thing's skill in a fight; null for a passive skill
    void OnPassiveChange();                             // updates all bonuses after a passive skill has begun, changed or ended

protected:
    ~CurioCollection() = default;
    void SetUp(const Identity& identity, const CurioConfig& config) { _identity = identity, _config = &config; }
    // FindLevel finds the level of a thing in the player's record, FindEquippedId the id of the equipped thing of a kind. Both return null if
    // the record has no entry, unless `add` creates it. With `add`, FindLevel also sets the level of an owned thing back to 1.
    virtual int32_t* FindLevel(int id, bool add) = 0;
    virtual int32_t* FindEquippedId(int kind, bool add) = 0;
    virtual BigNumber GetCostOfLevel(int id, int level) const = 0;  // what it costs to reach this level from the one below
    virtual void Save() = 0;
    void Initialize();   // starts the bonuses and skills of the player's things, once the record has been loaded
    void OnNewRecord();  // brings the bonuses and skills up to date after the record has been replaced
    void Add(int id);    // adds the thing to the record at level 1
    void Put(int id);    // equips the thing
    void ReloadOwnedEffects();
    void RecordLevelForPlayTest(int id) const;  // writes the thing's level and bonuses into a play test's record
    void PushNotification() const;              // updates the red dot of this collection

private:
    engine::Task<> RestartSkillsInNextFrame();
    void ReloadTotalEffects();
    Identity _identity{};  // the texts, pages and messages in which relics and artifacts differ
    const CurioConfig* _config = nullptr;
    CurioCollection& _self = *this;  // lets const functions call FindLevel and FindEquippedId, which they use to read only
    CurioSkills _skills{*this};
    EffectList _ownedEffects, _totalEffects;  // _totalEffects: also those of the equipped things' passive skills
};
