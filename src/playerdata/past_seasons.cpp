#include "playerdata/past_seasons.h"

#include <algorithm>

static constexpr size_t kMaxKeptSeasons = 3;

// Adds a copy of the record to the list, without the fields that don't belong to one season: the player's id, the time of the last save, and the
// list of past seasons itself.
void PastSeasons::Keep(const engine::Value& record) {
    engine::Value::Map season;
    for (const auto& field : record.AsMap())
        if (field.first != "_id" && field.first != "last_save_time" && field.first != "left_seasons") season.push_back(field);
    _seasons.emplace_back(std::move(season));
    if (_seasons.size() > kMaxKeptSeasons) _seasons.erase(_seasons.begin());
}

bool PastSeasons::Take(const std::function<bool(const engine::Value& season)>& isIt, engine::Value& season) {
    const auto found = std::find_if(_seasons.rbegin(), _seasons.rend(), isIt);
    if (found == _seasons.rend()) return false;
    season = std::move(*found);
    _seasons.erase(std::next(found).base());
    return true;
}

bool PastSeasons::Load(const engine::Value& seasons) {
    _seasons = seasons.AsList();
    std::erase_if(_seasons, [](const engine::Value& season) { return !season.IsMap(); });
    if (_seasons.size() > kMaxKeptSeasons) _seasons.erase(_seasons.begin(), _seasons.end() - kMaxKeptSeasons);
    return seasons.IsList() || seasons.IsNull();
}
