#include "heroes/skills/skill_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress skills([] {
    auto& skills = PlayerService::Of<SkillService>();
    for (int i = 1; i <= 15; ++i) skills.OnEarn(100 + i, 900 / (i * i) + 3 * i);
    skills.EnhanceAll();
    for (int i = 3; i <= 18; i += 3) skills.OnEarn(100 + i, 2 + i);
    skills.QuickEquip();
});

const ViewArguments owned("modal_skill_detail", [] { return Args{106}; });
const ViewArguments skillPreview("modal_preview_skill", [] { return Args{119}; });

}  // namespace
