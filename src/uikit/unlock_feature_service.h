#pragma once
// Which features are open now, what opens the others, and word of those that have just opened. What is open is not saved: it follows
// from how far the player has come. Reached with Singleton::Of<UnlockFeatureService>().
#include <set>
#include <string>

#include "foundation/messages.h"
#include "uikit/unlock_feature_config_data.h"

// Whether a feature is open, and if not, what opens it.
struct UnlockFeatureMessage {
    bool IsUnlocked = false;
    std::string UnlockLocalizedMessage;  // tells the player what opens the feature; empty if it is open
};

class UnlockFeatureService {
public:
    UnlockFeatureService();
    ~UnlockFeatureService();
    bool IsUnlocked(FeatureType featureType);
    UnlockFeatureMessage GetUnlockFeatureData(FeatureType featureType);
    const UnlockFeature::UnlockFeatureCsv* Find(FeatureType featureType) const {
        return _unlockFeatureConfigData.unlockFeatureMap.Find(featureType);
    }
    FeatureType NextFeature();      // the next feature that the campaign opens and a card announces; none when all of them are open
    void ReloadData();              // called when another save was chosen
    void AnnounceMissedFeatures();  // queues the cards of features that opened before the player left the game, and were not shown yet

private:
    using Row = UnlockFeature::UnlockFeatureCsv;
    static bool IsMeetCondition(const UnlockFeature::UnlockConditionCsv& condition);
    static bool IsUnlocked(const Row& row);
    static std::string GetLocalizedUnlockMessage(const Row& row);
    void WatchArtifacts();     // calls OnWorldLandChange() at each change of a land, until a feature that needs an artifact has opened
    void OnWorldLandChange();  // announces the features that open with the first artifact, if a land's level has brought it
    // Announces the features that open because the player has reached the quest, stage or floor `value`. Returns whether there are any.
    bool OnReached(UnlockConditionType type, int value);
    static void Announce(FeatureType feature);
    // Publishes that these features have opened, and announces the first one that has a card for it.
    void UnlockNewFeature(const std::vector<FeatureType>& features);

    const UnlockFeature::UnlockFeatureConfigData& _unlockFeatureConfigData;
    std::set<FeatureType> _unlockedFeatures;
    std::vector<ISubscription> _subscriptions, _artifactSubs;  // _artifactSubs: to the changes of lands, see WatchArtifacts()
};
