#pragma once
// Base of the services of scheduled events. Each has a table, and a record that belongs to one season. The record is brought up to date
// before anything is counted, shown or taken, so a game that runs for months enters each season by itself.
//
//   class EventLetterService final : public ScheduledEvent<PlayerEventLetterCollection, EventLetterConfigData> { …
//       void OnGetLetter(int id, int quantity) { UpToDateRecord().Letters[id] += quantity; … }
//
// The record needs SeasonStartTime, Past and OnNewSeason(start). If it also counts by the day, it needs TimeRefresh and OnNewDay(), too.
#include <algorithm>

#include "events/event_service.h"
#include "foundation/load_resource_service.h"
#include "playerdata/past_seasons.h"
#include "playerdata/player_service.h"

template <class Record, class Table>
class ScheduledEvent : public PlayerServiceOf<Record>, public IEventType {
public:
    ScheduledEvent(EventType type, const char* collection) : PlayerServiceOf<Record>(collection), _type(type) {}
    EventType GetEventType() const override { return _type; }
    bool IsOpen() const override { return _table && IEventType::IsOpen(); }
    // Whether the player may enter the event now. Also begins its season if that is new.
    ResultCode OnEnterEventCalculate() override {
        const ResultCode result = EventServiceHelper::OnCalculateEvent(_type);
        if (!result.IsSuccess()) return result;
        if (!_table) return LogicCode::EVENT_NOT_ACTIVE;
        UpToDateRecord();
        PushNotification();
        return result;
    }

protected:
    // Loads the table T and the player's record. To be called in Initialize.
    template <class T>
    void SetUp() {
        _table = Singleton::Of<LoadResourceService>().LoadCsv<T>();
        this->CreateOrLoadPlayerCollection();
    }
    const Table& Config() const {
        static const Table none{};
        return _table ? *_table : none;
    }

    // Brings a loaded count into a valid range. A damaged one could block the player for a whole season, or overflow.
    static void Mend(int32_t& count) { count = std::clamp(count, 0, 1'000'000); }
    // The record, in which a new season or day has begun if one was due.
    Record& UpToDateRecord() {
        Record& record = this->GetRecord();
        const bool isOtherSeason = !IsOfThisSeason();
        if (isOtherSeason) EnterSeason(record, EventService::GetEventTime(_type)->StartTime);
        const bool isOtherDay = IsOnNewDay();
        if constexpr (requires { record.OnNewDay(); })
            if (isOtherDay) record.OnNewDay();
        if (isOtherSeason || isOtherDay) this->SavePlayerCollection();
        return record;
    }
    // Whether the record belongs to the present season, which is identified by the date of its start. Also true between two seasons.
    bool IsOfThisSeason() {
        const auto time = IsOpen() ? EventService::GetEventTime(_type) : std::nullopt;
        return !time || this->GetRecord().SeasonStartTime.Midnight() == time->StartTime.Midnight();
    }
    bool IsOnNewDay() {
        if constexpr (requires { this->GetRecord().OnNewDay(); }) return TimeService::IsOnNewDay(this->GetRecord().TimeRefresh);
        else return false;
    }

private:
    // Begins the season. If a wrong clock had made the player leave this season, its old record is taken up again.
    void EnterSeason(Record& record, DateTime start) {
        const auto isThis = [start](const engine::Value& season) {
            return season["season_start_time"].AsTime().Midnight() == start.Midnight();
        };
        if (PastSeasons::Restore(record, &Record::Past, isThis)) return this->MendRecord(record);
        if (record.SeasonStartTime.IsSet()) record.Past.Keep(record);
        record.OnNewSeason(start);
    }

    EventType _type;
    const Table* _table = nullptr;
};
