#include "social/mail/mail_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"

static MailService& Mails() { return PlayerService::Of<MailService>(); }

// ---------------------------------------------------------------- one letter

static std::string GetTimeExpire(Duration left) {
    left = std::max(left, Duration());
    if (left.Days() <= 0) return LocalizeService::GetLocalizedString("expires_in_hours", {left.Hours()});
    return LocalizeService::GetLocalizedString("expires_in_days", {left.Days(), left.Hours()});
}

// The text of a letter. A letter that comes every day may have several, which take turns: `key`, then `key`_1, `key`_2 and so on.
static std::string GetMailText(const std::string& key) {
    int others = 0;
    while (LocalizeService::Has(fmt::format("{}_{}", key, others + 1))) ++others;
    const int64_t turn = (TimeService::TodayMidnight() - DateTime()).Days() % (others + 1);
    return Localized(turn == 0 ? key : fmt::format("{}_{}", key, turn));
}

void MailItemViewUI::SetData(Data data) {
    titleTxt->Set(LocalizeService::GetLocalizedString(data.mailTitle));
    descriptionTxt->Set(GetMailText(data.description));
    icon->SetSprite("mail/" + data.mailIconName);
    rewardUI->Owner().SetActive(data.reward.has_value());
    if (data.reward) rewardUI->InitData(*data.reward, true);
    // In a letter's last hour a countdown replaces the text, which would say "0 hours".
    const bool isCounted = data.isQuestMail || (data.timeLeft > Duration() && data.timeLeft < Duration::FromHours(1));
    expireTxt->Owner().SetActive(!isCounted);
    expireTxt->Set(GetTimeExpire(data.timeLeft));
    timeRemainUI->Owner().SetActive(isCounted);
    if (isCounted) timeRemainUI->SetData(data.timeLeft, data.onExpired, true);
    adBtn->Owner().SetActive(data.mailType == MailType::ad);
    receiveBtn->Owner().SetActive(data.mailType == MailType::receive);
    readBtn->Owner().SetActive(data.mailType >= MailType::read_reward);
    adBtn->onClick = data.onViewAd;
    receiveBtn->onClick = data.onReceiveMail;
    readBtn->onClick = data.onReadMail;
}

// ---------------------------------------------------------------- the page

void ModalMailUI::Created() {
    _items.SetTemplate(*item);
    deleteReadBtn->onClick = [this] { ShowResult(Mails().DeletedAllReadedMails(), false); };
    receiveAllBtn->onClick = [this] { ShowResult(Mails().ReceiveAllMails()); };
    Sub(this, MessageId::new_day, [this](const Message&) { Initialize({}).Forget(); });
}

Task<> ModalMailUI::Initialize(Args) {
    if (Mails().IsReachable()) {
        Mails().CheckNewDay();
        Mails().CheckExpiredQuestMails();
    }
    ShowMails();
    return {};
}

void ModalMailUI::ShowMails() {
    const bool isReachable = Mails().IsReachable();
    bool isAnyRead = false;
    _items.Clear();
    if (isReachable)
        for (const bool isQuestMail : {false, true})
            for (const PlayerMailData& mail : isQuestMail ? Mails().GetQuestMails() : Mails().GetLoopMails()) {
                Add(mail, isQuestMail);
                isAnyRead |= mail.MailState == MailState::readed;
            }
    offlineObj->SetActive(!isReachable);
    emptyObj->SetActive(isReachable && _items.size() == 0);
    const bool canReceive = isReachable && Mails().CanReceiveAll();
    emptyTxt->Set(LocalizeService::GetLocalizedString(canReceive ? "mail_only_thanks" : "mail_empty"));
    receiveAllBtn->Owner().SetActive(isReachable && (canReceive || _items.size() > 0));  // the weekly letter is not in the list
    receiveAllBtn->SetInteractable(canReceive);
    deleteReadBtn->Owner().SetActive(isAnyRead);
}

void ModalMailUI::Add(const PlayerMailData& mail, bool isQuestMail) {
    const auto show = [&](const auto& row) {
        const int id = mail.MailId;
        const Ref<ModalMailUI> self = this;
        _items.Next().SetData({.mailTitle = row.mailTitleKey,
            .mailIconName = row.mailIconName,
            .description = row.mailDescriptionKey,
            .mailType = row.mailType,
            .timeLeft = mail.TimeExpire - TimeService::CurrentTime(),
            .isQuestMail = isQuestMail,
            .reward = row.rewards.empty() ? std::nullopt : std::optional(row.rewards.front().ToResourceItem()),
            .onViewAd =
                [self, id, isQuestMail] {
                    Mails().HandleOnViewAdMail(
                        id,
                        [self](bool isPaid) {
                            if (isPaid && self) self->ShowMails();
                        },
                        isQuestMail);
                },
            .onReadMail = [this, id, isQuestMail] { ShowResult(Mails().HandleOnReadMail(id, isQuestMail)); },
            .onReceiveMail = [this, id, isQuestMail] { ShowResult(Mails().HandleOnReceiveMail(id, isQuestMail)); },
            .onExpired =
                [self] {
                    if (self) self->Initialize({}).Forget();
                }});
    };
    if (isQuestMail) show(*Mails().GetMailQuestConfig(mail.MailId));
    else show(*Mails().GetMailConfig(mail.MailId));
}

void ModalMailUI::ShowResult(ResultCode result, bool endsTutorial) {
    if (endsTutorial) ShowCloseTutorial();
    if (!result.IsSuccess()) return;
    if (endsTutorial) Sound::PlayUISound(AudioClipName::envelope);
    ShowMails();
}

// ---------------------------------------------------------------- for the lesson

Task<> ModalMailUI::DoTutorial() {
    co_await engine::Frames(3, *this);
    _isTutorial = true;
    tutorialHand->PointAt(receiveAllBtn->Owner(), TutorialHandDirection::left_up);
}

void ModalMailUI::ShowCloseTutorial() {
    if (!std::exchange(_isTutorial, false)) return;
    Pub(this, TutorialMessageId::done_tut_mail);
    tutorialHand->PointAt(*tapToClose, TutorialHandDirection::left_down);
}
