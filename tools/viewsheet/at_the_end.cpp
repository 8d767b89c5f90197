// What a player has after years: everything there is, at its last level. For --end.
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "growth/boosters/booster_service.h"
#include "growth/relics/artifact_service.h"
#include "growth/relics/relic_service.h"
#include "growth/ring_service.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "growth/traits/trait_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/linking/item_linking_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "shop/passes/pass.h"
#include "shop/summon/gacha_service.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/mine/miner_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "social/quests/quest_service.h"
#include "viewsheet/feature_views.h"

namespace {

// The player's service of class T.
template <class T>
T& Of() {
    return PlayerService::Of<T>();
}

void GiveMoney() {
    for (const auto& type : engine::EnumMembers<MoneyType>())
        if (type.value > 0) Of<MoneyService>().SetMoney(static_cast<MoneyType>(type.value), BigNumber(UnitType::C, 999));
    Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::ZZ, 900));
    Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::B, 1.25));
}

void Learn(TalentTree& tree, int levels) {
    while (levels-- > 0 && tree.Learn(tree.GetFirstNodeToLearn()).IsSuccess()) {}
}

void GiveAndEnhanceCollectibles() {
    constexpr int kEnough = 700;
    for (const GearType type : {GearType::weapon, GearType::armor}) {
        for (int id = 1; id <= 21; ++id) Of<GearService>().OnEarn(type, id, kEnough);
        Of<GearService>().EnhanceAll(type);
        Of<GearService>().QuickEquip(type);
    }
    for (const int id : Of<SkillService>().SkillConfigData().GetAllSkillId()) Of<SkillService>().OnEarn(id, kEnough);
    Of<SkillService>().EnhanceAll();
    Of<SkillService>().QuickEquip();
    for (const int id : Of<PetService>().PetConfigData().GetAllPetId()) Of<PetService>().OnEarn(id, kEnough);
    Of<PetService>().EnhanceAll();
    Of<PetService>().QuickEquip();
    for (const ItemLinkingType type : ITEM_LINKING_TYPES)
        for (const auto& [id, set] : Of<ItemLinkingService>().GetSets(type))
            while (Of<ItemLinkingService>().EnhanceLinkingByTab(type, id)) {}
}

void SetCurioLevelsTo100(CurioCollection& curios) {
    for (const int id : curios.Config().GetAllId()) curios.CheatLevel(id, 100);
}

}  // namespace

void GiveEverythingAtLastLevel() {
    Of<CampaignService>().CheatState(101010);
    GiveMoney();
    for (const auto& [id, row] : Of<HeroService>().HeroConfigData().heroDetailConfigMap) {
        Of<HeroService>().OnEarnNewHero(id);
        Of<HeroService>().CheatLevelHero(id, 200);
    }
    Of<HeroService>().ReloadHeroOwnedEffects();
    for (int i = 1; i < ENHANCE_STAT_TYPE_COUNT; ++i) {
        const auto line = static_cast<EnhanceStatType>(i);
        Of<PlayerStatsService>().CheatStatLevel(line, Of<PlayerStatsService>().GetHeroUpgradeStatsCsv(line).maxLevel);
    }
    GiveAndEnhanceCollectibles();
    Of<MasteryService>().Mastery().Earn(3000);
    Learn(Of<MasteryService>().Mastery(), 3000);
    Of<MasteryService>().Ascension().Earn(3000);
    Learn(Of<MasteryService>().Ascension(), 3000);
    for (int level = 0; level < 300; ++level) Learn(Of<AlchemyService>(), 1), Of<AlchemyService>().ReduceTimeByGem();
    Of<AlchemyService>().TakeUnannouncedResearchId();
    SetCurioLevelsTo100(Of<RelicService>());
    SetCurioLevelsTo100(Of<ArtifactService>());
    Of<TraitService>().CheatTraitLevel(Of<TraitService>().LevelMax());
    Of<TraitService>().TryRollNewTraits();
    Of<TraitService>().UpdateTraits();
    for (const auto& star : Of<ZodiacService>().ZodiacConfig().stars) {
        Of<ZodiacService>().OnReceiveZodiacStar(star.id, 100);
        for (const int item : Of<ZodiacService>().GetItemIdStarCanEquip(star.id))
            if (Of<ZodiacService>().OnEquipItemToStar(star.id, item).IsSuccess()) break;
    }
    Of<ZodiacService>().OnReceiveZodiacExp(10'000'000);
    for (int i = 0; i < 30; ++i) {
        PlayerRing ring{.Id = Of<RingService>().NewRingId(), .Rarity = RarityEnum::exotic, .Level = 130, .Star = 90};
        for (int line = 0; line < 5; ++line)
            ring.RingEffects.push_back({EffectType::stat_change, EffectTarget::hero, CalculationType::multiply_add,
                static_cast<int>(line % 2 ? StatType::health : StatType::attack), 1.2f, -1, 0});
        const int64_t id = Of<RingService>().OnEarnRing(ring).Id;
        if (i == 0) Of<RingService>().EquipRing(id);
    }
    for (const auto& type : engine::EnumMembers<BoosterType>())
        for (int take = 0; take < 70; ++take) Of<BoosterService>().OnReceiveBooster(static_cast<int>(type.value));
    Of<WorldLandService>().CheatWorldExp(int64_t{1} << 50);
    Of<WorldLandService>().CheatUnlockAllLand();
    for (const auto& [id, row] : Of<WorldLandService>().Config().landDataMap)
        while (Of<WorldLandService>().OnEnhanceLand(id).IsSuccess()) {}
    while (Of<WorldLandService>().ClaimWorldQuest().IsSuccess()) {}
    Of<MiniGameService>().SetLevelMiniGame(1'000'000);
    Of<QuestService>().CheatMainQuest(1'000'000);
    for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet}) Of<GachaService>().CheatLevelGacha(pool, 20);
    for (const FeatureType pass : {FeatureType::battle_pass, FeatureType::flame_born_pass}) Pass::Of(pass).CheatLevel(1000);
    GiveMoney();
}
