#include "growth/talents/talent_tree.h"

#include <algorithm>

#include "analytics/tool_tracking_service.h"

EffectData MasteryBuffDetailCsv::GetEffectData(int level) const {
    const float value = level < 1 ? 0 : effectValue + enhanceEffectValue * static_cast<float>(level - 1);
    return {effectType, value, effectCalculation, effectTarget, EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

const TalentNode* TalentTree::Find(int id) const {
    const auto node = std::ranges::find(Nodes(), id, &TalentNode::id);
    return node == Nodes().end() ? nullptr : &*node;
}

bool TalentTree::IsUnlocked(int id) {
    const TalentNode* node = Find(id);
    return node && std::ranges::all_of(node->buffIdRequires,
                       [this](const MasteryBuffIdRequire& before) { return GetLevel(before.requireBuffId) >= before.requireBuffIdLevel; });
}

bool TalentTree::IsMaxLevel(int id) {
    const TalentNode* node = Find(id);
    return !node || (!node->IsEndless() && GetLevel(id) >= node->levelMax);
}

BigNumber TalentTree::GetCost(int id) {
    const TalentNode* node = Find(id);
    return node ? node->GetCost(GetLevel(id) + 1) : BigNumber();
}

bool TalentTree::CanLearnAny() {
    return !IsBusy() && std::ranges::any_of(Nodes(), [this](const TalentNode& node) { return CanLearn(node.id); });
}

int TalentTree::GetFirstNodeToLearn() {
    int best = Nodes().empty() ? 0 : Nodes().front().id, rank = 0;
    for (const TalentNode& node : Nodes()) {
        if (!IsUnlocked(node.id) || IsMaxLevel(node.id)) continue;
        const int is = 1 + (node.IsEndless() ? 0 : 1) + (CanPay(node.id) ? 2 : 0);
        if (is > rank || (is == rank && node.IsEndless() && GetLevel(node.id) < GetLevel(best))) best = node.id, rank = is;
    }
    return best;
}

EffectList TalentTree::GetEffects() {
    EffectList effects;
    for (const TalentNode& node : Nodes())
        if (const int level = GetLevel(node.id); level > 0) effects.push_back(node.GetEffectData(level));
    return effects;
}

void TalentTree::Track(std::string_view eventName, int id) {
    const TalentNode* node = Find(id);
    if (!node) return;
    const EffectData effect = node->GetEffectData(GetLevel(id));
    ToolTrackingService::TrackEvent(eventName, {id, GetLevel(id), effect.GetEffectName(), fmt::format("{:.2f}", effect.effectValue)});
}
