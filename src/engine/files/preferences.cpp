#include "engine/files.h"

namespace engine {

static constexpr std::string_view kPreferences = "preferences";

Preferences::Preferences(SaveStore& store) : _store(store) { store.Read(kPreferences, _values); }

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const Value* v = _values.Find(key);
    return v && v->IsText() ? v->AsText() : std::string(otherwise);
}

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise) const { return _values[key].AsInt(otherwise); }

void Preferences::Set(std::string_view key, Value value) {
    _values.Set(key, std::move(value));
    _store.Put(kPreferences, _values);
    _store.Commit();
}

void Preferences::Remove(std::string_view key) {
    Value::Map left;
    for (const auto& entry : _values.AsMap())
        if (entry.first != key) left.push_back(entry);
    _values = std::move(left);
    _store.Put(kPreferences, _values);
    _store.Commit();
}

}  // namespace engine
