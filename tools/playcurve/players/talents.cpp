// Spends talent points at once, always has something in research, and never pays to hurry it.
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class TalentPlayer : public FeaturePlayer {
    // Spends all talent points. Every fifth level is regeneration, or the hero dies between two bosses.
    static void LearnAll(TalentTree& tree) {
        while (tree.CanLearnAny()) {
            int next = tree.GetFirstNodeToLearn(), learned = 0;
            for (const TalentNode& node : tree.Nodes()) learned += tree.GetLevel(node.id);
            for (const TalentNode& node : tree.Nodes())
                if (node.IsEndless() && learned % 5 == 4 && tree.CanLearn(node.id)) next = node.id;
            if (!tree.Learn(next).IsSuccess()) return;
        }
    }

    void SpendAndEquip() override {
        if (FeatureGate::IsOpen(FeatureType::mastery)) {
            LearnAll(PlayerService::Of<MasteryService>().Mastery());
            LearnAll(PlayerService::Of<MasteryService>().Ascension());
        }
        if (!FeatureGate::IsOpen(FeatureType::research)) return;
        auto& bench = PlayerService::Of<AlchemyService>();
        bench.CheckResearchUpdateSuccess();
        if (!bench.IsBusy() && bench.CanLearnAny()) bench.Learn(bench.GetFirstNodeToLearn());
    }

    std::string DescribeProgress() override {
        int learned = 0;
        for (PointTree* tree : {&PlayerService::Of<MasteryService>().Mastery(), &PlayerService::Of<MasteryService>().Ascension()})
            for (const TalentNode& node : tree->Nodes()) learned += tree->GetLevel(node.id);
        return fmt::format("talents {}, research {}", learned, PlayerService::Of<AlchemyService>().GetTotalLevel());
    }
};
const RegisterFeaturePlayer<TalentPlayer> talents;

}  // namespace
