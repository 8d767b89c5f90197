// The quests: he takes what is done, and looks at the call sheet whenever he comes back.
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"
#include "uikit/feature_gate.h"

namespace {

class QuestsPlayer : public FeaturePlayer {
    void Spend() override {
        QuestService& quests = PlayerService::Of<QuestService>();
        while (quests.IsCurrentMainQuestClaimable()) quests.ClaimMainQuest();
        if (!FeatureGate::IsOpen(FeatureType::daily_quest)) return;
        DailyQuestNewService& daily = quests.DailyQuestNewService();
        for (const PlayerQuestBase* quest : daily.GetDailyQuests()) {
            const QuestDataConfig* row = daily.Table().Find(quest->QuestId);
            if (quest->QuestState == QuestState::done_not_claim && row && !row->IsQuestAd()) daily.ClaimOneQuest(quest->QuestId);
        }
        for (const auto bar : {DailyQuestNewService::Bar::Day, DailyQuestNewService::Bar::Week})
            for (const auto& chest : daily.Chests(bar)) daily.ClaimChest(bar, chest.questRequire);
    }
    std::string Tell() override { return fmt::format("main quest {}", PlayerService::Of<QuestService>().GetCurrentMainQuestId()); }
};
const TakesPart<QuestsPlayer> quests;

}  // namespace
