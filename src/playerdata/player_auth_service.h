#pragma once
// The player's own record: his name, id and device, since when he plays and for how long, and whether he has yet to choose between the copy of
// this device and that of the cloud.
#include <functional>

#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"

class BigNumber;

ENUM(AuthBinding, google, apple)

// Whether `time` is more than a day ahead of `clock`, so that one of them must be wrong. Two devices may differ by less.
inline bool IsAhead(DateTime time, DateTime clock) { return time > clock + Duration::FromDays(1); }

struct PlayerAuthCollection : BasePlayerComponent {
    std::string PlayerName, DeviceId, DeviceModel, Email;
    // When the player first played, and when the game was last started.
    DateTime RegisterTime = TimeService::CurrentTime(), LoginTime = TimeService::CurrentTime();
    bool IsGetSupportGift = false, IsRename = false;
    bool IsSelectedConflictData = true;
    int64_t PlayerOnlineTime = 0;  // seconds that the player has played in all
    DateTime LatestTime;           // the present time; if the clock has gone back by more than a day, what it had shown before
    int64_t Saves = 0;             // how often the player was saved so far
    int64_t SavesInCloud = 0;      // `Saves` in the newest copy that the cloud may have got from this device

    void OnRegister();        // fills a new player's record: a default name, the device and the present time
    void UpdateLatestTime();  // has to run before each save, which overwrites LastSaveTime
    void OnLogin() { LoginTime = TimeService::CurrentTime(); }
    DESCRIBE(PlayerAuthCollection, (PlayerName, Key("name")), (DeviceId, Key("device_id")), (DeviceModel, Key("device_model")),
        (RegisterTime, Key("register_time")), (LoginTime, Key("login_time")), (IsGetSupportGift, Key("is_get_support_gift")),
        (IsRename, Key("is_rename")), (Email, Key("email")), (IsSelectedConflictData, DeviceOnly),
        (PlayerOnlineTime, Key("player_online_time")), (LatestTime, Key("latest_time")), (Saves, Key("saves")), (SavesInCloud, DeviceOnly))
};

// Makes the first record of a new player.
struct PlayerAuthHelper {
    static std::shared_ptr<PlayerAuthCollection> CreateNewPlayerAuth();
};

class PlayerAuthService final : public PlayerServiceOf<PlayerAuthCollection>, public IUpdateRealTime {
public:
    PlayerAuthService();
    void Initialize() override;

    std::string GetPlayerId() { return GetRecord().PlayerId; }
    std::string GetPlayerName() { return GetRecord().PlayerName; }  // as the player typed it: show it without markup
    DateTime GetRegisterTime() { return GetRecord().RegisterTime; }
    DateTime GetLoginTime() { return GetRecord().LoginTime; }  // when the game was last started
    static bool IsAccountConnected(AuthBinding method);
    static bool IsAccountConnectedToAnyProvider();
    // False while the player has yet to choose between the copy of this device and that of the cloud.
    bool IsSelectedConflictData() { return GetRecord().IsSelectedConflictData; }
    void SetIsSelectedConflictData(bool selected);  // selected: the player has chosen a copy, or there is nothing to choose
    // Whether the player has got the gems for his first visit to the support page.
    bool IsGetSupportGift() { return GetRecord().IsGetSupportGift; }
    bool IsRename() { return GetRecord().IsRename; }  // whether the player has changed his name before
    float GetPlayerOnlineTime() { return static_cast<float>(GetRecord().PlayerOnlineTime); }  // seconds played in all
    void SetPlayerOnlineTime(int64_t time);  // adds so many seconds to the time that the player has played
    void OnLogin();
    void CountSave(bool mayBeSent);  // to be called before each save; `mayBeSent`: the cloud may get it, too
    void GetSupportGift();           // gives gems at every call: the caller has to check IsGetSupportGift first

    // Gets the result of a renaming, also that of a refused name. Is not called when the player does not confirm the new name.
    using Callback = std::function<void(ResultCode)>;
    // Asks the player whether he is sure, then takes the gems and changes his name.
    void OnRename(const BigNumber& price, std::string newName, const std::vector<std::string>& bannedWords, Callback callback);

    void UpdateRealTime(float dt) override;

protected:
    void FillNewRecord(PlayerAuthCollection& record) override;
    void MendRecord(PlayerAuthCollection& record) override;

private:
    void ConfirmRename(const BigNumber& price, const std::string& newName, const Callback& callback);
};
