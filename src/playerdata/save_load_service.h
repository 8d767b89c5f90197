#pragma once
// The save slot of one collection: the copy from the device, the copy from the cloud and the record that waits to be written.
// A feature's service uses only GetSnapshot and SaveData; the hub (PlayerSaveLoadService) decides when slots load, write, choose and delete.
//
// A slot needs no record type for all that: a copy stays the plain tree that was read until a feature asks for its record.
#include <memory>
#include <optional>
#include <string>

#include "engine/describe.h"
#include "engine/files.h"
#include "engine/saved_tree.h"
#include "engine/task.h"
#include "playerdata/base_player_component.h"

// How often the player's game is saved, and how long the cloud may take to answer.
struct PlayerConstant {
    static constexpr double SAVE_DEVICE_INTERVAL = 3;      // seconds between two saves to the device
    static constexpr double SAVE_FIRESTORE_INTERVAL = 60;  // seconds between two saves to the cloud
    static constexpr double MAX_WAIT_FOR_ANSWER = 10;      // seconds until a request to the cloud or an account counts as failed
};

// The save of one feature's record, such as the player's heroes. A player has only one game, which consists of a slot for each feature.
class SaveSlot {
public:
    using RecordPtr = std::shared_ptr<BasePlayerComponent>;
    // The class of a record, and a function that makes a new one.
    struct RecordKind {
        const engine::Type& type;
        RecordPtr (*make)();
    };
    explicit SaveSlot(std::string collectionName) : _collectionName(std::move(collectionName)) {}

    bool hasService = false;  // whether this version of the game has a service that uses the record
    const std::string& CollectionName() const { return _collectionName; }
    bool HasDeviceCopy() const { return _device != nullptr; }
    bool HasCloudCopy() const { return _cloud != nullptr; }
    RecordPtr DeviceRecord(const RecordKind& kind) const { return _device ? _device->Record(kind) : nullptr; }
    RecordPtr CloudRecord(const RecordKind& kind) const { return _cloud ? _cloud->Record(kind) : nullptr; }
    // The device copy, else the cloud copy, else none.
    RecordPtr GetSnapshot(const RecordKind& kind) const { return HasDeviceCopy() ? DeviceRecord(kind) : CloudRecord(kind); }
    void SaveData(RecordPtr record, const RecordKind& kind);
    void SaveWithNextChange(RecordPtr record, const RecordKind& kind);

    // ---- for the hub
    bool IsDeviceWritePending() const { return _isNeedSaveOffline && _pending; }
    void SaveOffline();  // writes the pending record; it reaches the disk with the next GetSaveStore().Commit()
    std::optional<engine::Value> TakeRecordForCloud();          // gives the record that the cloud lacks; OnSent is told whether it arrived
    void OnSent(const std::string& playerId, bool hasArrived);  // hasArrived: whether the cloud has the record now
    void LoadOffline(std::string playerId);                     // reads the device's copy
    // Reads the cloud's copy. Absent: the cloud has none. Failed: the cloud cannot be read.
    engine::Task<engine::ReadStatus> LoadOnline(std::string playerId);
    // Loads another player's record from the cloud in place of this one; keeps this one if there is none.
    engine::Task<> LoadDataOtherUser(std::string playerId);
    // Whether the cloud may have a newer copy than the device, or the only one: the device's newest file was lost, or the cloud has never been
    // asked. This is saved in the device's file until the cloud has answered.
    bool MayCloudBeNewer() const { return _mayCloudBeNewer; }
    // Whether the device's and the cloud's copy were written without knowledge of each other: only the player can say which counts.
    bool IsDiverged(bool isPlaying) const { return _mayCloudBeNewer && _cloud && (isPlaying || _wasSavedBeforeComparison); }
    void TakeNewestCopy();  // replaces the device's copy if the cloud's is newer; for when the cloud was read and nothing diverged
    // Writes the copy that the player has chosen to device and cloud. If the chosen game lacks this collection, it is deleted in both; but if
    // the device's files are only damaged, the cloud's copy is kept.
    void OnSelectSnapshotAndSave(bool selectLocal);
    void DeleteDataOffline();  // deletes the device's copy, not the cloud's
    engine::Task<bool> DeleteDataOnline();
    void SendCopyAgain();      // sends the device's copy with the next save to the cloud
    std::string Dump() const;  // the device copy as JSON
    const engine::Type* RecordType() const { return _device ? _device->RecordType() : nullptr; }  // null until a service has read it
    void Restore(const std::string& json);
    const std::string& Owner() const { return _deviceFileOwnerId; }  // the player id in the device's file when it was read

private:
    // One copy of the saved record: the device's or the cloud's. Holds the tree of values that was read, until a service asks for the record
    // that is made of it. Fields that only a newer version of the game knows are kept and written back.
    class Copy {
    public:
        Copy(engine::Value tree, engine::Store from, const std::string& name);
        Copy(RecordPtr record, const engine::Type& type, const std::string& name)
            : _loadedFrom(engine::Store::Device), _name(name), _record(std::move(record)), _type(&type) {}
        RecordPtr Record(const RecordKind& kind);  // null if the copy holds a record of another kind
        const engine::Type* RecordType() const { return _type; }
        bool Is(const RecordPtr& record) const { return _record == record; }
        std::string PlayerId() const { return _record ? _record->PlayerId : _tree["_id"].AsText(); }
        void SetPlayerId(const std::string& id);
        void CountSave();  // notes one more save, and its time
        void RaiseSaveCountTo(const Copy& other) { _saveCount = std::max(_saveCount, other._saveCount); }
        // For two copies of one game. The number of saves decides; the clock, which somebody may have set, only between copies of old
        // versions that did not count them.
        bool IsNewerThan(const Copy& other) const {
            return _saveCount != other._saveCount ? _saveCount > other._saveCount : LastSaveTime() > other.LastSaveTime();
        }
        engine::Value Tree(engine::Store store) const;

    private:
        DateTime LastSaveTime() const { return _record ? _record->LastSaveTime : _tree["last_save_time"].AsTime(); }
        engine::Value _tree;
        std::vector<engine::Unknown> _unknownFields;
        int64_t _saveCount = 0;     // how often this record was saved so far
        engine::Store _loadedFrom;  // where _tree comes from
        const std::string& _name;
        RecordPtr _record;
        const engine::Type* _type = nullptr;
    };
    using CopyPtr = std::shared_ptr<Copy>;
    bool WriteToDevice(Copy& copy);

    std::string _collectionName, _playerId, _deviceFileOwnerId;  // _deviceFileOwnerId: the player id in the device's file
    // Whether the pending record still has to go to the cloud, and to the device. _isSavedWithNextChange: it goes to both once another record is
    // saved.
    bool _isNeedSaveOnline = false, _isNeedSaveOffline = false, _isSavedWithNextChange = false;
    bool _mayCloudBeNewer = false, _wasSavedBeforeComparison = false;  // _wasSavedBeforeComparison: saved while _mayCloudBeNewer was set
    bool _isDeviceFileDamaged = false;  // whether the device has files of this collection and can read none of them
    int _copiesBeingSent = 0;           // copies sent to the cloud that it has not answered yet
    // What the cloud has, what the device has, and what is to be saved next. _pending is null if nothing has to be saved, or if the record is to be
    // deleted.
    CopyPtr _cloud, _device, _pending;
};

// What a feature uses to load and save its record: a SaveSlot that gives and takes records of the feature's own type T.
template <class T>
class SaveLoadService {
public:
    explicit SaveLoadService(SaveSlot& slot) : _slot(slot) {}
    std::shared_ptr<T> GetSnapshot() const { return std::static_pointer_cast<T>(_slot.GetSnapshot(kRecordKind)); }
    void SaveData(std::shared_ptr<T> data) { _slot.SaveData(std::move(data), kRecordKind); }
    // Takes a record in which only the passing of time has changed something. It is written when something else is saved, so that an idle game
    // does not write to the disk again and again.
    void SaveWithNextChange(std::shared_ptr<T> data) { _slot.SaveWithNextChange(std::move(data), kRecordKind); }
    // The record in the device's copy or in the cloud's; null if there is no such copy.
    std::shared_ptr<T> SnapshotFromDevice() const { return std::static_pointer_cast<T>(_slot.DeviceRecord(kRecordKind)); }
    std::shared_ptr<T> SnapshotFrom(bool isLocal) const { return isLocal ? SnapshotFromDevice() : SnapshotFromFirestore(); }
    std::shared_ptr<T> SnapshotFromFirestore() const { return std::static_pointer_cast<T>(_slot.CloudRecord(kRecordKind)); }

    inline static const SaveSlot::RecordKind kRecordKind{
        engine::TypeOf<T>(), []() -> SaveSlot::RecordPtr { return std::make_shared<T>(); }};

private:
    SaveSlot& _slot;
};
