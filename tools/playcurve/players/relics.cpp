// Buys in the museum whatever strengthens the hero most for its fragments, a new relic or a level, and saves up for it. Levels that cost little
// beside that are bought on the way, and so is one that the main quest asks for. New relics with a skill of their own are equipped.
#include "economy/money_service.h"
#include "growth/relics/relic_service.h"
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"
#include "uikit/feature_gate.h"

namespace {

class RelicPlayer : public FeaturePlayer {
    static RelicService& Relics() { return PlayerService::Of<RelicService>(); }
    static double OwnedBonus(int id, int level) { return Relics().Config().GetOwnedEffect(id, level)[0].effectValue; }

    void SpendAndEquip() override {
        if (!FeatureGate::IsOpen(FeatureType::relic)) return;
        while (SpendOnBestRelic()) {}
    }

    static bool IsQuestForRelics() {
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* row =
            quests.IsCurrentMainQuestClaimable() ? nullptr : quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        return row && row->questData.questType == QuestType::enhance && row->questData.questTarget == QuestTarget::relic;
    }

    // Buys a new relic or a level of an owned one, whichever gives more for its price. False: nothing was bought.
    static bool SpendOnBestRelic() {
        BigNumber price, cost;
        double worth = 0;
        int best = CurioCollection::NONE;
        if (Relics().GetFindCost(price)) worth = OwnedBonus(101, 1) / price.GetValueInDouble();
        for (const int id : Relics().GetAllOwnedId()) {
            if (!Relics().GetEnhanceCost(id, cost)) continue;
            const int level = Relics().GetLevel(id);
            const double gain = (OwnedBonus(id, level + 1) - OwnedBonus(id, level)) / cost.GetValueInDouble();
            if (gain > worth || cost * 7 <= price || IsQuestForRelics()) worth = gain, best = id, price = cost;
        }
        if (worth == 0 || !PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::relic, price)) return false;
        if (best != CurioCollection::NONE) return Relics().Enhance(best).IsSuccess();
        RelicType tier{};
        if (!Relics().UnlockNewRelic(best, tier)) return false;
        if (!Relics().GetSkillData(best)->isPassive) Relics().EquipRelic(best);
        return true;
    }

    std::string DescribeProgress() override { return Relics().GetAllOwnedId().empty() ? "" : "relics " + Relics().GetDiscoveredText(); }
};
const RegisterFeaturePlayer<RelicPlayer> relics;

}  // namespace
