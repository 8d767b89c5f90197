#pragma once
// All saved collections of the player together: loads them, writes those that changed in one pass that counts whole or not at all,
// asks which copy counts when device and cloud differ, and deletes them. Those of the live events are among them.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/result_code.h"
#include "foundation/singleton.h"
#include "foundation/time_update_service.h"
#include "playerdata/save_load_service.h"

struct PlayerAuthCollection;
namespace outside {
struct CloudDocument;
}

class PlayerSaveLoadService final : public IUpdateRealTime {
public:
    PlayerSaveLoadService();

    // The slot of a collection; its name stands in player_collections.h.
    template <class T>
    static SaveLoadService<T> Slot(std::string_view collectionName) {
        return SaveLoadService<T>(Slot(collectionName));
    }
    static SaveSlot& Slot(std::string_view collectionName);
    static SaveLoadService<PlayerAuthCollection> AuthCollection();
    static std::string CurrentPlayerId();  // empty before sign-in
    static bool IsSignInNeeded();          // the device's game belongs to an account, and nobody is signed in to one
    bool IsLoaded() const { return _isLoaded; }

    // SUCCESS; DATA_CONFLICTED: the player has to choose between the copies of device and cloud; FAILED: the device has no data, and the
    // cloud does not answer.
    engine::Task<ResultCode> LoadDataAfterFinishLogin(bool haveInternet);
    // Called when a guest has connected an account: compares the guest's game with the account's one in the cloud. SUCCESS: the account had
    // none and gets the guest's; DATA_CONFLICTED: the player has to choose between the two; FAILED: the cloud does not answer, and the player
    // goes on playing.
    engine::Task<ResultCode> LoadDataAfterBinding();
    // Carries out the player's choice between the copy of this device and that of the cloud, for every collection.
    void SelectSnapshotAndSave(bool selectLocal, bool needReload, std::function<void(bool)> onFinish = {});

    bool IsStart = false;  // whether the periodic save runs: from the end of the start on, or from a choice between two copies
    // Called once a second: writes changes to the device, and sends them to the cloud, if the last time is long enough ago.
    void TrySaveData();
    // Saves in a moment instead of at the next interval, so that a reward that was just paid is not lost.
    void SaveSoon() { _shouldSaveSoon = true; }
    // Holds back all saves to the cloud until its copy has been compared with the device's again. To be called when the game goes to the
    // background and when it comes back, because the player may go on with it on another device meanwhile.
    void RequireComparisonWithCloud();
    // Saves at once, as when the player leaves. Does nothing before the records are loaded, and sends nothing to the cloud while the player
    // has yet to choose between two copies.
    void ForceSaveAll(bool ignoreIsCheating = false);
    // Sends what the cloud lacks, all of it or nothing: a thing must not get there without the price that was paid. Does not wait for it.
    void SendToCloud();

    // Exists while the player's game is being bound to an account. Saves go only to the device meanwhile, because the account may already
    // have another game.
    class BindingToAccount {
    public:
        BindingToAccount() { ++Current()._bindingCount; }
        BindingToAccount(const BindingToAccount&) = delete;
        ~BindingToAccount() { --Current()._bindingCount; }
    };

    // False when the cloud does not answer: then all is as it was. After success nothing is saved until the next start.
    engine::Task<bool> DeletePlayerAsync();

    // ---- for developers
    engine::Task<> BindDataToSave(std::string documentName);           // writes the records on this device into one document of the cloud
    engine::Task<> LoadDataFromServerAdmin(std::string documentName);  // replaces the player's records by those that BindDataToSave wrote
    engine::Task<> LoadOtherPlayerData(std::string playerId);          // nothing is saved from then on

    void UpdateRealTime(float) override;

private:
    static PlayerSaveLoadService& Current();
    void LoadOfflineDataPlayer(const std::string& playerId);
    // False when a collection could not be read. `onlyUncertain`: reads only those of which the cloud may have a newer copy.
    engine::Task<bool> LoadOnlineDataPlayer(std::string playerId, bool onlyUncertain = false);
    enum class Cloud { Unknown, Same, Other };  // no answer; the cloud has this device's game, or none; it has another game
    engine::Task<Cloud> CompareWithCloud();
    // Sends this device's saves to the cloud. If the cloud has another game, nothing is sent and the player is asked which of the two to keep.
    engine::Task<> CompareWithCloudAndSendSaves();
    engine::Task<> Send(std::vector<outside::CloudDocument> documents, std::vector<SaveSlot*> slots, std::string playerId);
    void WarnIfUnsaved(double now);  // tells the player, from time to time, that the game can't be saved on this device
    void RequireChoiceOfCopy();      // stops saving to the cloud until the player has chosen between the device's copy and the cloud's
    bool IsConflicted();             // whether the player has to choose between the device's copy and the cloud's
    bool HasDeviceData() const;      // whether this device has a copy of any collection
    void CreateNewPlayer();
    bool CanSaveOnline();       // whether there is a network and an account, and neither a sign-in nor a choice of copies is under way
    bool HasCloudData() const;  // whether a copy of any collection has been read from the cloud

    std::vector<std::unique_ptr<SaveSlot>> _slots;  // one for each feature's record
    // _isSavingStopped: the player's records are being deleted or were deleted, or they were replaced by another player's.
    bool _isLoaded = false, _isSavingStopped = false, _shouldSaveSoon = false;
    // Whether the cloud is known to have this device's game. False again from each time in the background until the next comparison.
    bool _isCloudOurs = false;
    bool _isChoosing = false;  // the player has been asked which copy counts
    // How many BindingToAccount objects exist now, and how often a comparison with the cloud has been asked for.
    int _bindingCount = 0, _comparisonRequestCount = 0;
    DateTime _lastTick;
    double _nextWarningAt = 0;                 // when the player may next be warned that his game can't be saved, in real seconds
    double _lastSaveOffline, _lastSaveOnline;  // in real seconds of this run: setting the clock back never stops the saves
};
