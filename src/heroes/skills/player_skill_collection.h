#pragma once
#include "playerdata/base_player_component.h"

struct PlayerSkill {
    int32_t SkillId = 0;
    int32_t Number = 0;  // copies not yet spent on levels
    int32_t Level = 0;
    DESCRIBE(PlayerSkill, (SkillId, Key("skill_id")), (Number, Key("number")), (Level, Key("level")))
};

struct PlayerSkillSlot {
    int32_t SkillSlot = 0;
    int32_t SkillId = -1;  // the skill in this socket; -1 when it is empty
    DESCRIBE(PlayerSkillSlot, (SkillSlot, Key("slot")), (SkillId, Key("skill_id")))
};

// The player's skills, the sockets with the equipped ones, and whether these are cast automatically.
struct PlayerSkillCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerSkill> SkillOwned;
    engine::Dictionary<int32_t, PlayerSkillSlot> SkillSlots;
    bool AutoSkill = true;
    DESCRIBE(PlayerSkillCollection, (SkillOwned, Key("skill_owned")), (SkillSlots, Key("skill_slot")), (AutoSkill, Key("auto_skill")))
};
