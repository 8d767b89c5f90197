#pragma once
// The save slot of one collection: the copy from the device, the copy from the cloud and the record that waits to be written.
// A feature's service uses only GetSnapshot and SaveData; the hubs decide when slots load, tick, choose and delete.
#include <memory>
#include <string>

#include "engine/describe.h"
#include "engine/files.h"
#include "engine/task.h"
#include "playerdata/base_player_component.h"

struct PlayerConstant {
    static constexpr double SAVE_DEVICE_INTERVAL = 3;
    static constexpr double SAVE_FIRESTORE_INTERVAL = 60;
    static constexpr const char* SNAPSHOT_TIME_KEY = "_snapshot_time";
};

// Everything about a slot that does not depend on its record's type.
class SaveSlot {
public:
    using RecordPtr = std::shared_ptr<BasePlayerComponent>;
    SaveSlot(std::string collectionName, const engine::Type& type, RecordPtr (*make)());
    virtual ~SaveSlot() = default;

    const std::string& CollectionName() const { return _collectionName; }
    const std::string& PlayerId() const { return _playerId; }
    // The hub writes all changed collections in one pass as soon as one of them is due, so that a deal is never saved by half.
    bool IsDeviceWriteDue() const;
    void SaveOfflineNow();
    void TrySaveOnline();
    void ForceSaveData();
    engine::Task<> LoadOffline(std::string playerId);
    // What came of it: an unreadable cloud never counts as an empty one.
    engine::Task<engine::ReadStatus> LoadOnline(std::string playerId);
    bool CheckNeedUpdateOnline() const;
    void OnSelectSnapshotAndSave(bool selectLocal);
    void DeleteDataOffline();
    void DeleteDataOnline();
    engine::Task<> DeleteDataOnlineAsync();
    void DeleteDataAll();
    engine::Task<> DeleteDataAllAsync();
    engine::Task<> LoadDataOtherUser(std::string playerId);

    bool HasDeviceCopy() const { return _device != nullptr; }
    bool HasCloudCopy() const { return _cloud != nullptr; }
    engine::ReadStatus DeviceStatus() const { return _deviceStatus; }

protected:
    void SaveRecord(RecordPtr record);
    bool SaveToDevice(const RecordPtr& record);
    void SaveToFirestore(const RecordPtr& record);
    engine::Task<> Send(engine::Value document, std::string playerId);
    RecordPtr Read(const engine::Value& value, engine::Store store) const;
    void LoadFromDevice();

    std::string _playerId, _collectionName;
    const engine::Type& _type;
    RecordPtr (*_make)();
    bool _isNeedSaveOnline = false, _isNeedSaveOffline = false;
    DateTime _lastSaveTimeOnline, _lastSaveTimeOffline;
    RecordPtr _cloud, _device, _pending;
    engine::ReadStatus _deviceStatus = engine::ReadStatus::Absent;
};

template <class T>
class SaveLoadService final : public SaveSlot {
public:
    explicit SaveLoadService(std::string collectionName)
        : SaveSlot(std::move(collectionName), engine::TypeOf<T>(), []() -> RecordPtr { return std::make_shared<T>(); }) {}

    // The device copy, else the cloud copy, else none.
    std::shared_ptr<T> GetSnapshot() const { return std::static_pointer_cast<T>(_device ? _device : _cloud); }
    void SaveData(std::shared_ptr<T> data) { SaveRecord(std::move(data)); }
    std::shared_ptr<T> SnapshotFromFirestore() const { return std::static_pointer_cast<T>(_cloud); }
    std::shared_ptr<T> SnapshotFromDevice() const { return std::static_pointer_cast<T>(_device); }
};
