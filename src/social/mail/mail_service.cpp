#include "social/mail/mail_service.h"

#include <algorithm>

#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "social/quests/quest_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

template <class Row>
static const Row* FindRow(const std::vector<Row>& rows, int id) {
    const auto found = std::ranges::find(rows, id, &Row::id);
    return found == rows.end() ? nullptr : &*found;
}

MailService::MailService() : PlayerServiceOf("player_mail", &PlayerMailCollection::TimeRefeshDaily) {}

const MailDataCsv* MailService::GetMailConfig(int id) const { return FindRow(_mailConfigData->mailLoopDataCsvs, id); }
const MailQuestDataCsv* MailService::GetMailQuestConfig(int id) const { return FindRow(_mailConfigData->mailQuestDataCsvs, id); }

void MailService::Initialize() {
    _mailConfigData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Mail::MailConfigData>();
    Listen(MessageId::on_main_quest_new_created, [this](const Message& m) { CheckQuestMain(m.As<int>()); });
    if (!LoadIfOnline()) SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void MailService::UpdateRealTime(float) {
    if (!LoadIfOnline()) return;
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    PushNotification();
}

bool MailService::IsReachable() { return UtilityGame::CheckInternetConnection() && LoadIfOnline(); }

bool MailService::LoadIfOnline() {
    if (_isLoaded || !UtilityGame::CheckInternetConnection()) return _isLoaded;
    _isLoaded = true;
    CreateOrLoadPlayerCollection();
    CheckNewDay();
    CheckQuestMain(PlayerService::Of<QuestService>().GetCurrentMainQuestId());  // adds the letters for quests that were claimed offline
    SavePlayerCollection();
    return true;
}

void MailService::CreateOrLoadPlayerCollection() {
    if (_isLoaded) PlayerServiceOf::CreateOrLoadPlayerCollection();
}

void MailService::UpdatePlayerCollection() {
    if (!_isLoaded) return;  // the mail's record is only read when there is a network
    PlayerServiceOf::UpdatePlayerCollection();
    PushNotification();
}

void MailService::FillNewRecord(PlayerMailCollection& record) {
    for (const MailDataCsv& row : _mailConfigData->mailLoopDataCsvs)
        record.LoopMails[row.id] = {row.id, row.mailResetType == MailResetType::weekly ? MailState::received : MailState::not_read,
            GetTimeExpire(row.mailResetType, row.timeExpire)};
    record.TimeRefeshDaily = TimeService::TodayMidnight();
}

void MailService::MendRecord(PlayerMailCollection& record) {
    for (auto* mails : {&record.LoopMails, &record.QuestMails}) RekeyById(*mails, &PlayerMailData::MailId);
}

// ---------------------------------------------------------------- letters that arrive and expire

DateTime MailService::GetTimeExpire(MailResetType resetType, float seconds) {
    const DateTime now = TimeService::CurrentTime();
    switch (resetType) {
        case MailResetType::daily: return TimeService::GetNextDayMidNightOfTime(now);
        case MailResetType::weekly: return TimeService::GetNextWeekMidNightOfTime(now);
        case MailResetType::custom: return now + Duration::FromSeconds(seconds);
    }
    return TimeService::TodayMidnight();
}

bool MailService::IsExpire(const PlayerMailData& mail) const {
    const MailDataCsv* row = GetMailConfig(mail.MailId);
    if (!row) return true;
    const DateTime now = TimeService::CurrentTime();
    if (mail.TimeExpire > GetTimeExpire(row->mailResetType, row->timeExpire))
        return true;  // counts as expired: TimeExpire was saved while the clock was ahead
    return mail.TimeExpire <= (row->mailResetType == MailResetType::custom ? now : TimeService::TodayMidnight());
}

void MailService::OnNewDay() {
    for (auto& [id, mail] : GetRecord().LoopMails) {
        const MailDataCsv* row = GetMailConfig(id);
        if (row && IsExpire(mail)) mail = {id, MailState::not_read, GetTimeExpire(row->mailResetType, row->timeExpire)};
    }
    PushNotification();
}

void MailService::CheckQuestMain(int mainQuestId) {
    if (!_isLoaded) return;
    bool isAnyNew = false;
    for (const MailQuestDataCsv& row : _mailConfigData->mailQuestDataCsvs) {
        if (mainQuestId <= row.questId || GetRecord().QuestMails.Contains(row.id)) continue;
        GetRecord().QuestMails[row.id] = {row.id, MailState::not_read, TimeService::CurrentTime() + Duration::FromSeconds(row.timeExpire)};
        isAnyNew = true;
    }
    if (isAnyNew) SaveAndUpdateRedDot();
}

void MailService::CheckExpiredQuestMails() {
    if (!_isLoaded) return;
    bool hasChanged = false;
    for (auto& [id, mail] : GetRecord().QuestMails) {
        const bool isOver = mail.TimeExpire <= TimeService::CurrentTime(), wasOver = mail.MailState == MailState::expired;
        if (mail.MailState == MailState::received || isOver == wasOver) continue;
        mail.MailState = isOver ? MailState::expired : MailState::not_read;  // not_read again once a clock that was ahead is right
        hasChanged = true;
    }
    if (hasChanged) SaveAndUpdateRedDot();
}

// ---------------------------------------------------------------- letters that wait

bool MailService::IsPending(const PlayerMailData& mail, bool isQuestMail) {
    return mail.MailState < MailState::received && (!isQuestMail || mail.TimeExpire > TimeService::CurrentTime());
}

PlayerMailData* MailService::FindPendingMail(int id, bool isQuestMail) {
    PlayerMailData* mail = !_isLoaded ? nullptr : (isQuestMail ? GetRecord().QuestMails : GetRecord().LoopMails).Find(id);
    return mail && IsPending(*mail, isQuestMail) ? mail : nullptr;
}

void MailService::ForEachPendingMail(const std::function<void(PlayerMailData&, MailType, const std::vector<ResourceItemCsv2>&)>& tell) {
    if (!_isLoaded) return;
    for (auto& [id, mail] : GetRecord().LoopMails)
        if (const MailDataCsv* row = GetMailConfig(id); row && IsPending(mail, false)) tell(mail, row->mailType, row->rewards);
    for (auto& [id, mail] : GetRecord().QuestMails)
        if (const MailQuestDataCsv* row = GetMailQuestConfig(id); row && IsPending(mail, true)) tell(mail, row->mailType, row->rewards);
}

std::vector<PlayerMailData> MailService::GetLoopMails() {
    std::vector<PlayerMailData> mails;
    if (_isLoaded)
        for (const auto& [id, mail] : GetRecord().LoopMails)
            if (const MailDataCsv* row = GetMailConfig(id); row && row->mailResetType != MailResetType::weekly && IsPending(mail, false))
                mails.push_back(mail);
    return mails;
}

std::vector<PlayerMailData> MailService::GetQuestMails() {
    std::vector<PlayerMailData> mails;
    if (_isLoaded)
        for (const auto& [id, mail] : GetRecord().QuestMails)
            if (GetMailQuestConfig(id) && IsPending(mail, true)) mails.push_back(mail);
    return mails;
}

// ---------------------------------------------------------------- receiving letters

ResultCode MailService::HandleOnReadMail(int id, bool isQuestMail) {
    PlayerMailData* mail = FindPendingMail(id, isQuestMail);
    if (!mail) return LogicCode::FAILED;
    mail->MailState = MailState::readed;
    SaveAndUpdateRedDot();
    return LogicCode::SUCCESS;
}

ResultCode MailService::HandleOnReceiveMail(int id, bool isQuestMail) {
    PlayerMailData* mail = FindPendingMail(id, isQuestMail);
    if (!mail) return LogicCode::FAILED;
    Receive(*mail, ResourceFromType::normal, isQuestMail);
    return LogicCode::SUCCESS;
}

void MailService::HandleOnViewAdMail(int id, std::function<void(bool)> callback, bool isQuestMail) {
    const PlayerMailData* promised = FindPendingMail(id, isQuestMail);
    if (!promised) return callback ? callback(false) : void();
    const auto watched = [this, id, isQuestMail, until = promised->TimeExpire, callback = std::move(callback)](bool isWatched) {
        PlayerMailData* mail = isWatched && _isLoaded ? (isQuestMail ? GetRecord().QuestMails : GetRecord().LoopMails).Find(id) : nullptr;
        const bool isTheSame = mail && mail->TimeExpire == until,
                   isPaid = mail && !(isTheSame && mail->MailState == MailState::received);  // "receive all" may have taken the letter
        if (isPaid && isTheSame) Receive(*mail, ResourceFromType::ads, isQuestMail);
        else if (isPaid) GiveRewards(id, ResourceFromType::ads, isQuestMail);  // yesterday's letter: today's has replaced it
        if (callback) callback(isPaid);
    };
    PlayerService::Of<AdsService>().ShowAd(watched, AdPlacementType::mail_ad, "");
}

void MailService::Receive(PlayerMailData& mail, ResourceFromType from, bool isQuestMail) {
    mail.MailState = MailState::received;
    GiveRewards(mail.MailId, from, isQuestMail);
    SaveAndUpdateRedDot();
}

void MailService::GiveRewards(int id, ResourceFromType from, bool isQuestMail) {
    const auto* loop = GetMailConfig(id);
    const auto* quest = GetMailQuestConfig(id);
    if (isQuestMail ? !quest : !loop) return;
    const auto rewards = ResourceService::GetRewardConverted(ToResourceItems(isQuestMail ? quest->rewards : loop->rewards));
    ResourceService::AddAll(rewards, EarnSource::mail, std::to_string(id), from);
    UIService::ShowRewards(rewards);
}

// Whether the button that receives all letters takes those of this type.
static bool IsInReceiveAll(MailType type) {
    return type == MailType::receive || (type == MailType::ad && PlayerService::Of<AdsService>().CanActiveRemoveAd());
}

bool MailService::CanReceiveAll() {
    bool canReceive = false;
    ForEachPendingMail([&](PlayerMailData&, MailType type, const auto&) { canReceive |= IsInReceiveAll(type); });
    return canReceive;
}

ResultCode MailService::ReceiveAllMails() {
    if (!IsReachable()) return LogicCode::FAILED;
    std::vector<ResourceItem> all;
    bool isAnyTaken = false;
    ForEachPendingMail([&](PlayerMailData& mail, MailType type, const auto& rows) {
        if (!IsInReceiveAll(type)) return;
        isAnyTaken = true;
        mail.MailState = MailState::received;
        const auto rewards = ResourceService::GetRewardConverted(ToResourceItems(rows));
        ResourceService::AddAll(rewards, EarnSource::mail, std::to_string(mail.MailId));
        all.insert(all.end(), rewards.begin(), rewards.end());
    });
    if (!isAnyTaken) return LogicCode::SUCCESS;
    UIService::ShowRewards(ResourceService::CombineResources(all));
    SaveAndUpdateRedDot();
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- the red dot

ShowNotificationType MailService::GetShowNotificationType() {
    ShowNotificationType shown = ShowNotificationType::none;
    if (FeatureGate::IsOpen(FeatureType::mail))
        ForEachPendingMail([&](PlayerMailData&, MailType type, const auto&) {
            if (type == MailType::receive) shown = ShowNotificationType::dot;
            if (type == MailType::ad && shown == ShowNotificationType::none) shown = ShowNotificationType::ad;
        });
    return shown;
}

void MailService::SaveAndUpdateRedDot() {
    SavePlayerCollection();
    PushNotification();
}

void MailService::PushNotification() {
    if (UtilityGame::CheckInternetConnection()) Singleton::Of<NotificationService>().PushNotification(NotificationType::mail);
}
