#include "uikit/unlock_feature_service.h"

#include <algorithm>

#include "analytics/tool_tracking_service.h"
#include "engine/format.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

extern const ModalType modal_on_unlock_feature;

using UnlockFeature::UnlockConditionCsv, UnlockFeature::UnlockFeatureConfigData, UnlockFeature::UnlockFeatureCsv;

// Whether the page that the row names exists. True for a row that names none.
bool UnlockFeatureCsv::HasPage() const { return page.empty() || FeatureGate::HasView(page); }

void UnlockFeatureConfigData::Convert() {
    for (const auto& row : features) {
        const auto* known = unlockFeatureMap.Find(row.featureType);
        if (!known || (!known->HasPage() && row.HasPage())) unlockFeatureMap[row.featureType] = row;
    }
}

bool UnlockFeatureConfigData::TryGetUnlockFeatureData(FeatureType featureType, UnlockFeatureCsv& unlockFeatureData) const {
    const auto* row = unlockFeatureMap.Find(featureType);
    unlockFeatureData = row ? *row : UnlockFeatureCsv();
    return row != nullptr;
}

std::vector<const UnlockFeatureCsv*> UnlockFeatureConfigData::GetUnlockFeatureDataByConditionType(UnlockConditionType conditionType) const {
    std::vector<const UnlockFeatureCsv*> rows;
    for (const auto& [type, row] : unlockFeatureMap)
        if (std::any_of(row.conditions.begin(), row.conditions.end(), [=](const auto& c) { return c.unlockCondition == conditionType; }))
            rows.push_back(&row);
    return rows;
}

// ---------------------------------------------------------------- how far the player is

bool UnlockFeatureService::IsMeetCondition(const UnlockConditionCsv& condition) {
    const Questions& ask = Asked();
    switch (condition.unlockCondition) {
        case UnlockConditionType::quest: return ask.currentMainQuestId() >= condition.conditionValue;
        case UnlockConditionType::campaign: return ask.maxCampaignStage() >= condition.conditionValue;
        case UnlockConditionType::mini_game_floor: return ask.miniGameFloor() >= condition.conditionValue;
        case UnlockConditionType::artifact: return ask.isAnyArtifactUnlocked();
    }
    return true;
}

bool UnlockFeatureService::IsUnlocked(const Row& row) {
    return row.HasPage() && std::all_of(row.conditions.begin(), row.conditions.end(), IsMeetCondition);
}

bool UnlockFeatureService::IsUnlocked(FeatureType featureType) {
    if (_unlockedFeatures.contains(featureType)) return true;
    const Row* row = _unlockFeatureConfigData.unlockFeatureMap.Find(featureType);
    if (!row) return true;
    // A player who has researched anything keeps the laboratory, even if its conditions do not hold.
    const bool open = IsUnlocked(*row) || (featureType == FeatureType::research && Asked().totalResearchLevel() >= 1);
    if (open) _unlockedFeatures.insert(featureType);
    return open;
}

UnlockFeatureMessage UnlockFeatureService::GetUnlockFeatureData(FeatureType featureType) {
    const Row* row = _unlockFeatureConfigData.unlockFeatureMap.Find(featureType);
    if (!row || _unlockedFeatures.contains(featureType)) return {true, {}};
    if (!IsUnlocked(*row)) return {false, GetLocalizedUnlockMessage(*row)};
    _unlockedFeatures.insert(featureType);
    return {true, {}};
}

FeatureType UnlockFeatureService::NextFeature() {
    FeatureType next = FeatureType::none;
    int first = INT32_MAX;
    for (const auto& [type, row] : _unlockFeatureConfigData.unlockFeatureMap) {
        if (!row.unlockedContent || !row.HasPage() || IsUnlocked(type)) continue;
        for (const auto& condition : row.conditions)
            if (condition.unlockCondition == UnlockConditionType::campaign && condition.conditionValue < first)
                first = condition.conditionValue, next = type;
    }
    return next;
}

std::string UnlockFeatureService::GetLocalizedUnlockMessage(const Row& row) {
    if (!row.HasPage()) return LocalizeService::GetLocalizedString("not_open_yet");
    for (const auto& condition : row.conditions) {
        if (IsMeetCondition(condition)) continue;
        const int value = condition.conditionValue;
        switch (condition.unlockCondition) {
            case UnlockConditionType::quest: return LocalizeService::GetLocalizedString("unlock_at_quest", {value});
            case UnlockConditionType::campaign:
                return LocalizeService::GetLocalizedString("unlock_at_campaign",
                    {Asked().stageLabel.AnswerOr(engine::Format("{0}-{1}", {value / 100 % 100, value % 100}), value)});
            case UnlockConditionType::mini_game_floor: return LocalizeService::GetLocalizedString("unlock_at_minigame", {value});
            case UnlockConditionType::artifact: return LocalizeService::GetLocalizedString("unlock_at_artifact");
        }
    }
    return {};
}

// ---------------------------------------------------------------- what has just opened

UnlockFeatureService::UnlockFeatureService()
    : _unlockFeatureConfigData(Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<UnlockFeatureConfigData>()) {
    _subscriptions = {
        Sub(this, MessageId::on_main_quest_new_created, [this](const Message& m) { OnReached(UnlockConditionType::quest, m.As<int>()); }),
        Sub(this, MessageId::campaign_reach_new_max_stage,
            [this](const Message&) { OnReached(UnlockConditionType::campaign, Asked().maxCampaignStage()); }),
        Sub(this, MessageId::mini_game_floor_unlocked,
            [this](const Message& m) { OnReached(UnlockConditionType::mini_game_floor, m.As<int>()); }),
        Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { ReloadData(); })};
    WatchArtifacts();
}

UnlockFeatureService::~UnlockFeatureService() {
    for (auto* list : {&_subscriptions, &_artifactSubs})
        for (ISubscription& s : *list) s.Unsubscribe();
}

void UnlockFeatureService::ReloadData() {
    _unlockedFeatures.clear();
    for (ISubscription& s : std::exchange(_artifactSubs, {})) s.Unsubscribe();
    WatchArtifacts();
}

void UnlockFeatureService::WatchArtifacts() {
    if (IsMeetCondition({UnlockConditionType::artifact, 0})) return;
    for (const MessageId id : {MessageId::land_enhanced_success, MessageId::land_unlocked_success})
        _artifactSubs.push_back(Sub(this, id, [this](const Message&) { OnWorldLandChange(); }));
}

// Announces the features that open with the first artifact, which a land's level unlocks. They may have further conditions, so the lands are
// watched until one of these features has opened.
void UnlockFeatureService::OnWorldLandChange() {
    if (!OnReached(UnlockConditionType::artifact, 0)) return;
    for (ISubscription& s : std::exchange(_artifactSubs, {})) s.Unsubscribe();
}

bool UnlockFeatureService::OnReached(UnlockConditionType type, int value) {
    std::vector<FeatureType> features;
    for (const Row* row : _unlockFeatureConfigData.GetUnlockFeatureDataByConditionType(type)) {
        const bool reached = type == UnlockConditionType::artifact ||
                             std::any_of(row->conditions.begin(), row->conditions.end(),
                                 [=](const auto& c) { return c.unlockCondition == type && c.conditionValue == value; });
        if (reached && IsUnlocked(*row)) features.push_back(row->featureType);
    }
    UnlockNewFeature(features);
    return !features.empty();
}

void UnlockFeatureService::UnlockNewFeature(const std::vector<FeatureType>& features) {
    if (features.empty()) return;
    Pub(this, MessageId::unlock_feature_has_new_unlocked, features);
    for (const FeatureType feature : features) {
        ToolTrackingService::TrackingFeatureUnlock(EnumName(feature));
        _unlockedFeatures.insert(feature);
        const Row* row = _unlockFeatureConfigData.unlockFeatureMap.Find(feature);
        if (!row || !row->unlockedContent) continue;
        PlayerService::Of<TutorialService>().AddNewFeature(feature);
        Announce(feature);
        return;
    }
}

// Queues the card that tells the player of a new feature. Each card waits for its own turn, so that the tap that closes one cannot close the next
// one unread.
void UnlockFeatureService::Announce(FeatureType feature) {
    Turns::Wait(ViewQueueTurn::Feature, [feature]() -> Task<> {
        if (FeatureGate::IsOpen(feature) && PlayerService::Of<TutorialService>().IsNew(feature))
            co_await Turns::Open(modal_on_unlock_feature, {feature});
    });
}

void UnlockFeatureService::AnnounceMissedFeatures() {
    for (const auto& [feature, row] : _unlockFeatureConfigData.unlockFeatureMap)
        if (row.unlockedContent && PlayerService::Of<TutorialService>().IsNew(feature)) Announce(feature);
}
