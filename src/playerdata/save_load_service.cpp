#include "playerdata/save_load_service.h"

#include "engine/log.h"
#include "engine/limit_counts.h"
#include "foundation/log_helper.h"
#include "foundation/network.h"
#include "foundation/preferences.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"

using engine::ReadStatus;
using engine::Store;
using engine::Task;
using engine::Value;
using outside::Outside;

static engine::Life& Forever() { return engine::Game::Current().Forever(); }

// ---------------------------------------------------------------- a copy

// Fields that the slot itself adds to a copy. The last two stand only in the device's file, for the next start: kIsCopyUnsentKey until the cloud has
// confirmed what is in it, kMayCloudBeNewerKey until it is known what the cloud has.
static constexpr std::string_view kSaveCountKey = "save_count", kIsCopyUnsentKey = "device:unsent",
                                  kMayCloudBeNewerKey = "device:uncertain";

SaveSlot::Copy::Copy(Value tree, Store from, const std::string& name)
    : _tree(std::move(tree)),
      _saveCount(std::clamp<int64_t>(_tree[kSaveCountKey].AsInt(), 0, INT64_MAX / 2)),
      _loadedFrom(from),
      _name(name) {}

SaveSlot::RecordPtr SaveSlot::Copy::Record(const RecordKind& kind) {
    if (_record) return _type == &kind.type ? _record : nullptr;
    _type = &kind.type;
    _record = kind.make();
    _unknownFields = engine::TakeUnknownFields(*_type, _tree);
    std::erase_if(_unknownFields, [](const engine::Unknown& one) {
        return one.path[0] == kSaveCountKey || one.path[0] == kIsCopyUnsentKey || one.path[0] == kMayCloudBeNewerKey;
    });
    engine::LoadValue(*_type, _record.get(), _tree, _loadedFrom, [this](const std::string& what) {
        LogHelper::LogError(_name + ": " + what + " has the wrong kind of value and keeps its default");
    });
    engine::LimitCounts(*_type, _record.get());
    _tree = {};
    return _record;
}

void SaveSlot::Copy::SetPlayerId(const std::string& id) {
    if (_record) _record->PlayerId = id;
    else _tree.Set("_id", id);
}

void SaveSlot::Copy::CountSave() {
    ++_saveCount;
    if (_record) _record->LastSaveTime = TimeService::CurrentTime();
    else _tree.Set("last_save_time", TimeService::CurrentTime());
}

Value SaveSlot::Copy::Tree(Store store) const {
    Value tree = _record ? engine::ToValue(*_type, _record.get(), store) : _tree;
    tree.Set(kSaveCountKey, _saveCount);
    engine::PutBack(tree, _unknownFields);
    return store == Store::Cloud ? engine::WithoutDeviceOnlyFields(tree) : tree;
}

// ---------------------------------------------------------------- writing

void SaveSlot::SaveData(RecordPtr record, const RecordKind& kind) {
    if (!record) return;  // a record that no service has read can't have changed
    SaveWithNextChange(std::move(record), kind);
    _isNeedSaveOnline = _isNeedSaveOffline = true;
}

void SaveSlot::SaveWithNextChange(RecordPtr record, const RecordKind& kind) {
    _isSavedWithNextChange = true;
    if (!_device || !_device->Is(record)) {
        const CopyPtr before = std::exchange(_device, std::make_shared<Copy>(std::move(record), kind.type, _collectionName));
        if (before) _device->RaiseSaveCountTo(*before);
    }
    _pending = _device;
    _wasSavedBeforeComparison = _mayCloudBeNewer;
}

bool SaveSlot::WriteToDevice(Copy& copy) {
    if (_isNeedSaveOnline) copy.CountSave();  // a record that the cloud already has is not counted as a new save
    try {
        Value tree = copy.Tree(Store::Device);
        tree.Set(kIsCopyUnsentKey, _isNeedSaveOnline || _copiesBeingSent > 0);
        tree.Set(kMayCloudBeNewerKey, _mayCloudBeNewer);
        GetSaveStore().Put(_collectionName, std::move(tree));
        return true;
    } catch (const std::exception& e) {
        LogHelper::LogError("[SAVE TO DEVICE] Collection Name=" + _collectionName + " Error=" + e.what());
        return false;
    }
}

void SaveSlot::SaveOffline() {
    if (_pending && std::exchange(_isSavedWithNextChange, false)) _isNeedSaveOnline = _isNeedSaveOffline = true;
    if (!IsDeviceWritePending()) return;
    _pending->SetPlayerId(_playerId);
    _isNeedSaveOffline = !WriteToDevice(*_pending);
}

// Returns the pending record if the cloud lacks it, else nothing. A record that did not arrive is returned again at the next call.
std::optional<Value> SaveSlot::TakeRecordForCloud() {
    if (!_isNeedSaveOnline) return std::nullopt;
    _isNeedSaveOnline = false;
    ++_copiesBeingSent;
    if (!_pending) return Value();  // the player has chosen a game that lacks this collection
    _pending->SetPlayerId(_playerId);
    return _pending->Tree(Store::Cloud);
}

void SaveSlot::OnSent(const std::string& playerId, bool hasArrived) {
    --_copiesBeingSent;
    // A record that has arrived is written to the device once more, to note that. Any other is sent again.
    if (playerId == _playerId) (hasArrived ? _isNeedSaveOffline : _isNeedSaveOnline) = true;
}

// ---------------------------------------------------------------- reading

void SaveSlot::LoadOffline(std::string playerId) {
    _playerId = std::move(playerId);
    Value tree;
    bool isOlder = false;
    const ReadStatus status = GetSaveStore().Read(_collectionName, tree, &isOlder);
    if (status == ReadStatus::Failed) LogHelper::LogError("[LOAD FROM DEVICE] Error=" + _collectionName + " is damaged");
    const bool isUnsent = tree[kIsCopyUnsentKey].AsBool();
    _wasSavedBeforeComparison = tree[kMayCloudBeNewerKey].AsBool();
    _mayCloudBeNewer = _wasSavedBeforeComparison || isOlder || status != ReadStatus::Found;
    _isDeviceFileDamaged = status == ReadStatus::Failed;
    _cloud = nullptr;
    if (!_isNeedSaveOffline) _pending = nullptr;  // drops the record that a failed start has left
    if (!_pending) _isNeedSaveOnline = false;
    _device = status == ReadStatus::Found ? std::make_shared<Copy>(std::move(tree), Store::Device, _collectionName) : nullptr;
    if (!_device) return;
    _deviceFileOwnerId = _device->PlayerId();
    _device->SetPlayerId(_playerId);
    if (isUnsent) SendCopyAgain();
}

Task<ReadStatus> SaveSlot::LoadOnline(std::string playerId) {
    _playerId = playerId;
    const auto ask = [this, playerId](engine::Life& life) { return Outside::Get().cloud->Read(_collectionName, playerId, life); };
    outside::CloudReply reply =
        co_await AnswerWithin<outside::CloudReply>(engine::UnscaledSecondsWhileRunning{PlayerConstant::MAX_WAIT_FOR_ANSWER}, ask,
            {ReadStatus::Failed, {}, "the cloud does not answer"});
    if (reply.status == ReadStatus::Failed) LogHelper::LogError("[LOAD FROM FIRESTORE] ERROR: " + reply.error);
    else
        LogHelper::Log("[LOAD FROM FIRESTORE] " + _collectionName + " ID = " + playerId +
                       (reply.status == ReadStatus::Found ? " FOUND" : " not found"));
    _cloud = reply.status == ReadStatus::Found && reply.document["_id"].AsText() == playerId
                 ? std::make_shared<Copy>(std::move(reply.document), Store::Cloud, _collectionName)
                 : nullptr;
    if (reply.status != ReadStatus::Failed && _device && (!_cloud || _device->IsNewerThan(*_cloud))) SendCopyAgain();
    co_return reply.status;
}

void SaveSlot::TakeNewestCopy() {
    if (!std::exchange(_mayCloudBeNewer, false)) return;
    // With equal numbers of saves the cloud's copy is the newer one: a change may reach the cloud before it is counted and saved on the device.
    const bool isNewer = _cloud && (!_device || !_device->IsNewerThan(*_cloud));
    if (isNewer) _device = _cloud;
    if (!isNewer && !std::exchange(_wasSavedBeforeComparison, false)) return;
    _wasSavedBeforeComparison = false;
    _pending = _device;
    _isNeedSaveOffline = true;
    SaveOffline();
}

Task<> SaveSlot::LoadDataOtherUser(std::string playerId) {
    _playerId = playerId;
    outside::CloudReply reply = co_await Outside::Get().cloud->Read(_collectionName, playerId, Forever());
    if (reply.status == ReadStatus::Found)
        _device = _cloud = std::make_shared<Copy>(std::move(reply.document), Store::Cloud, _collectionName);
    else if (reply.status == ReadStatus::Failed) LogHelper::LogError("[LOAD FROM FIRESTORE] ERROR: " + reply.error);
    _isNeedSaveOnline = false;
}

void SaveSlot::OnSelectSnapshotAndSave(bool selectLocal) {
    if (_playerId.empty()) return;
    const bool isLost = std::exchange(_isDeviceFileDamaged, false) && !_device;
    if (_cloud && _device) _cloud->RaiseSaveCountTo(*_device), _device->RaiseSaveCountTo(*_cloud);
    if (selectLocal && !isLost) _cloud = _device;
    else _device = _cloud;
    _mayCloudBeNewer = _wasSavedBeforeComparison = false;
    _deviceFileOwnerId = _playerId;
    _pending = _device;
    _isNeedSaveOnline = true;  // without a pending record, this deletes the collection in the cloud
    _isNeedSaveOffline = _pending != nullptr;
    if (_pending) SaveOffline();
    else if (!isLost) DeleteDataOffline();
}

// ---------------------------------------------------------------- deleting

void SaveSlot::DeleteDataOffline() { GetSaveStore().Remove(_collectionName); }

// True at once for a guest, who has nothing in the cloud.
Task<bool> SaveSlot::DeleteDataOnline() {
    if (!PlayerAuthService::IsAccountConnectedToAnyProvider()) co_return true;
    const auto ask = [this](engine::Life& life) { return Outside::Get().cloud->Delete(_collectionName, _playerId, life); };
    const bool done = co_await AnswerWithin<bool>(engine::UnscaledSecondsWhileRunning{PlayerConstant::MAX_WAIT_FOR_ANSWER}, ask, false);
    if (!done) LogHelper::LogError(_collectionName + " could not be deleted from the cloud");
    co_return done;
}

void SaveSlot::SendCopyAgain() {
    if (!_pending) _pending = _device;
    if (_pending) _isNeedSaveOnline = true;
}

// ---------------------------------------------------------------- for developers

std::string SaveSlot::Dump() const { return _device ? engine::WriteJson(_device->Tree(Store::Device)) : "null"; }

void SaveSlot::Restore(const std::string& json) {
    Value tree;
    std::string error;
    if (!engine::ParseJson(json, tree, &error)) return LogHelper::LogWarning("Serialization/Deserialization error: " + error);
    if (!tree.IsMap()) {  // the restored game lacks this collection: its service begins a new record
        _device = _pending = nullptr;
        return DeleteDataOffline();
    }
    tree.Set("_id", _playerId);  // the restored game may come from another player
    _device = std::make_shared<Copy>(std::move(tree), Store::Device, _collectionName);
    _pending = _device;
    _isNeedSaveOffline = _isNeedSaveOnline = true;
}
