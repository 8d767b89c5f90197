#include "playerdata/player_save_load_service.h"

#include <algorithm>

#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/player_service.h"

using engine::ReadStatus;
using engine::Task;
using engine::Value;
using outside::Outside;

PlayerSaveLoadService::PlayerSaveLoadService() : _lastSaveOffline(-PlayerConstant::SAVE_DEVICE_INTERVAL), _lastSaveOnline(engine::Game::Current().UnscaledNow()) {
    for (const std::string_view name : kPlayerCollections) _slots.push_back(std::make_unique<SaveSlot>(std::string(name)));
    for (const EventCollection& event : kEventCollections) _slots.push_back(std::make_unique<SaveSlot>(std::string(event.name)));
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

PlayerSaveLoadService& PlayerSaveLoadService::Current() { return Singleton::Of<PlayerSaveLoadService>(); }

SaveSlot& PlayerSaveLoadService::Slot(std::string_view collectionName) {
    for (const auto& slot : Current()._slots)
        if (slot->CollectionName() == collectionName) return *slot;
    throw std::runtime_error("there is no collection " + std::string(collectionName) + "; they stand in player_collections.h");
}

SaveLoadService<PlayerAuthCollection> PlayerSaveLoadService::AuthCollection() { return Slot<PlayerAuthCollection>("player_auth"); }

static const outside::Account* Account() { return Outside::Get().signIn->Current(); }
static bool IsBound() { return PlayerAuthService::IsAccountConnectedToAnyProvider(); }
std::string PlayerSaveLoadService::CurrentPlayerId() { return Account() ? Account()->playerId : std::string(); }

// ---------------------------------------------------------------- loading

void PlayerSaveLoadService::LoadOfflineDataPlayer(const std::string& playerId) {
    for (const auto& slot : _slots) slot->LoadOffline(playerId);
}

Task<bool> PlayerSaveLoadService::LoadOnlineDataPlayer(std::string playerId) {
    std::vector<Task<ReadStatus>> reads;
    for (const auto& slot : _slots) reads.push_back(slot->LoadOnline(playerId));
    bool all = true;
    for (auto& read : reads) all = (co_await std::move(read)) != ReadStatus::Failed && all;
    co_return all;
}

// The cloud's record was last written by another device, or the player still owes an answer.
bool PlayerSaveLoadService::IsConflicted() {
    const auto cloud = AuthCollection().SnapshotFromFirestore(), device = AuthCollection().SnapshotFromDevice();
    if (!cloud) return false;
    if (cloud->DeviceId != Outside::Get().signIn->DeviceId()) return true;
    const std::string& owner = Slot("player_auth").Owner();
    return device && (!device->IsSelectedConflictData || (!owner.empty() && owner != cloud->PlayerId));
}

bool PlayerSaveLoadService::HasDeviceData() const {
    return std::any_of(_slots.begin(), _slots.end(), [](const auto& slot) { return slot->HasDeviceCopy(); });
}

void PlayerSaveLoadService::CreateNewPlayer() {
    if (!HasDeviceData()) Asked().tellFirstOpen();
    AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    Slot("player_auth").SaveOffline();
    SaveFiles().Commit();
}

Task<ResultCode> PlayerSaveLoadService::LoadDataAfterFinishLogin(bool haveInternet) {
    const std::string playerId = CurrentPlayerId();
    SaveSlot& auth = Slot("player_auth");
    LoadOfflineDataPlayer(playerId);
    const bool online = haveInternet && IsBound();  // a guest has nothing in the cloud
    if (online && co_await auth.LoadOnline(playerId) == ReadStatus::Failed) co_return LogicCode::FAILED;
    const bool isEmpty = !HasDeviceData();
    if (online && auth.HasCloudCopy() && (isEmpty || IsConflicted())) {
        if (!co_await LoadOnlineDataPlayer(playerId)) co_return LogicCode::FAILED;
        if (IsConflicted()) {
            if (const auto device = AuthCollection().SnapshotFromDevice()) {
                device->IsSelectedConflictData = false;
                AuthCollection().SaveData(device);
                auth.SaveOffline();
                SaveFiles().Commit();
            }
            co_return LogicCode::DATA_CONFLICTED;
        }
        SelectSnapshotAndSave(false, false);  // the device has forgotten everything: it gets it back
    }
    // What the device cannot read any more comes back from the cloud, before a new record takes its place in both.
    if (online && auth.HasCloudCopy())
        for (const auto& slot : _slots)
            if (slot->IsUnreadable() && !slot->HasDeviceCopy() && !slot->HasCloudCopy() && co_await slot->LoadOnline(playerId) == ReadStatus::Failed) co_return LogicCode::FAILED;
    // Nobody can ask the cloud now, and it may be the only one that still has what this device has lost.
    const bool maybeOnlyInCloud = IsBound() && !online && (!auth.HasDeviceCopy() || std::any_of(_slots.begin(), _slots.end(), [](const auto& slot) { return slot->IsUnreadable(); }));
    if (!auth.HasDeviceCopy() && !auth.HasCloudCopy()) CreateNewPlayer();
    _isLoaded = true;
    auto& account = PlayerService::Of<PlayerAuthService>();
    // A binding that was cut short before the cloud had his record: the device's data is the account's.
    if (online && !auth.HasCloudCopy()) SelectSnapshotAndSave(true, false);
    else if (maybeOnlyInCloud) account.SetIsSelectedConflictData(false);  // nothing goes there before he has seen both copies
    else if (!IsBound() && !account.IsSelectedConflictData()) account.SetIsSelectedConflictData(true);
    account.OnLogin();
    co_return LogicCode::SUCCESS;
}

Task<ResultCode> PlayerSaveLoadService::LoadDataAfterBinding() {
    PlayerService::Of<PlayerAuthService>().SetIsSelectedConflictData(false);
    Slot("player_auth").SaveOffline();
    SaveFiles().Commit();
    if (!co_await LoadOnlineDataPlayer(CurrentPlayerId())) co_return LogicCode::FAILED;
    if (Slot("player_auth").HasCloudCopy()) co_return LogicCode::DATA_CONFLICTED;
    SelectSnapshotAndSave(true, false);
    co_return LogicCode::SUCCESS;
}

void PlayerSaveLoadService::SelectSnapshotAndSave(bool selectLocal, bool needReload, std::function<void(bool)> onFinish) {
    for (const auto& auth : {AuthCollection().SnapshotFromDevice(), AuthCollection().SnapshotFromFirestore()}) {
        if (!auth) continue;
        auth->DeviceId = Outside::Get().signIn->DeviceId();
        auth->Email = Account() ? Account()->email : std::string();
        auth->IsSelectedConflictData = true;
    }
    for (const auto& slot : _slots) slot->OnSelectSnapshotAndSave(selectLocal);
    SaveFiles().Commit();
    _isLoaded = true;
    if (needReload) Pub(this, MessageId::select_snapshot_finish, selectLocal);
    IsStart = true;
    PlayerService::Of<PlayerAuthService>().SetIsSelectedConflictData(true);
    if (onFinish) onFinish(selectLocal);
}

// ---------------------------------------------------------------- saving

void PlayerSaveLoadService::UpdateRealTime(float) {
    if (IsStart) TrySaveData();
}

bool PlayerSaveLoadService::CanSaveOnline() {
    return !_bindings && UtilityGame::CheckInternetConnection() && PlayerService::Of<PlayerAuthService>().IsSelectedConflictData() && IsBound();
}

void PlayerSaveLoadService::TrySaveData() {
    if (!_isLoaded || _isShut) return;
    const double now = engine::Game::Current().UnscaledNow();
    if (now - _lastSaveOffline >= PlayerConstant::SAVE_DEVICE_INTERVAL) {
        bool pending = false;
        for (const auto& slot : _slots) pending = pending || slot->IsDeviceWritePending();
        if (pending) {
            _lastSaveOffline = now;
            for (const auto& slot : _slots) slot->SaveOffline();
            SaveFiles().Commit();
        }
    }
    const bool fails = SaveFiles().LastCommitFailed();
    if (!std::exchange(_saveFails, fails) && fails) UIService::ShowToastNotification(LocalizeService::GetLocalizedString("save_fail"));
    if (now - _lastSaveOnline < PlayerConstant::SAVE_FIRESTORE_INTERVAL || !CanSaveOnline()) return;
    _lastSaveOnline = now;
    for (const auto& slot : _slots) slot->SaveOnline();  // all at once: what was bought never gets there without its price
}

void PlayerSaveLoadService::ForceSaveAll(bool ignoreIsCheating) {
    if (!_isLoaded || _isShut || (PlayerService::IsCheating() && !ignoreIsCheating)) return;
    const bool hasChosen = PlayerService::Of<PlayerAuthService>().IsSelectedConflictData();
    if (!hasChosen) LogHelper::LogError("Can not save because is IsSelectedConflictData=False");  // to the cloud
    for (const auto& slot : _slots) {
        slot->SaveOffline();
        if (hasChosen && !_bindings) slot->SaveOnline();
    }
    SaveFiles().Commit();
}

// ---------------------------------------------------------------- deleting

// The cloud first: what it does not give up is not lost here either.
Task<bool> PlayerSaveLoadService::DeletePlayerAsync() {
    const bool started = std::exchange(IsStart, false);
    _isShut = true;
    std::vector<Task<bool>> deletions;
    for (const auto& slot : _slots) deletions.push_back(slot->DeleteDataOnline());
    bool all = true;
    for (auto& deletion : deletions) all = co_await std::move(deletion) && all;
    if (all) {
        for (const auto& slot : _slots) slot->DeleteDataOffline();
        SaveFiles().Commit();
    } else {
        for (const auto& slot : _slots) slot->SendAgain();  // some of it may have gone
        _isShut = false;
        IsStart = started;
    }
    co_return all;
}

// ---------------------------------------------------------------- for developers

static constexpr const char* kDumps = "server_admin_data_test";

Task<> PlayerSaveLoadService::BindDataToSave(std::string documentName) {
    Value players = Value::Map();
    for (const auto& slot : _slots)
        if (slot->CollectionName() != "player_segment")
            players.Set(slot->CollectionName(), Value::Map{{"collection_name", slot->CollectionName()}, {"json_data", slot->Dump()}});
    Value document;
    document.Set("player_data", std::move(players));
    if (co_await Outside::Get().cloud->Write(kDumps, documentName, std::move(document), engine::Game::Current().Forever())) UIService::ShowToastNotification("Save data to server success");
    else LogHelper::LogError("The dump " + documentName + " could not be written");
}

Task<> PlayerSaveLoadService::LoadDataFromServerAdmin(std::string documentName) {
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(kDumps, documentName, engine::Game::Current().Forever());
    if (reply.status == ReadStatus::Failed) {
        UIService::ShowToastNotification(" Load data from server failed");
        LogHelper::LogError(reply.error);
    } else if (reply.status == ReadStatus::Absent) {
        UIService::ShowToastNotification("Data is null");
    } else {
        for (const auto& slot : _slots)
            if (slot->CollectionName() != "player_segment") slot->Restore(reply.document["player_data"][slot->CollectionName()]["json_data"].AsText());
    }
}

Task<> PlayerSaveLoadService::LoadOtherPlayerData(std::string playerId) {
    IsStart = false;
    _isShut = true;  // or the other's data would take the place of this player's
    std::vector<Task<>> loads;
    for (const auto& slot : _slots) loads.push_back(slot->LoadDataOtherUser(playerId));
    co_await engine::All(std::move(loads));
}
