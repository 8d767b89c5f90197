#pragma once
// The player's mail. Some letters come back every day or week; others arrive with a main quest and expire after some days. They stand in a
// table, no server sends them; all the same there is no mail without a network.
#include "economy/resource_item.h"
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"
#include "uikit/notification_service.h"

ENUM(MailType, ad, receive, read_reward, read_only)  // read_reward and read_only pay nothing: such letters can only be marked as read
ENUM(MailResetType, daily, weekly, custom)
ENUM(MailState, not_read, readed, received, expired)

// A letter that comes again every day, every week or after a time of its own.
struct MailDataCsv {
    int32_t id = 0;
    ::MailType mailType = ::MailType::ad;
    ::MailResetType mailResetType = ::MailResetType::daily;
    float timeExpire = 0;  // seconds until the letter comes anew, if mailResetType is custom
    std::string mailTitleKey, mailDescriptionKey, mailContentKey, mailIconName;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MailDataCsv, id, mailType, mailResetType, timeExpire, mailTitleKey, mailDescriptionKey, mailContentKey, mailIconName, rewards)
};

// A letter that comes once, after a main quest.
struct MailQuestDataCsv {
    int32_t id = 0;
    ::MailType mailType = ::MailType::ad;
    int32_t questId = 0;   // the letter arrives once this main quest is claimed
    float timeExpire = 0;  // seconds after its arrival at which the letter expires
    std::string mailTitleKey, mailDescriptionKey, mailContentKey, mailIconName;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MailQuestDataCsv, id, mailType, questId, timeExpire, mailTitleKey, mailDescriptionKey, mailContentKey, mailIconName, rewards)
};

namespace Mail {

struct MailConfigData {
    std::vector<MailDataCsv> mailLoopDataCsvs;        // letters that come again and again
    std::vector<MailQuestDataCsv> mailQuestDataCsvs;  // letters that come once, after a main quest
    DESCRIBE(MailConfigData, mailLoopDataCsvs, mailQuestDataCsvs)
};

}  // namespace Mail

struct PlayerMailData {
    int32_t MailId = 0;
    ::MailState MailState = ::MailState::not_read;
    DateTime TimeExpire;
    DESCRIBE(PlayerMailData, (MailId, Key("mail_id")), (MailState, Key("mail_state")), (TimeExpire, Key("mail_time_expire")))
};

struct PlayerMailCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerMailData> LoopMails, QuestMails;  // letters that come again and again, and those of main quests
    DateTime TimeRefeshDaily;                                           // the day on which LoopMails were last renewed
    DESCRIBE(PlayerMailCollection, (LoopMails, Key("mail_loop_map")), (QuestMails, Key("mail_quest_map")),
        (TimeRefeshDaily, Key("mail_time_refresh_daily")))
};

class MailService final : public PlayerServiceOf<PlayerMailCollection>, public IUpdateRealTime {
public:
    MailService();
    void Initialize() override;
    void CreateOrLoadPlayerCollection() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;  // loads the mail as soon as there is a network, and is not called again after that

    bool IsReachable();             // whether there is a network now, and the mail is loaded
    void CheckExpiredQuestMails();  // marks the letters of main quests as expired whose time is over
    // The letters that the page lists: all that wait, except the weekly one, which can only be received together with all others.
    std::vector<PlayerMailData> GetLoopMails();
    std::vector<PlayerMailData> GetQuestMails();  // the waiting letters that main quests have brought
    const MailDataCsv* GetMailConfig(int id) const;
    const MailQuestDataCsv* GetMailQuestConfig(int id) const;

    // isQuestMail: whether a main quest has brought the letter. Another letter may have the same id.
    ResultCode HandleOnReadMail(int id, bool isQuestMail);
    ResultCode HandleOnReceiveMail(int id, bool isQuestMail);  // gives the player the letter's rewards
    // Shows an ad, and then gives the player the letter's rewards. The callback is told whether the player got them.
    void HandleOnViewAdMail(int id, std::function<void(bool)> callback, bool isQuestMail);
    bool CanReceiveAll();
    ResultCode ReceiveAllMails();
    // Deletes nothing: read mails stay until they expire.
    ResultCode DeletedAllReadedMails() { return LogicCode::SUCCESS; }
    ShowNotificationType GetShowNotificationType();

private:
    void OnNewDay() override;
    void FillNewRecord(PlayerMailCollection& record) override;
    void MendRecord(PlayerMailCollection& record) override;
    bool LoadIfOnline();                   // loads the letters once there is a network; returns whether they are loaded
    void CheckQuestMain(int mainQuestId);  // adds the letters for the main quests before this one
    PlayerMailData* FindPendingMail(int id, bool isQuestMail);            // null if the player has received the letter or it has expired
    static bool IsPending(const PlayerMailData& mail, bool isQuestMail);  // not received yet and, if a main quest brought it, not expired
    bool IsExpire(const PlayerMailData& mail) const;
    static DateTime GetTimeExpire(MailResetType resetType, float seconds);
    void Receive(PlayerMailData& mail, ResourceFromType from, bool isQuestMail);
    void GiveRewards(int id, ResourceFromType from, bool isQuestMail);
    // Calls `tell` with each letter whose rewards can still be received.
    void ForEachPendingMail(const std::function<void(PlayerMailData&, MailType, const std::vector<ResourceItemCsv2>&)>& tell);
    void SaveAndUpdateRedDot();
    void PushNotification();  // updates the red dot of the mail, unless there is no network
    const Mail::MailConfigData* _mailConfigData = nullptr;
    bool _isLoaded = false;
};
