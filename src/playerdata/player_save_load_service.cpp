#include "playerdata/player_save_load_service.h"

#include <algorithm>

#include "foundation/file_trouble.h"
#include "foundation/log_helper.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "foundation/utility_game.h"
#include "outside/outside.h"
#include "playerdata/lasting_purchases.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/player_collections.h"
#include "playerdata/player_service.h"

using engine::ReadStatus;
using engine::Task;
using engine::Value;
using outside::Outside;

PlayerSaveLoadService::PlayerSaveLoadService()
    : _lastSaveOffline(-PlayerConstant::SAVE_DEVICE_INTERVAL), _lastSaveOnline(engine::Game::Current().UnscaledNow()) {
    _lastTick = engine::Game::Current().GetDevice().UtcNow();
    for (const std::string_view name : kPlayerCollections) _slots.push_back(std::make_unique<SaveSlot>(std::string(name)));
    for (const EventCollection& event : kEventCollections) _slots.push_back(std::make_unique<SaveSlot>(std::string(event.name)));
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
    Asked().hasService = [](std::string_view collection) { return Slot(collection).hasService; };
}

PlayerSaveLoadService& PlayerSaveLoadService::Current() { return Singleton::Of<PlayerSaveLoadService>(); }

SaveSlot& PlayerSaveLoadService::Slot(std::string_view collectionName) {
    for (const auto& slot : Current()._slots)
        if (slot->CollectionName() == collectionName) return *slot;
    throw std::runtime_error("there is no collection " + std::string(collectionName) + "; they stand in player_collections.h");
}

SaveLoadService<PlayerAuthCollection> PlayerSaveLoadService::AuthCollection() { return Slot<PlayerAuthCollection>("player_auth"); }

namespace {
// The player's choice between the device's copy of the game and the cloud's.
struct CopyChoice {
    std::optional<int64_t> saves;  // the save counter of the cloud's copy when the player chose; see SaveCountAtChoice()
};
}  // namespace
// The save counter of the cloud's copy when the player chose between the copies. Set until the chosen copy has replaced the cloud's.
static std::optional<int64_t>& SaveCountAtChoice() { return Singleton::Of<CopyChoice>().saves; }

static const outside::Account* Account() { return Outside::Get().signIn->Current(); }
static bool IsBoundToAccount() { return PlayerAuthService::IsAccountConnectedToAnyProvider(); }
std::string PlayerSaveLoadService::CurrentPlayerId() {
    const outside::Account* account = Account();
    return account ? account->playerId : std::string();
}

bool PlayerSaveLoadService::IsSignInNeeded() {
    if (IsBoundToAccount()) return false;
    Slot("player_auth").LoadOffline(CurrentPlayerId());
    const auto auth = AuthCollection().SnapshotFromDevice();
    return auth && !auth->Email.empty();
}

// ---------------------------------------------------------------- loading

void PlayerSaveLoadService::LoadOfflineDataPlayer(const std::string& playerId) {
    for (const auto& slot : _slots) slot->LoadOffline(playerId);
}

Task<bool> PlayerSaveLoadService::LoadOnlineDataPlayer(std::string playerId, bool onlyUncertain) {
    std::vector<Task<ReadStatus>> reads;
    for (const auto& slot : _slots)
        if (!onlyUncertain || slot->MayCloudBeNewer()) reads.push_back(slot->LoadOnline(playerId));
    bool all = true;
    for (auto& read : reads) all = (co_await std::move(read)) != ReadStatus::Failed && all;
    co_return all;
}

// Compares the cloud's copy of the game with the device's. Same: it is the same game, or the cloud has none; all records that may be newer in
// the cloud have been read. Other: the player has to choose between the two; all records have been read. Unknown: the cloud does not answer.
Task<PlayerSaveLoadService::Cloud> PlayerSaveLoadService::CompareWithCloud() {
    const std::string playerId = CurrentPlayerId();
    SaveSlot& auth = Slot("player_auth");
    if (co_await auth.LoadOnline(playerId) == ReadStatus::Failed) co_return Cloud::Unknown;
    const auto cloud = AuthCollection().SnapshotFromFirestore();
    if (!cloud || cloud->Saves != SaveCountAtChoice()) SaveCountAtChoice().reset();
    if (auth.HasCloudCopy() && !IsConflicted()) {
        if (!co_await LoadOnlineDataPlayer(playerId, true)) co_return Cloud::Unknown;
        if (std::none_of(_slots.begin(), _slots.end(), [this](const auto& slot) { return slot->IsDiverged(_isLoaded); }))
            co_return Cloud::Same;
    }
    if (!co_await LoadOnlineDataPlayer(playerId)) co_return Cloud::Unknown;
    co_return HasCloudData() ? Cloud::Other : Cloud::Same;  // looks at all records: the cloud may have some of them, but not "player_auth"
}

// Whether the player has to choose between device and cloud: the cloud's record was last written by another device, or is newer than this
// device's, as after a backup was put back; the device's game belongs to another player; or he was asked before and has not chosen yet.
bool PlayerSaveLoadService::IsConflicted() {
    const auto cloud = AuthCollection().SnapshotFromFirestore(), device = AuthCollection().SnapshotFromDevice();
    if (!cloud || SaveCountAtChoice()) return false;  // the player has decided about this very copy
    if (cloud->DeviceId != Outside::Get().signIn->DeviceId()) return true;
    const SaveSlot& auth = Slot("player_auth");
    const bool isOlder = device && !auth.MayCloudBeNewer() && cloud->Saves > device->SavesInCloud;
    return device && (!device->IsSelectedConflictData || (!auth.Owner().empty() && auth.Owner() != cloud->PlayerId) || isOlder);
}

bool PlayerSaveLoadService::HasDeviceData() const {
    return std::any_of(_slots.begin(), _slots.end(), [](const auto& slot) { return slot->HasDeviceCopy(); });
}

bool PlayerSaveLoadService::HasCloudData() const {
    return std::any_of(_slots.begin(), _slots.end(), [](const auto& slot) { return slot->HasCloudCopy(); });
}

// Notes on the disk that the player has to choose between two copies. Until he has, each start asks again.
void PlayerSaveLoadService::RequireChoiceOfCopy() {
    _isChoosing = true;
    _isCloudOurs = false;
    SaveCountAtChoice().reset();
    const auto device = AuthCollection().SnapshotFromDevice();
    if (!device) return;
    device->IsSelectedConflictData = false;
    AuthCollection().SaveData(device);
    Slot("player_auth").SaveOffline();
    GetSaveStore().Commit();
}

void PlayerSaveLoadService::CreateNewPlayer() {
    if (!HasDeviceData()) Asked().trackFirstOpen();
    AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    Slot("player_auth").SaveOffline();
    GetSaveStore().Commit();
}

Task<ResultCode> PlayerSaveLoadService::LoadDataAfterFinishLogin(bool haveInternet) {
    LoadOfflineDataPlayer(CurrentPlayerId());
    const bool isEmpty = !HasDeviceData();
    Cloud cloud = Cloud::Unknown;
    if (IsBoundToAccount()) {  // a guest has nothing in the cloud
        if (haveInternet) cloud = co_await CompareWithCloud();
        if (isEmpty && cloud == Cloud::Unknown) co_return LogicCode::FAILED;
        if (isEmpty && HasCloudData()) {
            SelectSnapshotAndSave(false, false);  // the device has lost everything, and gets the cloud's copy
        } else if (cloud == Cloud::Other) {
            RequireChoiceOfCopy();
            co_return LogicCode::DATA_CONFLICTED;
        }
    }
    const bool isCloudEmpty = cloud == Cloud::Same && !HasCloudData();
    if (cloud == Cloud::Same) {
        for (const auto& slot : _slots) slot->TakeNewestCopy();
        GetSaveStore().Commit();
        _isCloudOurs = true;
    }
    if (!Slot("player_auth").HasDeviceCopy()) CreateNewPlayer();
    _isLoaded = true;
    auto& account = PlayerService::Of<PlayerAuthService>();
    // An account without data in the cloud gets the device's data, for example if the game was closed while the account was being bound.
    if (isCloudEmpty) SelectSnapshotAndSave(true, false);
    else if (!IsBoundToAccount() && !account.IsSelectedConflictData()) account.SetIsSelectedConflictData(true);
    account.OnLogin();
    account.CountSave(_isCloudOurs);
    co_return LogicCode::SUCCESS;
}

Task<ResultCode> PlayerSaveLoadService::LoadDataAfterBinding() {
    RequireChoiceOfCopy();
    if (!co_await LoadOnlineDataPlayer(CurrentPlayerId())) {
        _isChoosing = false;  // the player plays on, and is asked when the cloud answers
        co_return LogicCode::FAILED;
    }
    if (HasCloudData()) co_return LogicCode::DATA_CONFLICTED;
    SelectSnapshotAndSave(true, false);
    co_return LogicCode::SUCCESS;
}

void PlayerSaveLoadService::SelectSnapshotAndSave(bool selectLocal, bool needReload, std::function<void(bool)> onFinish) {
    const auto cloud = AuthCollection().SnapshotFromFirestore();
    SaveCountAtChoice() = cloud ? std::optional(cloud->Saves) : std::nullopt;
    int64_t saves = 0;
    for (const auto& auth : {AuthCollection().SnapshotFromDevice(), AuthCollection().SnapshotFromFirestore()})
        if (auth) saves = std::max(saves, auth->Saves + 1);
    for (const auto& auth : {AuthCollection().SnapshotFromDevice(), AuthCollection().SnapshotFromFirestore()}) {
        if (!auth) continue;
        auth->DeviceId = Outside::Get().signIn->DeviceId();
        auth->Email = Account() ? Account()->email : std::string();
        auth->IsSelectedConflictData = true;
        auth->Saves = auth->SavesInCloud = saves;
    }
    std::vector<std::function<void()>> keepBought;
    for (const auto& ask : Singleton::Of<LastingPurchaseCopiers>()) keepBought.push_back(ask(selectLocal));
    for (const auto& slot : _slots) slot->OnSelectSnapshotAndSave(selectLocal);
    for (const auto& keep : keepBought) keep();
    GetSaveStore().Commit();
    SendToCloud();
    _isLoaded = _isCloudOurs = true;
    _isChoosing = false;
    if (needReload) Pub(this, MessageId::select_snapshot_finish, selectLocal);
    IsStart = true;
    PlayerService::Of<PlayerAuthService>().SetIsSelectedConflictData(true);
    if (onFinish) onFinish(selectLocal);
}

// ---------------------------------------------------------------- saving

void PlayerSaveLoadService::UpdateRealTime(float) {
    const DateTime now = engine::Game::Current().GetDevice().UtcNow();
    if (now - std::exchange(_lastTick, now) > Duration::FromSeconds(PlayerConstant::SAVE_FIRESTORE_INTERVAL))
        RequireComparisonWithCloud();  // the machine slept
    if (IsStart) TrySaveData();
}

void PlayerSaveLoadService::RequireComparisonWithCloud() {
    ++_comparisonRequestCount;
    _isCloudOurs = false;
    _lastSaveOnline = -PlayerConstant::SAVE_FIRESTORE_INTERVAL;  // the next save to the cloud is due at once
}

bool PlayerSaveLoadService::CanSaveOnline() {
    return !_bindingCount && !_isChoosing && IsBoundToAccount() && UtilityGame::CheckInternetConnection();
}

void PlayerSaveLoadService::SendToCloud() {
    const std::string playerId = CurrentPlayerId();
    if (!IsBoundToAccount()) return;
    std::vector<outside::CloudDocument> documents;
    std::vector<SaveSlot*> slots;
    bool isWhole = true;
    for (const auto& slot : _slots) {
        auto document = slot->TakeRecordForCloud();
        if (!document) {
            isWhole = isWhole && !slot->HasDeviceCopy();
            continue;
        }
        documents.push_back({slot->CollectionName(), playerId, std::move(*document)});
        slots.push_back(slot.get());
        // player_auth carries the condition for all documents: the cloud writes none of them if another device has saved the game since the
        // last comparison, or since the player chose between two copies. Otherwise two games would be mixed, or the newer one lost.
        if (slot->CollectionName() != "player_auth") continue;
        // A count of 0 comes from an old version of the game, which did not count its saves: then there is nothing to compare.
        if (!SaveCountAtChoice()) documents.back().writeCondition = {"device_id", Outside::Get().signIn->DeviceId()};
        else if (*SaveCountAtChoice() > 0) documents.back().writeCondition = {"saves", *SaveCountAtChoice()};
    }
    // A game that has gone from the cloud, as after its deletion on another device, is sent again as a whole or not at all.
    for (outside::CloudDocument& one : documents) one.mayBeNew = isWhole;
    if (!documents.empty()) Send(std::move(documents), std::move(slots), playerId).Forget();
}

Task<> PlayerSaveLoadService::Send(std::vector<outside::CloudDocument> documents, std::vector<SaveSlot*> slots, std::string playerId) {
    LogHelper::LogFormat("[SAVE TO FIRESTORE] {0} collections ID = {1}", {static_cast<int>(documents.size()), playerId});
    const bool hasArrived = co_await Outside::Get().cloud->WriteAll(std::move(documents), engine::Game::Current().Forever());
    for (SaveSlot* slot : slots) slot->OnSent(playerId, hasArrived);
    if (hasArrived) SaveCountAtChoice().reset();
}

// Compares with the cloud again before anything is sent: the player may have gone on with his game on another device since the last time.
Task<> PlayerSaveLoadService::CompareWithCloudAndSendSaves() {
    const int requestsBefore = _comparisonRequestCount;
    const Cloud cloud = co_await CompareWithCloud();
    if (cloud == Cloud::Unknown || requestsBefore != _comparisonRequestCount || !CanSaveOnline() || _isSavingStopped) co_return;
    if (cloud == Cloud::Other) {
        RequireChoiceOfCopy();
        co_return Asked().chooseCopy();
    }
    if (!HasCloudData()) co_return SelectSnapshotAndSave(true, false);
    for (const auto& slot : _slots) slot->TakeNewestCopy();
    // If the device has saved since it last sent its game, it stores the new value of SavesInCloud before the cloud gets the copy.
    if (const auto auth = AuthCollection().SnapshotFromDevice(); auth && auth->Saves > auth->SavesInCloud) {
        PlayerService::Of<PlayerAuthService>().CountSave(true);
        Slot("player_auth").SaveOffline();
    }
    GetSaveStore().Commit();
    _isCloudOurs = true;
    SendToCloud();
}

static constexpr double kRestingInterval = 60;    // seconds between two saves while nobody plays, so that the disk rests as well
static constexpr double kSaveSoonInterval = 0.2;  // seconds between two saves for SaveSoon(): ten rewards in a row are one or two saves
// How long the game could not be saved before the player is told, and how long until he is told again.
static constexpr double kSecondsUntilWarning = 5, kSecondsBetweenWarnings = 60;

void PlayerSaveLoadService::TrySaveData() {
    if (!_isLoaded || _isSavingStopped) return;
    const double now = engine::Game::Current().UnscaledNow();
    const bool rests = UtilityGame::IsSleepModeShown() || !engine::Game::Current().IsPainted();
    const double interval = _shouldSaveSoon ? kSaveSoonInterval : rests ? kRestingInterval : PlayerConstant::SAVE_DEVICE_INTERVAL;
    if (now - _lastSaveOffline >= interval) {
        _shouldSaveSoon = false;
        bool pending = false;
        for (const auto& slot : _slots) pending = pending || slot->IsDeviceWritePending();
        if (pending) {
            _lastSaveOffline = now;
            PlayerService::Of<PlayerAuthService>().CountSave(_isCloudOurs);
            for (const auto& slot : _slots) slot->SaveOffline();
            GetSaveStore().Commit();
        }
    }
    WarnIfUnsaved(now);
    if (now - _lastSaveOnline < PlayerConstant::SAVE_FIRESTORE_INTERVAL || !CanSaveOnline()) return;
    _lastSaveOnline = now;
    CompareWithCloudAndSendSaves().Forget();
}

// Warns the player while his game cannot be written to the disk: when that has lasted for some seconds, and then once a minute.
void PlayerSaveLoadService::WarnIfUnsaved(double now) {
    if (!GetSaveStore().LastProblem()) _nextWarningAt = now + kSecondsUntilWarning;
    if (now < _nextWarningAt) return;
    _nextWarningAt = now + kSecondsBetweenWarnings;
    UIService::ShowToastNotification(GetSaveTroubleText());
}

void PlayerSaveLoadService::ForceSaveAll(bool ignoreIsCheating) {
    if (!_isLoaded || _isSavingStopped || (PlayerService::IsCheating() && !ignoreIsCheating)) return;
    const bool hasChosen = PlayerService::Of<PlayerAuthService>().IsSelectedConflictData();
    // Until the player has chosen between two saved games, only the device is written, not the cloud.
    if (!hasChosen) LogHelper::LogError("Can not save because is IsSelectedConflictData=False");
    PlayerService::Of<PlayerAuthService>().CountSave(_isCloudOurs);
    for (const auto& slot : _slots) slot->SaveOffline();
    GetSaveStore().Commit();
    if (!hasChosen || !_isCloudOurs || _bindingCount) return;
    // The disk comes first: if the game were killed with only the cloud written, the next start would ask the player which copy counts.
    GetSaveStore().Flush();
    SendToCloud();
}

// ---------------------------------------------------------------- deleting

// Deletes the records in the cloud, and then those on the device. If the cloud cannot delete all of them, the device keeps its records and sends
// them to the cloud again.
Task<bool> PlayerSaveLoadService::DeletePlayerAsync() {
    const bool started = std::exchange(IsStart, false);
    _isSavingStopped = true;
    std::vector<Task<bool>> deletions;
    for (const auto& slot : _slots) deletions.push_back(slot->DeleteDataOnline());
    bool all = true;
    for (auto& deletion : deletions) all = co_await std::move(deletion) && all;
    if (all) {
        for (const auto& slot : _slots) slot->DeleteDataOffline();
        GetSaveStore().Commit();
    } else {
        for (const auto& slot : _slots) slot->SendCopyAgain();  // the cloud may have deleted some of the records
        SendToCloud();
        _isSavingStopped = false;
        IsStart = started;
    }
    co_return all;
}

// ---------------------------------------------------------------- for developers

static constexpr const char* kDumpCollection = "server_admin_data_test";  // the cloud's collection for dumps of whole players

Task<> PlayerSaveLoadService::BindDataToSave(std::string documentName) {
    Value players = Value::Map();
    for (const auto& slot : _slots)
        if (slot->CollectionName() != "player_segment")
            players.Set(slot->CollectionName(), Value::Map{{"collection_name", slot->CollectionName()}, {"json_data", slot->Dump()}});
    Value document;
    document.Set("player_data", std::move(players));
    if (co_await Outside::Get().cloud->Write(kDumpCollection, documentName, std::move(document), engine::Game::Current().Forever()))
        UIService::ShowToastNotification("Save data to server success");
    else LogHelper::LogError("The dump " + documentName + " could not be written");
}

Task<> PlayerSaveLoadService::LoadDataFromServerAdmin(std::string documentName) {
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(kDumpCollection, documentName, engine::Game::Current().Forever());
    if (reply.status == ReadStatus::Failed) {
        UIService::ShowToastNotification(" Load data from server failed");
        LogHelper::LogError(reply.error);
    } else if (reply.status == ReadStatus::Absent) {
        UIService::ShowToastNotification("Data is null");
    } else {
        for (const auto& slot : _slots)
            if (slot->CollectionName() != "player_segment")
                slot->Restore(reply.document["player_data"][slot->CollectionName()]["json_data"].AsText());
        ForceSaveAll(true);  // saves all records at once: otherwise the next start could mix those of two players
    }
}

Task<> PlayerSaveLoadService::LoadOtherPlayerData(std::string playerId) {
    IsStart = false;
    _isSavingStopped = true;  // otherwise the other player's data would be saved as this player's
    std::vector<Task<>> loads;
    for (const auto& slot : _slots) loads.push_back(slot->LoadDataOtherUser(playerId));
    co_await engine::All(std::move(loads));
}
