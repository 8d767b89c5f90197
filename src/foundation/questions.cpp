#include "foundation/questions.h"

#include <initializer_list>

Questions::~Questions() = default;

// Notes for each Question, by which one subsystem asks another, which of the player's saved collections the answer comes from. Once that
// collection has a service, a missing answer is logged as an error.
Questions::Questions() {
    const struct {
        const char* collection;
        std::initializer_list<AnyQuestion*> questions;  // the members of Questions that are answered from this collection
    } about[] = {
        {"player_quests", {&currentMainQuestId}},
        {"player_campaign", {&maxCampaignStage, &stageLabel, &stageInSave}},
        {"player_minigame", {&miniGameFloor, &clearedTowerCells}},
        {"player_research", {&totalResearchLevel}},
        {"player_dungeons", {&traitDungeonLevel, &dungeonLevel}},
        {"player_gacha", {&gachaPulls}},
        {"player_world_land", {&landLevel}},
        {"player_relics", {&relicsDiscovered}},
        {"player_artifact", {&isAnyArtifactUnlocked}},
        {"player_gears", {&wornWeapon, &wornArmor}},
        {"player_rings", {&wornRing}},
        {"player_heroes", {&heroLevelsInSave, &isHeroOwned}},
        {"player_ads", {&hasRemovedAds}},
        {"player_shop", {&hasClaimedFirstPurchase, &isHeroInShopBundle, &surpriseGiftSeconds}},
        {"player_battle_pass", {&hasBattlePass, &canBattlePassLevelUp, &isHeroInBattlePass}},
        {"player_flame_born_pass", {&hasFlameBornPass, &canFlameBornPassLevelUp, &isHeroInFlameBornPass}},
        {"player_event_letter", {&droppedLetters}},
        {"player_diary", {&isDiaryOpen}},
        {"player_mastery", {&earnMasteryPoints, &earnAscensionPoints}},
    };
    for (const auto& [collection, questions] : about)
        for (AnyQuestion* question : questions) question->collection = collection;
}

void AnyQuestion::ReportUnanswered() const {
    const auto& hasService = Asked().hasService;
    if (collection && hasService && hasService(collection))
        engine::LogError("a question about {} has no answer, though it has a service", collection);
}
