#include "heroes/skills/register_skills.h"

#include "economy/item_random_service.h"
#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/singleton.h"
#include "heroes/linking/item_linking_service.h"
#include "heroes/skills/skill_service.h"
#include "heroes/skills/skill_views.h"

void RegisterSkills(engine::Game& game) {
    game.GetTemplates().Register<SkillElement, SheetSkillUI, ModalSkillDetail>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Skill::SkillConfigData>();
    PlayerService::Register<SkillService>(3);
    PlayerSaveLoadService::Slot<PlayerSkillCollection>("player_skills");
    ResourceService::SetOwner(ResourceType::skill, [](const ResourceItem& item) {
        PlayerService::Of<SkillService>().OnEarn(item.ResourceId, item.ResourceBigNumber.GetValueInInteger());
    });
    KnownIds::Set(ResourceType::skill, [](int id) { return PlayerService::Of<SkillService>().Ladder().IsKnown(id); });
    RarityService::Register(
        ResourceType::skill, +[](int id) { return Skill::SkillConfigData::Load().GetRarityType(id); });
    Singleton::Of<ItemRandomService>().SetRarityData(
        ResourceType::skill, [] { return Skill::SkillConfigData::Load().GetSkillRarityData(); });
    ItemLinkingService::RegisterItems(
        ItemLinkingType::skill, []() -> const CollectibleLadder& { return PlayerService::Of<SkillService>().Ladder(); });
    EffectService::SetSource(
        EffectSource::SKILL, []() -> const EffectList& { return PlayerService::Of<SkillService>().GetTotalOwnedEffect(); });
}
