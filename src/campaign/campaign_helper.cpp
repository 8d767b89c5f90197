#include "campaign/campaign_helper.h"

#include <algorithm>

#include "foundation/localize_service.h"

using namespace CampaignConstant;

// A number that grows by one from each stage to the next, for counting the stages between two of them.
static int Ordinal(int stage) {
    return (CampaignHelper::GetDifficulty(stage) * LEVEL_MEDIUM_MAX + CampaignHelper::GetMap(stage)) * LEVEL_MINI_MAX +
           CampaignHelper::GetStageInMap(stage);
}

bool CampaignHelper::IsStage(int number) {
    const int map = GetMap(number), mini = GetStageInMap(number);
    return number >= GetFirstDefaultCampaignLevel() && GetDifficulty(number) <= DIFFICULTY_MAX && map >= LEVEL_MIN &&
           map <= LEVEL_MEDIUM_MAX && mini >= LEVEL_MIN && mini <= LEVEL_MINI_MAX;
}

int CampaignHelper::GetNearestStage(int number) {
    if (number < GetFirstDefaultCampaignLevel() || GetDifficulty(number) > DIFFICULTY_MAX) return GetFirstDefaultCampaignLevel();
    return CalculateCampaignLevel(GetDifficulty(number), std::clamp(GetMap(number), LEVEL_MIN, LEVEL_MEDIUM_MAX),
        std::clamp(GetStageInMap(number), LEVEL_MIN, LEVEL_MINI_MAX));
}

int CampaignHelper::GetNextCampaignLevel(int currentLevel) {
    if (GetStageInMap(currentLevel) < LEVEL_MINI_MAX) return currentLevel + 1;
    if (GetMap(currentLevel) < LEVEL_MEDIUM_MAX)
        return CalculateCampaignLevel(GetDifficulty(currentLevel), GetMap(currentLevel) + 1, LEVEL_MIN);
    return GetDifficulty(currentLevel) < DIFFICULTY_MAX ? CalculateCampaignLevel(GetDifficulty(currentLevel) + 1, LEVEL_MIN, LEVEL_MIN)
                                                        : currentLevel;
}

int CampaignHelper::GetPreviousCampaignLevel(int currentLevel) {
    if (currentLevel <= GetFirstDefaultCampaignLevel()) return GetFirstDefaultCampaignLevel();
    if (GetStageInMap(currentLevel) > LEVEL_MIN) return currentLevel - 1;
    if (GetMap(currentLevel) > LEVEL_MIN)
        return CalculateCampaignLevel(GetDifficulty(currentLevel), GetMap(currentLevel) - 1, LEVEL_MINI_MAX);
    return CalculateCampaignLevel(GetDifficulty(currentLevel) - 1, LEVEL_MEDIUM_MAX, LEVEL_MINI_MAX);
}

int CampaignHelper::GetLevelGap(int firstLevel, int secondLevel) { return std::max(0, Ordinal(secondLevel) - Ordinal(firstLevel)); }

std::string CampaignHelper::GetLocalizeStage(int currentLevel) {
    const CampaignDifficultLevel level = GetDifficultLevel(currentLevel);
    const std::string name = LocalizeService::GetLocalizedString(engine::EnumName(level));
    if (level != CampaignDifficultLevel::endless)
        return engine::Format("{0} {1}-{2}", {name, GetMap(currentLevel), GetStageInMap(currentLevel)});
    const int round = GetDifficulty(currentLevel) - static_cast<int>(CampaignDifficultLevel::legendary);
    return engine::Format("{0}-{1} {2}-{3}", {name, round, GetMap(currentLevel), GetStageInMap(currentLevel)});
}
