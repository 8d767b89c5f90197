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
#include "playerdata/player_collections.h"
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
    static bool IsAccountForgotten();      // the device's game belongs to an account, and nobody is signed in to one
    bool IsLoaded() const { return _isLoaded; }

    // SUCCESS; DATA_CONFLICTED: the player has to choose; FAILED: all he has may lie in the cloud, which does not answer.
    engine::Task<ResultCode> LoadDataAfterFinishLogin(bool haveInternet);
    engine::Task<ResultCode> LoadDataAfterBinding();
    // The player's choice, for every collection.
    void SelectSnapshotAndSave(bool selectLocal, bool needReload, std::function<void(bool)> onFinish = {});

    bool IsStart = false;  // the periodic save: on from the end of the start, or from a choice
    void TrySaveData();
    // A reward is on the disk as soon as whoever pays it has done: the next moment instead of the next interval.
    void SaveSoon() { _isSaveSoon = true; }
    // From now on, or until now, the game is away: another device may go on meanwhile. Nothing goes to the cloud before it has been
    // looked at again, not even when the window is closed without coming back.
    void OnAway();
    // Now, whatever the intervals: the player leaves. Nothing before the player is loaded, and nothing to the cloud while he has yet to choose.
    void ForceSaveAll(bool ignoreIsCheating = false);
    // What the cloud lacks, all of it or nothing: what was bought never gets there without its price. Not waited for.
    void SendToCloud();

    // While an account is being bound nothing goes to the cloud: it is not yet clear whose data it is.
    class Binding {
    public:
        Binding() { ++Current()._bindings; }
        Binding(const Binding&) = delete;
        ~Binding() { --Current()._bindings; }
    };

    // False when the cloud does not answer: then all is as it was. After success nothing is saved until the next start.
    engine::Task<bool> DeletePlayerAsync();

    // ---- for developers
    engine::Task<> BindDataToSave(std::string documentName);  // all device copies into one document of the cloud
    engine::Task<> LoadDataFromServerAdmin(std::string documentName);
    engine::Task<> LoadOtherPlayerData(std::string playerId);  // nothing is saved from then on

    void UpdateRealTime(float) override;

private:
    static PlayerSaveLoadService& Current();
    void LoadOfflineDataPlayer(const std::string& playerId);
    engine::Task<bool> LoadOnlineDataPlayer(std::string playerId, bool onlyUncertain = false);  // false when any of it could not be read
    enum class Cloud { Unknown, Same, Other };
    engine::Task<Cloud> CompareWithCloud();
    engine::Task<> LookAtCloudAgain();
    engine::Task<> Send(std::vector<outside::CloudDocument> documents, std::vector<SaveSlot*> slots, std::string playerId);
    void TellTrouble(double now);
    void OweChoice();
    bool IsConflicted();
    bool HasDeviceData() const;
    void CreateNewPlayer();
    bool CanSaveOnline();
    bool HasCloudData() const;

    std::vector<std::unique_ptr<SaveSlot>> _slots;
    bool _isLoaded = false, _isShut = false, _isSaveSoon = false;
    bool _isCloudOurs = false;  // its account record has been read since the start or the return, and names this device
    bool _isChoosing = false;   // the player has been asked which copy counts
    int _bindings = 0, _absences = 0;
    DateTime _lastTick;
    double _tellsTroubleAt = 0;
    double _lastSaveOffline, _lastSaveOnline;  // in real seconds of this run: setting the clock back never stops the saves
};
