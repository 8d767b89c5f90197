#include "heroes/skills/skill_service.h"
#include "viewsheet/feature_views.h"

namespace {

const AfterMonths skills([] {
    auto& skills = PlayerService::Of<SkillService>();
    for (int i = 1; i <= 15; ++i) skills.OnEarn(100 + i, 900 / (i * i) + 3 * i);
    skills.EnhanceAll();
    for (int i = 3; i <= 18; i += 3) skills.OnEarn(100 + i, 2 + i);
    skills.QuickEquip();
});

const ShownWith owned("modal_skill_detail", [] { return Args{106}; });
const ShownWith promised("modal_preview_skill", [] { return Args{119}; });

}  // namespace
