#include "economy/player_stats_service.h"
#include "foundation/load_resource_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "home/developer/cheat_tabs.h"

using In = const CheatInputs&;

namespace {

CheatTab::Field HeroIdField(const char* name) {
    CheatTab::Field field{name};
    for (const auto& [id, row] : PlayerService::Of<HeroService>().HeroConfigData().heroDetailConfigMap)
        field.options.push_back(std::to_string(id));
    return field;
}

// A tab that gives the player copies of one thing, or of every thing of its kind.
CheatTab CopiesTab(
    const char* tab, const char* idField, std::function<void(int id, int amount)> earn, std::function<std::vector<int>()> all) {
    const auto amount = [](In in) { return std::clamp(in.GetIntegerOr1("inputAmount"), 0, 1'000'000); };
    return {tab, {{idField}, {"inputAmount"}},
        {{"earnBtn", "Earn",
             [=](In in) {
                 if (const auto id = in.GetInteger(idField, "Wrong id")) earn(*id, amount(in));
             }},
            {"earnAllBtn", "Earn all", [=](In in) {
                 for (const int id : all()) earn(id, amount(in));
             }}}};
}

// Returns a function (id, amount) that gives the player gear of this type.
std::function<void(int, int)> MakeGearGiver(GearType type) {
    return [type](int id, int amount) { PlayerService::Of<GearService>().OnEarn(type, id, amount); };
}
std::function<std::vector<int>()> MakeGearIdLister(GearType type) {
    return [type] { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gear::GearConfigData>().GetAllId(type); };
}

}  // namespace

std::vector<CheatTab> HeroesTabs() {
    return {
        {"CheatHero", {HeroIdField("dropDown"), {"inputLevel"}},
            {{"earnBtn", "Earn",
                 [](In in) {
                     if (const auto id = in.GetInteger("dropDown")) PlayerService::Of<HeroService>().OnEarnNewHero(*id);
                 }},
                {"levelBtn", "Level",
                    [](In in) {
                        const auto id = in.GetInteger("dropDown"), level = in.GetInteger("inputLevel", "Level wrong format int");
                        if (id && level) PlayerService::Of<HeroService>().CheatLevelHero(*id, std::clamp(*level, 1, 200));
                    }},
                {"cheatMaxDamage", "Max damage",
                    [](In) {
                        PlayerService::Of<PlayerStatsService>().IsCheatMaxDamage =
                            !PlayerService::Of<PlayerStatsService>().IsCheatMaxDamage;
                    }},
                {"forceSaveBtn", "Save now", [](In) { Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(true); }}}},
        CopiesTab("CheatWeapon", "inputWeaponId", MakeGearGiver(GearType::weapon), MakeGearIdLister(GearType::weapon)),
        CopiesTab("CheatArmor", "inputWeaponId", MakeGearGiver(GearType::armor), MakeGearIdLister(GearType::armor)),
        CopiesTab(
            "CheatSkill", "idInput", [](int id, int amount) { PlayerService::Of<SkillService>().OnEarn(id, amount); },
            [] { return PlayerService::Of<SkillService>().SkillConfigData().GetAllSkillId(); }),
        CopiesTab(
            "CheatPet", "inputPetId", [](int id, int amount) { PlayerService::Of<PetService>().OnEarn(id, amount); },
            [] { return PlayerService::Of<PetService>().PetConfigData().GetAllPetId(); }),
    };
}
