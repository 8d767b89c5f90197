#pragma once
// The features' services, each the only one of its kind: PlayerService::Of<RingService>().
//
// A service is made when it is first asked for. In Initialize it may ask for other services, even for those that ask for it, because its
// pointer is stored by then; a constructor must not. Register adds a service to the steps of the start:
//
//   void RegisterRings(engine::Game&) { PlayerService::Register<RingService>(2); }     // start-up step 2
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/game.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "playerdata/rekey_by_id.h"
#include "playerdata/player_save_load_service.h"

// When a service begins a new day by itself. CheckNewDay always does it.
enum class NewDayTrigger {
    AtStart,     // the service begins its day when the game starts, when another copy of the player's game was chosen, and at midnight
    AtMidnight,  // the service begins its day at midnight, if the game is running
    OnItsPage,   // the service waits until its page calls CheckNewDay
};

class PlayerServiceBase : public ServedByPlayerService {
public:
    virtual ~PlayerServiceBase();
    // Reads the record from its slot, or makes a new one under the player's id. Does nothing if the record is loaded already.
    virtual void CreateOrLoadPlayerCollection() = 0;
    // Hands the record to its slot, which writes it with the next save.
    virtual void SavePlayerCollection() = 0;
    // Reads the record even if one is loaded already: called when the player has chosen another save. A service that derives anything from
    // its record works it out anew here.
    virtual void UpdatePlayerCollection() = 0;
    // Resets what is counted for a day, if that has not happened yet today. A page that shows such a count has to call this first.
    virtual void CheckNewDay() {}

protected:
    explicit PlayerServiceBase(NewDayTrigger newDayTrigger = NewDayTrigger::OnItsPage) : _newDayTrigger(newDayTrigger) {}
    // Subscribes to a message until the service is gone.
    template <class E>
    void Listen(E channel, Messenger::Callback callback, int order = MessagePriority::LOWEST) {
        _subscriptions.push_back(Sub(this, channel, std::move(callback), order));
    }

private:
    friend class PlayerService;
    void SubscribeToReloadAndNewDay();
    void ReloadRecord();     // takes the record anew from the loaded save, for example after the player has chosen another one
    void BeginDayAtStart();  // calls CheckNewDay if the service has NewDayTrigger::AtStart
    NewDayTrigger _newDayTrigger;
    std::vector<ISubscription> _subscriptions;
};

// Base of services that have one record. PlayerServiceOf adds the record's type.
class PlayerRecordService : public PlayerServiceBase {
public:
    void CreateOrLoadPlayerCollection() override {
        if (!_record) PlayerRecordService::UpdatePlayerCollection();
    }
    void SavePlayerCollection() override;
    void UpdatePlayerCollection() override;
    void CheckNewDay() override;

protected:
    using DayField = DateTime BasePlayerComponent::*;  // the field of the record that holds the day on which it last began anew
    PlayerRecordService(const char* collectionName, const SaveSlot::RecordKind& kind, DayField day, NewDayTrigger begins)
        : PlayerServiceBase(begins), _collectionName(collectionName), _kind(kind), _day(day) {}
    // Called when a new day has begun. The record already has the new date and is marked for saving.
    virtual void OnNewDay() {}
    // Whether the record still counts what was done on another day, as nobody has called CheckNewDay since. For code that only reads it,
    // such as a red dot.
    bool IsOfAnotherDay() const { return _day && _record && TimeService::IsOnNewDay(_record.get()->*_day); }
    void SaveWithNextChange();  // for changes that only time has made: they are written when something else is saved
    virtual void FillUntypedRecord(BasePlayerComponent& record) = 0;
    virtual void MendUntypedRecord(BasePlayerComponent& record) = 0;
    BasePlayerComponent& GetUntypedRecord() {
        if (!_record) CreateOrLoadPlayerCollection();
        return *_record;
    }

private:
    SaveSlot& OwnSlot() const { return PlayerSaveLoadService::Slot(_collectionName); }
    const char* _collectionName;
    const SaveSlot::RecordKind& _kind;
    DayField _day;
    std::shared_ptr<BasePlayerComponent> _record;
};

// Base of a service with one record, of the type Record. The constructor names the collection. A service that counts by the day also
// names the field in which it notes that day, and says in OnNewDay what a new one brings:
//
//   DungeonService::DungeonService() : PlayerServiceOf("player_dungeons", &PlayerDungeonCollection::TimeRefresh) {}
//   void DungeonService::OnNewDay() { FillUpKeys(); … }
//
// The constructor stands in the .cpp: how the record is read and written is compiled there, and not wherever somebody asks for the service.
template <class Record>
class PlayerServiceOf : public PlayerRecordService {
public:
    explicit PlayerServiceOf(const char* collectionName)
        : PlayerRecordService(collectionName, SaveLoadService<Record>::kRecordKind, nullptr, NewDayTrigger::OnItsPage) {}
    PlayerServiceOf(const char* collectionName, DateTime Record::*day, NewDayTrigger begins = NewDayTrigger::AtStart)
        : PlayerRecordService(collectionName, SaveLoadService<Record>::kRecordKind, static_cast<DayField>(day), begins) {}

protected:
    virtual void FillNewRecord(Record&) {}  // fills in what a new player starts with
    virtual void MendRecord(Record&) {}     // repairs values in a saved record with which the game cannot go on
    Record& GetRecord() { return static_cast<Record&>(GetUntypedRecord()); }

private:
    void FillUntypedRecord(BasePlayerComponent& record) final { FillNewRecord(static_cast<Record&>(record)); }
    void MendUntypedRecord(BasePlayerComponent& record) final { MendRecord(static_cast<Record&>(record)); }
};

// Makes, finds and reloads the services of the features, such as PlayerService::Of<MoneyService>().
class PlayerService {
public:
    template <class T>
    static T& Of() {
        static_assert(std::is_base_of_v<ServedByPlayerService, T>, "only a player's service: derive it from PlayerServiceBase");
        auto& service = engine::Game::Current().Of<ServiceHolder<T>>().service;
        if (!service) AddService(service, new T());
        return static_cast<T&>(*service);
    }

    // Makes the service at this step of the start, 0 to 25. Those of one step are made in the order they were registered.
    template <class T>
    static void Register(int step) {
        RegisterServiceMaker(step, [] { Of<T>(); });
    }
    static void RegisterServiceMaker(int step, std::function<void()> make);  // step: when in the start `make` runs, 0 to 25
    // Runs `initialize` at this step of the game's start, 0 to 25. The start waits until the task is done.
    static void RegisterTask(int step, std::function<engine::Task<>()> initialize);
    static engine::Task<> InitializeServices();
    // Every service reads its record again, in the order of the start.
    static engine::Task<> ReloadData();

    static bool IsCheating();           // whether developer mode is on
    static void SetCheatMode(bool on);  // switches developer mode without publishing cheat_status_change
    static void ChangeCheatStatus();    // switches developer mode on or off, and publishes cheat_status_change

private:
    template <class T>
    struct ServiceHolder {
        std::unique_ptr<ServedByPlayerService> service;
    };
    // Puts the new service into `place` and initializes it.
    static void AddService(std::unique_ptr<ServedByPlayerService>& place, ServedByPlayerService* made);
};
