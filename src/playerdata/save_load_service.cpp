#include "playerdata/save_load_service.h"

#include "engine/log.h"
#include "foundation/log_helper.h"
#include "foundation/preferences.h"
#include "outside/outside.h"

using engine::ReadStatus;
using engine::Store;
using engine::Task;
using outside::Outside;

SaveSlot::SaveSlot(std::string collectionName, const engine::Type& type, RecordPtr (*make)())
    : _collectionName(std::move(collectionName)), _type(type), _make(make), _lastSaveTimeOnline(TimeService::CurrentTime()),
      _lastSaveTimeOffline(_lastSaveTimeOnline - Duration::FromDays(1)) {}

void SaveSlot::SaveRecord(RecordPtr record) {
    _isNeedSaveOnline = _isNeedSaveOffline = true;
    _pending = _device = std::move(record);
}

// ---------------------------------------------------------------- writing

bool SaveSlot::IsDeviceWriteDue() const {
    return _isNeedSaveOffline && (TimeService::CurrentTime() - _lastSaveTimeOffline).TotalSeconds() >= PlayerConstant::SAVE_DEVICE_INTERVAL;
}

void SaveSlot::SaveOfflineNow() {
    if (!_isNeedSaveOffline) return;
    _isNeedSaveOffline = false;
    _lastSaveTimeOffline = TimeService::CurrentTime();
    if (!_pending) return;
    _pending->PlayerId = _playerId;
    _isNeedSaveOffline = !SaveToDevice(_pending);
}

void SaveSlot::TrySaveOnline() {
    if (!_isNeedSaveOnline || _playerId.empty() || !_pending) return;
    const DateTime now = TimeService::CurrentTime();
    if ((now - _lastSaveTimeOnline).TotalSeconds() < PlayerConstant::SAVE_FIRESTORE_INTERVAL) return;
    _isNeedSaveOnline = false;
    _lastSaveTimeOnline = now;
    _pending->PlayerId = _playerId;
    SaveToFirestore(_pending);
}

void SaveSlot::ForceSaveData() {
    if (!_pending) return;
    if (_isNeedSaveOffline) _isNeedSaveOffline = !SaveToDevice(_pending);
    if (!_isNeedSaveOnline) return;
    if (!_playerId.empty()) _pending->PlayerId = _playerId;
    if (_pending->PlayerId.empty()) return;
    _isNeedSaveOnline = false;
    SaveToFirestore(_pending);
}

bool SaveSlot::SaveToDevice(const RecordPtr& record) {
    record->LastSaveTime = TimeService::CurrentTime();
    try {
        SaveFiles().Put(_collectionName, engine::SaveValue(_type, record.get(), Store::Device));
        return true;
    } catch (const std::exception& e) {
        LogHelper::LogError("[SAVE TO DEVICE] Collection Name=" + _collectionName + " Error=" + e.what());
        return false;
    }
}

static bool IsBound() {
    const outside::Account* account = Outside::Get().signIn->Current();
    return account && account->IsBound();
}

// Sent and not waited for; when it fails the change stays pending.
Task<> SaveSlot::Send(engine::Value document, std::string playerId) {
    const bool written = co_await Outside::Get().cloud->Write(_collectionName, playerId, std::move(document), engine::Game::Current().Forever());
    if (!written && playerId == _playerId) _isNeedSaveOnline = true;
}

void SaveSlot::SaveToFirestore(const RecordPtr& record) {
    if (record->PlayerId.empty()) return LogHelper::LogError("Can not save because Data not have Player Id at " + _collectionName);
    if (!IsBound()) return;
    LogHelper::Log("[SAVE TO FIRESTORE] " + std::string(_type.name) + " ID = " + _playerId);
    Send(engine::SaveValue(_type, record.get(), Store::Cloud), record->PlayerId).Forget();
}

// ---------------------------------------------------------------- reading

SaveSlot::RecordPtr SaveSlot::Read(const engine::Value& value, Store store) const {
    RecordPtr record = _make();
    engine::LoadValue(_type, record.get(), value, store, [this](const std::string& what) {
        LogHelper::LogError(_collectionName + ": " + what + " has the wrong kind of value and keeps its default");
    });
    return record;
}

void SaveSlot::LoadFromDevice() {
    engine::Value value;
    _deviceStatus = SaveFiles().Read(_collectionName, value);
    _device = _deviceStatus == ReadStatus::Found ? Read(value, Store::Device) : nullptr;
    if (_deviceStatus == ReadStatus::Failed) LogHelper::LogError("[LOAD FROM DEVICE] Error=" + _collectionName + " cannot be read");
}

Task<> SaveSlot::LoadOffline(std::string playerId) {
    _playerId = std::move(playerId);
    LoadFromDevice();
    if (_device) _device->PlayerId = _playerId;
    co_return;
}

Task<ReadStatus> SaveSlot::LoadOnline(std::string playerId) {
    _playerId = playerId;
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(_collectionName, playerId, engine::Game::Current().Forever());
    const std::string what = "[LOAD FROM FIRESTORE] " + std::string(_type.name) + " ID = " + playerId;
    RecordPtr record;
    if (reply.status == ReadStatus::Failed) LogHelper::LogError("[LOAD FROM FIRESTORE] ERROR: " + reply.error);
    else LogHelper::Log(what + (reply.status == ReadStatus::Found ? " FOUND" : " not found"));
    if (reply.status == ReadStatus::Found) record = Read(reply.document, Store::Cloud);
    _cloud = record && record->PlayerId == playerId ? record : nullptr;
    _isNeedSaveOnline = _cloud ? CheckNeedUpdateOnline() : reply.status != ReadStatus::Failed;
    co_return reply.status;
}

Task<> SaveSlot::LoadDataOtherUser(std::string playerId) {
    _playerId = playerId;
    const outside::CloudReply reply = co_await Outside::Get().cloud->Read(_collectionName, playerId, engine::Game::Current().Forever());
    if (reply.status == ReadStatus::Found) _device = _cloud = Read(reply.document, Store::Cloud);
    _isNeedSaveOnline = false;
}

bool SaveSlot::CheckNeedUpdateOnline() const { return _device && _cloud && _device->LastSaveTime > _cloud->LastSaveTime; }

void SaveSlot::OnSelectSnapshotAndSave(bool selectLocal) {
    if (_playerId.empty()) return;
    if (selectLocal) _cloud = _device;
    else _device = _cloud;
    _pending = _device;
    if (!_pending) return DeleteDataAll();
    _pending->PlayerId = _playerId;
    SaveToDevice(_pending);
    SaveToFirestore(_pending);
}

// ---------------------------------------------------------------- deleting

void SaveSlot::DeleteDataOffline() {
    SaveFiles().Remove(_collectionName);
    SaveFiles().Remove(_collectionName + PlayerConstant::SNAPSHOT_TIME_KEY);
}

void SaveSlot::DeleteDataOnline() { DeleteDataOnlineAsync().Forget(); }

Task<> SaveSlot::DeleteDataOnlineAsync() {
    if (!co_await Outside::Get().cloud->Delete(_collectionName, _playerId, engine::Game::Current().Forever())) throw std::runtime_error(_collectionName + " could not be deleted from the cloud");
}

void SaveSlot::DeleteDataAll() {
    DeleteDataOnline();
    DeleteDataOffline();
}

Task<> SaveSlot::DeleteDataAllAsync() {
    DeleteDataOffline();
    co_await DeleteDataOnlineAsync();
}
