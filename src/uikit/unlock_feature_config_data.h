#pragma once
// What opens each feature. All conditions of a row must hold; a feature without a row is open from the start.
#include <string>
#include <vector>

#include "uikit/feature_type.h"

ENUM(UnlockConditionType, quest = 1, campaign, mini_game_floor, artifact)

namespace UnlockFeature {

struct UnlockConditionCsv {
    UnlockConditionType unlockCondition = UnlockConditionType::quest;
    int32_t conditionValue = 0;  // a main quest, a stage (10307: first difficulty, map 3, stage 7) or a floor of the Fly Tower
    DESCRIBE(UnlockConditionCsv, unlockCondition, conditionValue)
};

struct UnlockFeatureCsv {
    FeatureType featureType = FeatureType::none;
    std::string page;              // key of the feature's view; empty if it has none of its own
    bool unlockedContent = false;  // whether a card announces the feature when it opens
    std::vector<UnlockConditionCsv> conditions;
    std::string scene, figure;  // background and figure of the card that announces the feature
    float figureScale = 1;      // multiplies the usual size of the figure
    bool HasPage() const;       // whether its page exists; without it the feature stays locked and is not announced
    DESCRIBE(UnlockFeatureCsv, featureType, page, unlockedContent, conditions, scene, figure, figureScale)
};

struct UnlockFeatureConfigData {
    std::vector<UnlockFeatureCsv> features;
    engine::Dictionary<FeatureType, UnlockFeatureCsv> unlockFeatureMap;
    DESCRIBE(UnlockFeatureConfigData, features)

    void Convert();  // fills unlockFeatureMap: of several rows for a feature, the first one whose page exists counts
    bool TryGetUnlockFeatureData(FeatureType featureType, UnlockFeatureCsv& unlockFeatureData) const;
    std::vector<const UnlockFeatureCsv*> GetUnlockFeatureDataByConditionType(UnlockConditionType conditionType) const;
};

}  // namespace UnlockFeature
