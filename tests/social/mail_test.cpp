#include <set>

#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "social/mail/mail_service.h"
#include "support/features.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

extern const ModalType modal_mail;

namespace {

struct MailTest : testing::Test {
    GameTest game;
    MailService& mails = PlayerService::Of<MailService>();
    static double Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInDouble(); }
    void PassDays(int days) {
        game.Device().clock = game.Device().clock + Duration::FromSeconds(days * 86400.0);
        mails.CheckNewDay();
    }
};

constexpr int kMorningMail = 1;  // the id of the letter that comes every morning

}  // namespace

TEST_F(MailTest, TheMorningsLetterComesBackAndPaysOnceADay) {
    EXPECT_TRUE(mails.HandleOnReceiveMail(kMorningMail, false).IsSuccess());
    const double gems = Gems();
    EXPECT_FALSE(mails.HandleOnReceiveMail(kMorningMail, false).IsSuccess());
    EXPECT_EQ(Gems(), gems);
    PassDays(1);
    EXPECT_TRUE(mails.HandleOnReceiveMail(kMorningMail, false).IsSuccess());
    EXPECT_GT(Gems(), gems);
    PassDays(3650);  // the clock is ten years ahead for a moment
    PassDays(-3649);
    EXPECT_TRUE(mails.HandleOnReceiveMail(kMorningMail, false).IsSuccess());
}

TEST_F(MailTest, TheWeeklyLetterIsOnlyTakenWithAllOthers) {
    mails.ReceiveAllMails();
    EXPECT_FALSE(mails.CanReceiveAll()) << "the first comes after a week";
    PassDays(7);
    mails.HandleOnReceiveMail(kMorningMail, false);
    EXPECT_TRUE(mails.CanReceiveAll());
    const double gems = Gems();
    mails.ReceiveAllMails();
    EXPECT_GT(Gems(), gems);
    EXPECT_FALSE(mails.CanReceiveAll());
}

TEST_F(MailTest, AHeroWritesAfterHisQuestAndNotForEver) {
    EXPECT_TRUE(mails.GetQuestMails().empty());
    Pub(this, MessageId::on_main_quest_new_created, 37);
    ASSERT_EQ(mails.GetQuestMails().size(), 1u);
    Pub(this, MessageId::on_main_quest_new_created, 38);
    EXPECT_EQ(mails.GetQuestMails().size(), 1u);
    PassDays(8);
    EXPECT_TRUE(mails.GetQuestMails().empty());
    EXPECT_FALSE(mails.HandleOnReceiveMail(1, true).IsSuccess());
    mails.CheckExpiredQuestMails();
    PassDays(-8);
    mails.CheckExpiredQuestMails();
    EXPECT_EQ(mails.GetQuestMails().size(), 1u) << "the clock was ahead";
}

TEST_F(MailTest, AnAdOverMidnightPaysItsLetterAndLeavesTheNewOne) {
    constexpr int kByAd = 2;
    game.Start();
    game.Play(3);
    game.Device().clock = TimeService::NextDayMidNight() - Duration::FromSeconds(4);
    const double gems = Gems();
    mails.HandleOnViewAdMail(kByAd, {}, false);
    game.Play(12);
    game.Tap("local_ad/_take");
    game.Play(1);
    EXPECT_GT(Gems(), gems);
    EXPECT_TRUE(mails.HandleOnReceiveMail(kByAd, false).IsSuccess());
}

TEST(MailThatPaysNothing, IsTakenForGood) {
    const FreshFolder folder;
    const GameTest::Options saved{.saves = folder / "saves", .cloud = folder / "cloud"};
    {
        GameTest game(saved);
        game.Start();
        game.Play(5);  // until all that the start has changed is saved
        MailService& mails = PlayerService::Of<MailService>();
        const_cast<MailDataCsv*>(mails.GetMailConfig(kMorningMail))->rewards.clear();
        EXPECT_TRUE(mails.ReceiveAllMails().IsSuccess());
    }
    GameTest game(saved);
    game.Start();
    EXPECT_FALSE(PlayerService::Of<MailService>().CanReceiveAll());
}

TEST(MailWithoutNetwork, IsMadeWhenTheNetworkComes) {
    GameTest game;
    game.Device().network = false;
    MailService& mails = PlayerService::Of<MailService>();
    EXPECT_FALSE(mails.ReceiveAllMails().IsSuccess());
    EXPECT_TRUE(mails.GetLoopMails().empty());
    EXPECT_EQ(mails.GetShowNotificationType(), ShowNotificationType::none);
    Pub(&game, MessageId::on_main_quest_new_created, 37);
    game.Device().network = true;
    game.Play(2);
    EXPECT_FALSE(mails.GetLoopMails().empty());
}

TEST(MailPage, SaysWhatThereIs) {
    GameTest game;
    IgnoreMissingFeaturePages();
    game.Start();
    PlayerService::Of<CampaignService>().CheatState(20101);
    const auto dot = [] { return Singleton::Of<NotificationService>().CheckCanShowNotification(NotificationType::mail); };
    EXPECT_EQ(dot(), ShowNotificationType::dot);
    game.Device().network = false;
    EXPECT_EQ(dot(), ShowNotificationType::none) << "its page has nothing to show now";
    game.Device().network = true;
    UIService::OpenModal(modal_mail);
    game.Play(1);
    game.Tap("modal_mail/receiveAllBtn");
    game.Play(3);
    EXPECT_FALSE(PlayerService::Of<MailService>().CanReceiveAll());
    UIService::CloseAllModals();
    game.Play(1);
    game.Device().network = false;
    UIService::OpenModal(modal_mail);
    game.Play(1);
    EXPECT_TRUE(game.IsShown("modal_mail/offlineObj"));
    EXPECT_FALSE(game.IsShown("modal_mail/emptyObj"));
    EXPECT_FALSE(game.IsShown("modal_mail/receiveAllBtn"));
}

TEST(MailPage, EveryMorningHasAnotherLetterForDays) {
    GameTest game;
    IgnoreMissingFeaturePages();
    game.Start();
    std::set<std::string> letters;
    for (int day = 0; day < 10; ++day) {
        UIService::OpenModal(modal_mail);
        game.Play(1);
        letters.insert(game.TextOf("modal_mail/_content[0]/descriptionTxt"));
        UIService::CloseAllModals();
        game.Play(1);
        game.Device().clock = game.Device().clock + Duration::FromSeconds(86400);
    }
    EXPECT_EQ(letters.size(), 10u);
}
