#include "engine/files.h"
#include "engine/log.h"

namespace engine {

static constexpr std::string_view kPreferences = "preferences";

Preferences::Preferences(SaveStore& store) : _store(store) {
    try {
        Read();
    } catch (const Unreadable& e) { LogError("{}", e.what()); }
}

void Preferences::Read() {
    if (_isLoaded) return;
    Value values;
    _store.Read(kPreferences, values);
    _isLoaded = true;
    for (const auto& [key, value] : _values.AsMap()) values.Set(key, value);
    const bool isChanged = !_values.AsMap().empty();
    _values = std::move(values);
    if (isChanged) Save();
}

void Preferences::Save() {
    if (!_isLoaded) return;
    _store.Put(kPreferences, _values);
    _store.Commit();
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const Value* v = _values.Find(key);
    return v && v->IsText() ? v->AsText() : std::string(otherwise);
}

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise) const { return _values[key].AsInt(otherwise); }

void Preferences::Set(std::string_view key, Value value) {
    _values.Set(key, std::move(value));
    Save();
}

void Preferences::Remove(std::string_view key) {
    Value::Map left;
    for (const auto& entry : _values.AsMap())
        if (entry.first != key) left.push_back(entry);
    _values = std::move(left);
    Save();
}

}  // namespace engine
