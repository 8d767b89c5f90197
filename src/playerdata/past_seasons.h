#pragma once
// The records of past seasons. A season may have begun only because the player's clock was ahead: when the clock is right again, the old
// season goes on as the player left it.
//
//   struct PlayerEventLetterCollection : BasePlayerComponent {
//       PastSeasons Past;
//       …
//       DESCRIBE(PlayerEventLetterCollection, …, (Past, Key("left_seasons")))
//   };
#include <algorithm>
#include <functional>

#include "engine/describe.h"

// Copies of the record, one for each past season.
class PastSeasons {
public:
    // To be called before a new season begins: adds a copy of the whole record.
    template <class Record>
    void Keep(const Record& record) {
        Keep(engine::ToValue(record));
    }
    // Puts the season for which `isIt` is true back into the record, and keeps the present one here instead. False if there is no such season.
    template <class Record>
    static bool Restore(Record& record, PastSeasons Record::*past, const std::function<bool(const engine::Value& season)>& isIt) {
        PastSeasons all = std::move(record.*past);
        engine::Value season;
        const bool isThere = all.Take(isIt, season);
        if (isThere) {
            all.Keep(record);
            engine::LoadValue(record, season);
        }
        record.*past = std::move(all);
        return isThere;
    }
    bool Has(const std::function<bool(const engine::Value& season)>& isIt) const { return std::ranges::any_of(_seasons, isIt); }
    void Forget(const std::function<bool(const engine::Value& season)>& isIt) { std::erase_if(_seasons, isIt); }

    engine::Value Save() const { return _seasons; }
    bool Load(const engine::Value& seasons);

private:
    void Keep(const engine::Value& record);
    // Moves the newest season for which `isIt` is true from the list into `season`. False if there is none.
    bool Take(const std::function<bool(const engine::Value& season)>& isIt, engine::Value& season);
    engine::Value::List _seasons;  // the records of the last few seasons
};
