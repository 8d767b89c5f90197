#include "home/developer/cheat_tabs.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "analytics/tool_tracking_service.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/chest_type.h"
#include "economy/gacha_type.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/ui_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "growth/traits/trait_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "playerdata/player_auth_service.h"
#include "shop/offers/segment_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "shop/summon/gacha_service.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/mine/field/mine_field.h"
#include "sidemodes/mine/miner_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "social/quests/quest_service.h"

using In = const CheatInputs&;

// ---------------------------------------------------------------- what was typed

const std::string& CheatInputs::Text(std::string_view field) const {
    static const std::string none;
    const auto found = _texts.find(field);
    return found == _texts.end() ? none : found->second;
}

std::optional<int> CheatInputs::Whole(std::string_view field, std::string_view toast) const {
    std::string_view text = Text(field);
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) return number;
    if (!toast.empty()) UIService::ShowToastNotification(std::string(toast));
    return std::nullopt;
}

double CheatInputs::RealOr1(std::string_view field) const {
    const std::string& text = Text(field);
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return end == text.c_str() || *end || !std::isfinite(number) ? 1.0 : number;
}

// ---------------------------------------------------------------- the tabs

namespace {

template <class T>
T& Of() {
    return PlayerService::Of<T>();
}

template <class E>
CheatTab::Field Choice(const char* name) {
    std::vector<engine::EnumInfo::Member> members(engine::EnumMembers<E>().begin(), engine::EnumMembers<E>().end());
    std::ranges::stable_sort(members, {}, [](const auto& member) { return static_cast<uint32_t>(member.value); });
    CheatTab::Field field{name};
    for (const auto& member : members) field.options.emplace_back(member.name);
    return field;
}

CheatTab::Field HeroIds(const char* name) {
    CheatTab::Field field{name};
    for (const auto& [id, row] : Of<HeroService>().HeroConfigData().heroDetailConfigMap) field.options.push_back(std::to_string(id));
    return field;
}

void Give(const std::vector<ResourceItem>& rewards) {
    const auto opened = ResourceService::GetRewardConverted(rewards);
    ResourceService::AddAll(opened, EarnSource::cheat, "", ResourceFromType::cheat);
    UIService::ShowRewards(opened, true, false, false);
}

// Copies of one thing, or of all its kind. Fewer than one is nothing.
CheatTab Copies(const char* tab, const char* idField, std::function<void(int id, int amount)> earn, std::function<std::vector<int>()> all) {
    const auto amount = [](In in) { return std::clamp(in.WholeOr1("inputAmount"), 0, 1'000'000); };
    return {tab, {{idField}, {"inputAmount"}},
        {{"earnBtn", "Earn",
             [=](In in) {
                 if (const auto id = in.Whole(idField, "Wrong id")) earn(*id, amount(in));
             }},
            {"earnAllBtn", "Earn all", [=](In in) {
                 for (const int id : all()) earn(id, amount(in));
             }}}};
}

std::function<void(int, int)> EarnGear(GearType type) {
    return [type](int id, int amount) { Of<GearService>().OnEarn(type, id, amount); };
}
std::function<std::vector<int>()> AllGear(GearType type) {
    return [type] { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gear::GearConfigData>().GetAllId(type); };
}

void DeletePlayer() {
    UIService::OpenModalPopupWarning(
        [] {
            [](PlayerSaveLoadService& saves) -> Task<> {
                if (!co_await saves.DeletePlayerAsync())
                    UIService::ShowToastNotification("The cloud does not give this player up. Nothing was deleted.");
                else UIService::ShowToastNotification("Deleted. Close the game now.");
            }(Singleton::Of<PlayerSaveLoadService>())
                                                    .Forget();
        },
        "Delete this player, here and in the cloud?")
        .Forget();
}

// As the field's own way in does it: the stage first, then the start.
Task<> EnterMine(MineGamePlayMessage start) {
    co_await Singleton::Of<GameplayModeController>().OpenGameplayModeAsync(GameplayMode::mine);
    co_await UIService::CloseAllModalsAsync();
    Pub(nullptr, MessageId::on_play_miner_by_cheat, start);
}

CheatTab PassTab(const char* name, FeatureType feature) {
    return {name, {{"inputLevel"}, {"inputExp"}},
        {{"earnLevelBtn", "Level", [=](In in) { Pass::Of(feature).CheatLevel(in.WholeOr1("inputLevel")); }},
            {"earnExpBtn", "Experience", [=](In in) { Pass::Of(feature).AddExp(std::max(0, in.WholeOr1("inputExp"))); }}}};
}

std::vector<CheatTab> MakeTabs() {
    const auto reload = [](In in) {
        UIService::OpenActivityAsync(
            ActivityType::activity_reload_game, true, UiConstant::Activities, {in.Text("documentName"), in.IsOn("toggle")})
            .Forget();
    };
    return {
        {"CheatMoney", {Choice<MoneyType>("dropDown"), Choice<UnitType>("unitTypeDropDown"), {"idInput"}},
            {{"addMoneyBtn", "Set",
                 [](In in) {
                     const auto amount = in.Whole("idInput", "Value wrong format int");
                     if (amount)
                         Of<MoneyService>().SetMoney(
                             in.Chosen<MoneyType>("dropDown"), BigNumber(in.Chosen<UnitType>("unitTypeDropDown"), std::max(0, *amount)));
                 }},
                {"subMoneyBtn", "Subtract",
                    [](In in) {
                        const auto amount = in.Whole("idInput", "Value wrong format int");
                        if (amount)
                            Of<MoneyService>().SubMoney(in.Chosen<MoneyType>("dropDown"),
                                BigNumber(in.Chosen<UnitType>("unitTypeDropDown"), std::max(0, *amount)), SpendSource::cheat, "");
                    }}}},
        {"CheatHero", {HeroIds("dropDown"), {"inputLevel"}},
            {{"earnBtn", "Earn",
                 [](In in) {
                     if (const auto id = in.Whole("dropDown")) Of<HeroService>().OnEarnNewHero(*id);
                 }},
                {"levelBtn", "Level",
                    [](In in) {
                        const auto id = in.Whole("dropDown"), level = in.Whole("inputLevel", "Level wrong format int");
                        if (id && level) Of<HeroService>().CheatLevelHero(*id, std::clamp(*level, 1, 200));
                    }},
                {"cheatMaxDamage", "Max damage",
                    [](In) { Of<PlayerStatsService>().IsCheatMaxDamage = !Of<PlayerStatsService>().IsCheatMaxDamage; }},
                {"forceSaveBtn", "Save now", [](In) { Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(true); }}}},
        Copies("CheatWeapon", "inputWeaponId", EarnGear(GearType::weapon), AllGear(GearType::weapon)),
        Copies("CheatArmor", "inputWeaponId", EarnGear(GearType::armor), AllGear(GearType::armor)),
        Copies(
            "CheatSkill", "idInput", [](int id, int amount) { Of<SkillService>().OnEarn(id, amount); },
            [] { return Of<SkillService>().SkillConfigData().GetAllSkillId(); }),
        Copies(
            "CheatPet", "inputPetId", [](int id, int amount) { Of<PetService>().OnEarn(id, amount); },
            [] { return Of<PetService>().PetConfigData().GetAllPetId(); }),
        {"CheatZodiac", {{"inputId"}, {"inputValue"}},
            {{"addStarBtn", "Star",
                 [](In in) {
                     const auto id = in.Whole("inputId", "Wrong id"), count = in.Whole("inputValue", "Wrong id");
                     if (id && count && *count > 0 && Of<ZodiacService>().ZodiacConfig().GetStarConfigData(*id))
                         Give({{ResourceType::zodiac_star, *id, *count}});
                 }},
                {"addAllStarBtn", "All stars",
                    [](In in) {
                        std::vector<ResourceItem> stars;
                        for (const auto& star : Of<ZodiacService>().ZodiacConfig().stars)
                            stars.emplace_back(ResourceType::zodiac_star, star.id, std::clamp(in.WholeOr1("inputValue"), 1, 1000));
                        Give(stars);
                    }}}},
        {"CheatStat", {Choice<EnhanceStatType>("dropDown"), {"idInput"}},
            {{"setLevelBtn", "Level",
                [](In in) {
                    if (const auto level = in.Whole("idInput", "Level id wrong format int"))
                        Of<PlayerStatsService>().CheatStatLevel(in.Chosen<EnhanceStatType>("dropDown"), std::max(1, *level));
                }}}},
        {"CheatTrait", {{"inputLevel"}, {"inputProgress"}},
            {{"btnUpdateTraitLevel", "Level", [](In in) { Of<TraitService>().CheatTraitLevel(in.WholeOr1("inputLevel")); }},
                {"btnUpdateTraitProgress", "Progress",
                    [](In in) { Of<TraitService>().CheatTraitProgress(in.WholeOr1("inputProgress")); }}}},
        {"CheatMasterty", {{"_inputField"}},
            {{"_earnBtn", "Earn",
                 [](In in) {
                     if (const auto points = in.Whole("_inputField", "Value wrong format int"))
                         Of<MasteryService>().Mastery().Earn(std::max(0, *points));
                 }},
                {"_removeBtn", "Remove",
                    [](In in) {
                        if (const auto points = in.Whole("_inputField", "Value wrong format int"))
                            Of<MasteryService>().Mastery().Earn(-std::clamp(*points, 0, Of<MasteryService>().Mastery().Points()));
                    }}}},
        {"CheatCampaign", {{"idInput"}},
            {{"setLevelBtn", "Go to stage",
                [](In in) {
                    const auto stage = in.Whole("idInput", "stage Id wrong format int");
                    if (stage && !Of<CampaignService>().CheatState(*stage)) UIService::ShowToastNotification("stage Id wrong format int");
                    else if (stage) Pub(nullptr, MessageId::campaign_reach_new_max_stage);
                }}}},
        {"CheatGameplayMode", {Choice<GameplayMode>("dropDown"), {"levelInput"}},
            {{"setDungeonBtn", "Enter",
                [](In in) {
                    const auto mode = in.Chosen<GameplayMode>("dropDown");
                    if (const auto level = in.Whole("levelInput"))
                        Of<DungeonService>().CheatSelectedDungeonLevel(mode, std::max(1, *level));
                    UIService::CloseModal();
                    Singleton::Of<GameplayModeController>().OpenGameplayMode(mode);
                }}}},
        {"CheatEventAngryGiant", {{"levelInput"}, {"rankInput"}, {"trophyInput"}},
            {{"setEventAngryGiantBtn", "Rank and level",
                 [](In in) {
                     const auto level = in.Whole("levelInput", "Wrong level");
                     const auto rank = level ? in.Whole("rankInput", "Wrong rank") : std::nullopt;
                     if (rank) Of<EventAngryGiantService>().CheatSetRankAndLevel(static_cast<EventAngryGiantService::Rank>(*rank), *level);
                 }},
                {"setEventTrophyBtn", "Trophies",
                    [](In in) {
                        if (const auto trophy = in.Whole("trophyInput", "Wrong trophy"))
                            Of<EventAngryGiantService>().CheatSetTrophy(*trophy);
                    }},
                {"reRollBotTrophyBtn", "New rivals", [](In) { Of<EventAngryGiantService>().CheatReRollBotTrophy(); }}}},
        {"CheatMiniGame", {{"inputLevel"}},
            {{"openGateRateBtn", "Floor", [](In in) { Of<MiniGameService>().SetLevelMiniGame(std::max(1, in.WholeOr1("inputLevel"))); }}}},
        {"CheatWorldLand", {{"expAdd"}},
            {{"cheatWorldExp", "Experience", [](In in) { Of<WorldLandService>().CheatWorldExp(std::max(0, in.WholeOr1("expAdd"))); }},
                {"cheatAllLands", "All lands", [](In) { Of<WorldLandService>().CheatUnlockAllLand(); }}}},
        {"CheatMine", {{"inputArea"}, {"inputLevel"}},
            {{"unlockAreaBtn", "Unlock area",
                 [](In in) {
                     Of<MinerService>().CheatUnlockArea(std::max(1, in.WholeOr1("inputArea")), std::max(1, in.WholeOr1("inputLevel")));
                 }},
                {"enterBtn", "Enter",
                    [](In in) {
                        EnterMine({std::max(1, in.WholeOr1("inputArea")), std::max(1, in.WholeOr1("inputLevel"))}).Forget();
                    }}}},
        {"CheatGacha", {Choice<GachaType>("dropDown"), {"inputGachaLevel"}},
            {{"setLevelBtn", "Level",
                 [](In in) {
                     Of<GachaService>().CheatLevelGacha(
                         in.Chosen<GachaType>("dropDown"), std::clamp(in.WholeOr1("inputGachaLevel"), 1, 10));
                 }},
                {"resetAds", "Reset ads", [](In) { Of<GachaService>().RefreshNumberOfWatchAds(); }}}},
        {"GachaChestCheat", {Choice<GachaChestType>("dropDown")},
            {{"openBtn", "Open",
                [](In in) {
                    Give({{ResourceType::gacha_chest, static_cast<int32_t>(in.Chosen<GachaChestType>("dropDown")), 1}});
                }}}},
        PassTab("CheatBattlePass", FeatureType::battle_pass),
        PassTab("CheatFlameBornPass", FeatureType::flame_born_pass),
        {"CheatResearch", {}, {{"_resetAdBtn", "Reset ads", [](In) { Of<AlchemyService>().RefreshAds(); }}}},
        {"CheatQuest", {{"_inputMainQuestId"}},
            {{"_setMainQuestBtn", "Main quest", [](In in) { Of<QuestService>().CheatMainQuest(in.WholeOr1("_inputMainQuestId")); }},
                {"_resetDailyQuestBtn", "New call sheet",
                    [](In) { Of<QuestService>().DailyQuestNewService().RefreshDailyQuest(), Of<QuestService>().SavePlayerCollection(); }}}},
        {"CheatSegment", {{"idInput"}},
            {{"setGroupBtn", "Load",
                [](In in) {
                    [](std::string player) -> Task<> {
                        co_await Of<SegmentService>().LoadPlayerSegment(player);
                        UIService::ShowToastNotification("Load Segment data success");
                    }(in.Text("idInput"))
                                                  .Forget();
                }}}},
        {"CheatOnlineTime", {{"inputTimeCheat"}},
            {{"addTimeCheatBtn", "Add seconds",
                [](In in) {
                    Of<PlayerAuthService>().SetPlayerOnlineTime(static_cast<int64_t>(std::clamp(in.RealOr1("inputTimeCheat"), 0.0, 1e9)));
                    UIService::ShowToastNotification(fmt::format("Online Time: {:.0f}", Of<PlayerAuthService>().GetPlayerOnlineTime()));
                }}}},
        {"CheatTime", {{"inputTimeCheat"}},
            {{"addTimeCheatBtn", "Clock ahead",
                [](In in) { TimeService::CheatTime() += std::clamp(in.RealOr1("inputTimeCheat"), -1e9, 1e9); }}}},
        {"CheatToolPlayTest", {},
            {{"startSessionBtn", "Start", [](In) { ToolTrackingService::StartSession(); }},
                {"endSessionBtn", "End and write", [](In) { ToolTrackingService::EndSession(); }}}},
        {"CheatToolSaveLoad", {{"documentName"}, {"toggle", {"off", "on"}}},
            {{"loadBtn", "Load", reload},
                {"saveBtn", "Save",
                    [](In in) { Singleton::Of<PlayerSaveLoadService>().BindDataToSave(in.Text("documentName")).Forget(); }}}},
        {"CheatDelete", {}, {{"deleteBtn", "Delete player", [](In) { DeletePlayer(); }}}},
    };
}

}  // namespace

const std::vector<CheatTab>& GetCheatTabs() {
    struct Tabs {
        std::vector<CheatTab> all = MakeTabs();
    };
    return Singleton::Of<Tabs>().all;
}
