#pragma once
// Seasons as the player has left them. Who enters a new one while his clock is ahead finds the old one again when it is right.
//
//   struct PlayerEventLetterCollection : BasePlayerComponent {
//       LeftSeasons Left;
//       …
//       DESCRIBE(PlayerEventLetterCollection, …, (Left, Key("left_seasons")))
//   };
#include <algorithm>
#include <functional>

#include "engine/describe.h"

class LeftSeasons {
public:
    // Before a new season begins: all of the record is laid aside.
    template <class Record>
    void Leave(const Record& record) {
        Leave(engine::SaveValue(record));
    }
    // The season that `isIt` knows takes the place of the record's present one, which is laid aside. False when there is none.
    template <class Record>
    static bool Return(Record& record, LeftSeasons Record::*left, const std::function<bool(const engine::Value& season)>& isIt) {
        LeftSeasons all = std::move(record.*left);
        engine::Value season;
        const bool isThere = all.Take(isIt, season);
        if (isThere) {
            all.Leave(record);
            engine::LoadValue(record, season);
        }
        record.*left = std::move(all);
        return isThere;
    }
    bool Has(const std::function<bool(const engine::Value& season)>& isIt) const { return std::ranges::any_of(_seasons, isIt); }
    void Forget(const std::function<bool(const engine::Value& season)>& isIt) { std::erase_if(_seasons, isIt); }

    engine::Value Save() const { return _seasons; }
    bool Load(const engine::Value& seasons);

private:
    void Leave(const engine::Value& record);
    bool Take(const std::function<bool(const engine::Value& season)>& isIt, engine::Value& season);
    engine::Value::List _seasons;  // the last few
};
