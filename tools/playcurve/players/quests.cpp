// Claims main quests, daily quests and their chests as soon as they are ready.
#include <fmt/ranges.h>

#include "playcurve/feature_player.h"
#include "social/quests/quest_service.h"
#include "uikit/feature_gate.h"

namespace {

class QuestsPlayer : public FeaturePlayer {
public:
    QuestsPlayer() {
        Sub(this, MessageId::on_main_quest_new_created, [](const Message&) {
            NoteIfLong(PlayerService::Of<QuestService>().GetCurrentMainQuestId() - 1);
            _bannerStart = engine::Game::Current().ScaledNow();
            ++_questsToday;
            if (QuestService& quests = PlayerService::Of<QuestService>(); quests.IsCurrentMainQuestClaimable())
                _questsClaimableWhenCreated += fmt::format(" {}", quests.GetCurrentMainQuestId()), ++_questsClaimableWhenCreatedCount;
        });
        _bannerStart = 0;
    }

private:
    void SpendAndEquip() override {
        QuestService& quests = PlayerService::Of<QuestService>();
        while (quests.IsCurrentMainQuestClaimable()) quests.ClaimMainQuest();
        if (!FeatureGate::IsOpen(FeatureType::daily_quest)) return;
        DailyQuestNewService& daily = quests.DailyQuestNewService();
        for (const PlayerQuestBase* quest : daily.GetDailyQuests()) {
            const QuestDataConfig* row = daily.Table().Find(quest->QuestId);
            if (quest->QuestState == QuestState::done_not_claim && row && (person->watchesAds || !row->IsQuestAd()))
                daily.ClaimOneQuest(quest->QuestId);
        }
        for (const auto bar : {DailyQuestNewService::Bar::Day, DailyQuestNewService::Bar::Week})
            for (const auto& chest : daily.Chests(bar)) daily.ClaimChest(bar, chest.questRequire);
    }
    std::string DescribeProgress() override {
        const PlayerQuestBase& quest = PlayerService::Of<QuestService>().GetCurrentMainQuest();
        if (++_dayCount > 3) _questsInMonth += _questsToday;  // the first three days are not counted, because they have many quests
        else _questsClaimableWhenCreatedCount = 0;
        NoteIfLong(quest.QuestId);
        return fmt::format("main quest {}: {} today, met at once:{}; for {:.0f} min \"{}\"", quest.QuestId, std::exchange(_questsToday, 0),
            _questsClaimableWhenCreated.empty() ? " none" : std::exchange(_questsClaimableWhenCreated, ""),
            (engine::Game::Current().ScaledNow() - _bannerStart) / 60, quest.BaseQuest ? quest.BaseQuest->GetDescription(true) : "");
    }
    // Checks that about twelve main quests come a day, that none can be claimed as soon as it comes, and that few take more than 80 minutes of one
    // sitting.
    std::vector<std::string> FindMissedMonthlyGoals() override {
        std::vector<std::string> broken;
        const double aDay = static_cast<double>(std::exchange(_questsInMonth, 0)) / (_dayCount > 30 ? 30 : 27);
        if (aDay < 8 || aDay > 16) broken.push_back(fmt::format("about twelve main quests come a day, not {:.1f}", aDay));
        if (const int met = std::exchange(_questsClaimableWhenCreatedCount, 0))
            broken.push_back(fmt::format("{} main quests were met when they came", met));
        constexpr size_t kLuck = 3;  // one month in three has such a quest, and hardly any has four
        if (const auto longOnes = std::exchange(_longQuests, {}); longOnes.size() > kLuck)
            broken.push_back(fmt::format("main quests {} took more than 80 minutes of one sitting", fmt::join(longOnes, ", ")));
        return broken;
    }
    // Notes the main quest if it has stood on the banner for more than 80 minutes of this sitting.
    static void NoteIfLong(int id) {
        if (engine::Game::Current().ScaledNow() - _bannerStart > 80 * 60) _longQuests.push_back(id);
    }
    // _questsToday, _questsInMonth: main quests that have come today, and this month without the first three days of the run.
    // _dayCount: days since the run began. _questsClaimableWhenCreatedCount: how many of the month's quests could be claimed when they came.
    static inline int _questsToday = 0, _dayCount = 0, _questsInMonth = 0, _questsClaimableWhenCreatedCount = 0;
    static inline std::vector<int> _longQuests;             // numbers of this month's quests that took more than 80 minutes of one sitting
    static inline std::string _questsClaimableWhenCreated;  // numbers of the quests that could be claimed as soon as they came
    static inline double _bannerStart = 0;  // when the quest on the banner came, or this sitting began, in seconds of game time
};
const RegisterFeaturePlayer<QuestsPlayer> quests;

}  // namespace
