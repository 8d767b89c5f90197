#pragma once
#include "economy/effect_service.h"
#include "heroes/collectible/collectible_sockets.h"
#include "heroes/skills/player_skill_collection.h"
#include "heroes/skills/skill_config_data.h"
#include "playerdata/player_service.h"

// A socket has changed: who was put into it, or taken out. What it holds now is for the service to say.
struct EquipSkillMessage {
    int slotId = 0;
    int skillId = SkillConstant::SKILL_NONE;
};

// The player's skills: how strong they are, and which of them lie in the six sockets under the stage. Every owned skill makes the hero
// a little stronger, be it in a socket or not.
class SkillService final : public PlayerServiceOf<PlayerSkillCollection> {
public:
    SkillService() : PlayerServiceOf("player_skills") {}
    void Initialize() override;
    void UpdatePlayerCollection() override;

    // ---- what is there
    const CollectibleLadder& Owned() const { return _ladder; }
    CollectibleState GetState(int skillId) const { return _ladder.GetState(skillId); }
    int GetSkillLevel(int skillId) const { return _ladder.GetLevel(skillId); }
    RarityEnum GetSkillRarity(int skillId) const { return _config->GetRarityType(skillId); }
    bool IsOwnedSkill(int skillId) const { return _ladder.IsOwned(skillId); }
    bool CanEnhanceAll() const { return _ladder.CanEnhanceAll(); }
    bool IsCheatSkill() const { return _ladder.IsCheating(); }
    const Skill::SkillConfigData& SkillConfigData() const { return *_config; }

    // ---- the sockets, 1 to 6
    const CollectibleSockets& Sockets() const { return _sockets; }
    int GetSkillInSlot(int slot) const { return _sockets.GetInSlot(slot); }  // -1: none
    bool IsSkillEquipped(int skillId) const { return _sockets.IsEquipped(skillId); }
    ResultCode EquipSkill(int skillId, int skillSlot);
    ResultCode TryQuickEquipSkill(int skillId);          // into the first that is open and free
    void UnEquipSkill(int skillId);
    void QuickEquip();                                   // the best into all that are open
    bool GetAutoSkill() { return GetRecord().AutoSkill; }
    void OnChangeAutoSkill(bool isAuto);

    // ---- what they do. Casts are as strong as their levels and the player's bonuses make them
    bool TryGetSkillEffectDataMessage(int skillId, SkillEffectDataMessage& message) const;
    float GetActivateCooldownTime(int skillId) const;    // how long one works; -1 without end
    float GetCooldownTime(int skillId) const;            // how long it has to rest then
    std::string GetSkillDescription(int skillId) const;
    const EffectList& GetTotalOwnedEffect() const { return _ownedEffects; }
    Stats GetTotalOwnedEffectByStats() const;
    Stats GetSingleSkillOwnedEffectByStats(int skillId, int baseLevelCheck = -1) const;  // at its own level, unless another is asked for

    // ---- what happens to them
    void OnEarnSkill(int skillId, int number);
    void EnhanceOneSkill(int skillId);                   // says itself when it cannot be
    void EnhanceAllSkills();                             // and shows what was fused
    ResultCodeWithReward FuseOneSkill(int skillId);

private:
    void Rebuild();
    void OnRisen(MessageId message);
    ResultCode OnSocketsChanged(const SocketResult& result);

    const Skill::SkillConfigData* _config = nullptr;
    CollectibleLadder _ladder;
    CollectibleSockets _sockets;
    EffectList _ownedEffects;
};

