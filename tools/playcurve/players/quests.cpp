// The quests: he takes what is done, and looks at the call sheet whenever he comes back.
#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"
#include "uikit/feature_gate.h"

namespace {

class QuestsPlayer : public FeaturePlayer {
public:
    QuestsPlayer() {
        Sub(this, MessageId::on_main_quest_new_created, [](const Message&) {
            ++_today, _since = engine::Game::Current().ScaledNow();
            if (QuestService& quests = PlayerService::Of<QuestService>(); quests.IsCurrentMainQuestClaimable())
                _metAtOnce += fmt::format(" {}", quests.GetCurrentMainQuestId());
        });
        _since = 0;
    }

private:
    void Spend() override {
        QuestService& quests = PlayerService::Of<QuestService>();
        while (quests.IsCurrentMainQuestClaimable()) quests.ClaimMainQuest();
        if (!FeatureGate::IsOpen(FeatureType::daily_quest)) return;
        DailyQuestNewService& daily = quests.DailyQuestNewService();
        for (const PlayerQuestBase* quest : daily.GetDailyQuests()) {
            const QuestDataConfig* row = daily.Table().Find(quest->QuestId);
            if (quest->QuestState == QuestState::done_not_claim && row && (who->watchesAds || !row->IsQuestAd()))
                daily.ClaimOneQuest(quest->QuestId);
        }
        for (const auto bar : {DailyQuestNewService::Bar::Day, DailyQuestNewService::Bar::Week})
            for (const auto& chest : daily.Chests(bar)) daily.ClaimChest(bar, chest.questRequire);
    }
    std::string Tell() override {
        const PlayerQuestBase& quest = PlayerService::Of<QuestService>().GetCurrentMainQuest();
        return fmt::format("main quest {}: {} today, met at once:{}; for {:.0f} min \"{}\"", quest.QuestId, std::exchange(_today, 0),
            _metAtOnce.empty() ? " none" : std::exchange(_metAtOnce, ""), (engine::Game::Current().ScaledNow() - _since) / 60,
            quest.BaseQuest ? quest.BaseQuest->GetDescription(true) : "");
    }
    static inline int _today = 0;
    static inline std::string _metAtOnce;  // their numbers
    static inline double _since = 0;       // in this sitting
};
const TakesPart<QuestsPlayer> quests;

}  // namespace
