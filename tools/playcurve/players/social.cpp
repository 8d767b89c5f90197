// Claims the rewards of the diary, of letters and of the ranking.
#include "campaign/campaign_service.h"
#include "economy/resource_service.h"
#include "playcurve/feature_player.h"
#include "social/diary/diary_service.h"
#include "social/leaderboard/leaderboard_service.h"
#include "social/mail/mail_service.h"
#include "uikit/feature_gate.h"

namespace {

class SocialPlayer : public FeaturePlayer {
    void SpendAndEquip() override {
        DiaryService& diary = PlayerService::Of<DiaryService>();
        if (diary.CanOpenDiary()) {
            for (const int day : diary.GetDayIndexs())
                for (const PlayerQuestBase* quest : diary.GetQuestInDay(day)) diary.ClaimOneQuest(day, quest->QuestId);
            for (const auto& mark : diary.Table().bonusRewards) diary.ClaimBonusReward(mark.questRequire);
        }
        if (FeatureGate::IsOpen(FeatureType::mail)) ReadLetters();
        CampaignService& campaign = PlayerService::Of<CampaignService>();
        int difficulty = 0;
        if (FeatureGate::IsOpen(FeatureType::leader_board) &&
            campaign.GetCampaignRewardState(difficulty) == CampaignRewardState::CAN_CLAIM) {
            campaign.ClaimReward(difficulty);
            ResourceService::AddAll(ResourceService::GetRewardConverted(PlayerService::Of<LeaderboardService>().GetRewards(difficulty)),
                EarnSource::leader_board, "");
        }
    }
    // Letters need the network; all else is played offline.
    static void ReadLetters() {
        auto& device = static_cast<engine::SimulatedDevice&>(engine::Game::Current().GetDevice());
        device.network = true;
        MailService& mails = PlayerService::Of<MailService>();
        if (mails.IsReachable()) mails.CheckNewDay();
        mails.ReceiveAllMails();
        device.network = false;
    }
    std::string DescribeProgress() override { return fmt::format("clippings {}", PlayerService::Of<DiaryService>().GetQuestCompleted()); }
};
const RegisterFeaturePlayer<SocialPlayer> social;

}  // namespace
