#pragma once
#include "heroes/collectible/socketed_collection.h"
#include "heroes/skills/player_skill_collection.h"
#include "heroes/skills/skill_config_data.h"
#include "playerdata/player_service.h"

// Published after a socket has changed, with the skill that was put into it or taken out of it. Ask GetSkillInSlot what it holds now.
struct EquipSkillMessage {
    int slotId = 0;
    int skillId = SkillConstant::SKILL_NONE;
};

// The player's skills: how strong they are, and which of them lie in the six sockets under the stage. Every owned skill makes the hero
// a little stronger, be it in a socket or not.
class SkillService final : public PlayerServiceOf<PlayerSkillCollection>, public SocketedCollection {
public:
    SkillService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    int GetSkillLevel(int skillId) const { return _ladder.GetLevel(skillId); }  // 1 when it is not owned
    RarityEnum GetSkillRarity(int skillId) const { return _config->GetRarityType(skillId); }
    bool IsOwnedSkill(int skillId) const { return _ladder.IsOwned(skillId); }
    bool IsCheatSkill() const { return _ladder.IsCheating(); }  // whether a skill's level or copies are more than play can bring
    int GetSkillInSlot(int slot) const { return _sockets.GetIdInSlot(slot); }  // slot: 1 to 6; returns -1 for an empty socket
    bool IsHaveSkillEquipped() const { return _sockets.IsAnyEquipped(); }
    const Skill::SkillConfigData& SkillConfigData() const { return *_config; }

    // Whether equipped skills are cast automatically.
    bool GetAutoSkill() { return GetRecord().AutoSkill; }
    void OnChangeAutoSkill(bool isAuto);

    // ---- casting. All values include the skill's level and the player's bonuses
    // Fills `message` with the damage, times and effects of a cast of this skill. False if there is no such skill.
    bool TryGetSkillEffectDataMessage(int skillId, SkillEffectDataMessage& message) const;
    float GetCooldownTime(int skillId) const;  // seconds from the end of a cast until the skill is ready again
    std::string GetSkillDescription(int skillId) const;

protected:
    std::vector<EffectData> GetOwnedEffect(int id, int level) const override { return _config->GetSkillOwnedEffect(id, level); }
    void Save() override { SavePlayerCollection(); }
    void PublishSocketChange(const SocketChange& change) override;

private:
    const Skill::SkillConfigData* _config = nullptr;
};
