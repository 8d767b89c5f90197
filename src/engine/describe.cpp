#include "engine/describe.h"

#include "engine/dates.h"
#include "engine/saved_tree.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <numeric>

#include <fmt/format.h>

namespace engine {

// ---------------------------------------------------------------- enums

static std::string_view Trim(std::string_view s) {
    while (!s.empty() && std::isspace(static_cast<unsigned char>(s.front()))) s.remove_prefix(1);
    while (!s.empty() && std::isspace(static_cast<unsigned char>(s.back()))) s.remove_suffix(1);
    return s;
}

EnumInfo::EnumInfo(std::string_view name, std::string_view members) : _name(name) {
    int32_t next = 0;
    while (!members.empty()) {
        const size_t comma = std::min(members.find(','), members.size());
        std::string_view one = Trim(members.substr(0, comma));
        members.remove_prefix(std::min(comma + 1, members.size()));
        if (one.empty()) continue;
        if (const size_t equals = one.find('='); equals != one.npos) {
            const std::string_view number = Trim(one.substr(equals + 1));
            one = Trim(one.substr(0, equals));
            if (std::from_chars(number.data(), number.data() + number.size(), next).ec != std::errc())
                next = ValueOf(number).value_or(0);  // `number` is the name of an earlier member
        }
        _members.push_back({one, next++});
        // Each member is sorted in at once, because ValueOf() above looks up earlier members by their names.
        const auto i = static_cast<uint16_t>(_members.size() - 1);
        _byValue.insert(std::upper_bound(_byValue.begin(), _byValue.end(), i,
                            [&](uint16_t a, uint16_t b) { return _members[a].value < _members[b].value; }),
            i);
        _byName.insert(std::upper_bound(
                           _byName.begin(), _byName.end(), i, [&](uint16_t a, uint16_t b) { return _members[a].name < _members[b].name; }),
            i);
    }
}

std::string_view EnumInfo::NameOf(int32_t value) const {
    auto it = std::lower_bound(_byValue.begin(), _byValue.end(), value, [&](uint16_t i, int32_t v) { return _members[i].value < v; });
    return it != _byValue.end() && _members[*it].value == value ? _members[*it].name : std::string_view();
}

std::optional<int32_t> EnumInfo::ValueOf(std::string_view name) const {
    auto it = std::lower_bound(_byName.begin(), _byName.end(), name, [&](uint16_t i, std::string_view n) { return _members[i].name < n; });
    if (it == _byName.end() || _members[*it].name != name) return std::nullopt;
    return _members[*it].value;
}

// ---------------------------------------------------------------- records

Record::Record(std::string_view name, const Record* base, std::vector<Field> fields) : _name(name), _base(base) {
    if (base) _fields.assign(base->_fields.begin(), base->_fields.end());
    _fields.insert(_fields.end(), fields.begin(), fields.end());
}

const Field* Record::Find(std::string_view name) const {
    for (const Field& f : _fields)
        if (f.name == name) return &f;
    return nullptr;
}

std::string detail::CleanTypeName(std::string_view pretty) {
    // `pretty` is, for example, "std::string_view engine::TypeName() [T = Player::HeroConfigData]".
    size_t from = pretty.find("T = ");
    std::string name(pretty.substr(from + 4, pretty.size() - from - 5));
    for (size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
    return name;
}

// ---------------------------------------------------------------- saved trees

static std::string KeyText(const Type& type, const void* key) {
    switch (type.kind) {
        case Type::Kind::Text: return *static_cast<const std::string*>(key);
        case Type::Kind::Int32: return fmt::format("{}", *static_cast<const int32_t*>(key));
        case Type::Kind::Int64: return fmt::format("{}", *static_cast<const int64_t*>(key));
        case Type::Kind::Enum: {
            const int32_t v = *static_cast<const int32_t*>(key);
            const std::string_view name = type.enumInfo().NameOf(v);
            return name.empty() ? fmt::format("{}", v) : std::string(name);
        }
        default: return {};
    }
}

// The name under which a field is saved in `store`.
static std::string SavedKey(const Field& f, Store store) {
    if (store == Store::Json) return std::string(f.name);
    return f.deviceOnly ? std::string(kDeviceOnlyPrefix) + std::string(f.key) : std::string(f.key);
}

Value WithoutDeviceOnlyFields(const Value& tree) {
    if (tree.IsList()) {
        Value::List list;
        for (const Value& item : tree.AsList()) list.push_back(WithoutDeviceOnlyFields(item));
        return list;
    }
    if (!tree.IsMap()) return tree;
    Value::Map map;
    for (const auto& [key, value] : tree.AsMap())
        if (!key.starts_with(kDeviceOnlyPrefix)) map.emplace_back(key, WithoutDeviceOnlyFields(value));
    return map;
}

Value ToValue(const Type& type, const void* v, Store store) {
    switch (type.kind) {
        case Type::Kind::Bool: return *static_cast<const bool*>(v);
        case Type::Kind::Int32: return static_cast<int64_t>(*static_cast<const int32_t*>(v));
        case Type::Kind::Int64: return *static_cast<const int64_t*>(v);
        case Type::Kind::Float: return static_cast<double>(*static_cast<const float*>(v));
        case Type::Kind::Double: return *static_cast<const double*>(v);
        case Type::Kind::Text: return *static_cast<const std::string*>(v);
        case Type::Kind::Time: return *static_cast<const DateTime*>(v);
        case Type::Kind::Enum: return static_cast<int64_t>(*static_cast<const int32_t*>(v));
        case Type::Kind::Custom: return type.save ? type.save(v) : Value();
        case Type::Kind::Reference: return {};
        case Type::Kind::List: {
            Value::List list;
            const size_t n = type.count(v);
            list.reserve(n);
            for (size_t i = 0; i < n; ++i) list.push_back(ToValue(type.element(), type.item(const_cast<void*>(v), i), store));
            return list;
        }
        case Type::Kind::Map: {
            Value::Map map;
            map.reserve(type.count(v));
            type.walk(v, [&](const void* key, const void* value) {
                map.emplace_back(KeyText(type.key(), key), ToValue(type.element(), value, store));
            });
            return map;
        }
        case Type::Kind::Record: {
            Value::Map map;
            for (const Field& f : type.record().Fields()) {
                if (f.notSaved || (f.deviceOnly && store == Store::Cloud)) continue;
                map.emplace_back(SavedKey(f, store), ToValue(f.type(), f.access(const_cast<void*>(v)), store));
            }
            return map;
        }
    }
    return {};
}

namespace {

// Loads a value from a stored tree. Fields that the tree does not fit keep their old values, and their paths are reported.
class ValueLoader {
public:
    ValueLoader(Store store, const std::function<void(const std::string&)>& problem) : _store(store), _reportProblem(problem) {}

    void Load(const Type& type, void* v, const Value& from, const std::string& path) const {
        if (!TryLoad(type, v, from, path)) ReportProblem(path.empty() ? "all of it" : path);
    }

private:
    bool TryLoad(const Type& type, void* v, const Value& from, const std::string& path) const {
        switch (type.kind) {
            case Type::Kind::Bool: return from.IsBool() && Put(v, from.AsBool());
            case Type::Kind::Int32: return from.IsNumber() && LoadInt32(v, from.AsInt(INT64_MIN));
            case Type::Kind::Int64: return from.IsNumber() && Put(v, from.AsInt());
            case Type::Kind::Float: return from.IsNumber() && Put(v, static_cast<float>(from.AsDouble()));
            case Type::Kind::Double: return from.IsNumber() && Put(v, from.AsDouble());
            case Type::Kind::Text: return from.IsText() && Put(v, std::string(from.AsText()));
            case Type::Kind::Time: return LoadTime(type, v, from);
            case Type::Kind::Enum: return LoadEnum(type, v, from);
            case Type::Kind::Custom: return type.load && type.load(v, from);
            case Type::Kind::Reference: return true;
            case Type::Kind::List: return from.IsList() && LoadList(type, v, from.AsList(), path);
            case Type::Kind::Map: return from.IsMap() && LoadMap(type, v, from.AsMap(), path);
            case Type::Kind::Record: return from.IsMap() && LoadRecord(type, v, from, path);
        }
        return true;
    }

    template <class T>
    static bool Put(void* v, T value) {
        *static_cast<T*>(v) = std::move(value);
        return true;
    }
    static bool LoadInt32(void* v, int64_t n) { return n >= INT32_MIN && n <= INT32_MAX && Put(v, static_cast<int32_t>(n)); }
    static bool LoadTime(const Type& type, void* v, const Value& from) {
        if (from.IsText()) return ParseText(type, v, from.AsText());
        return (from.IsTime() || from.IsInt()) && Put(v, from.AsTime());
    }
    static bool LoadEnum(const Type& type, void* v, const Value& from) {
        if (!from.IsText()) return from.IsInt() && LoadInt32(v, from.AsInt());
        const auto n = type.enumInfo().ValueOf(from.AsText());
        return n && Put<int32_t>(v, *n);
    }

    bool LoadList(const Type& type, void* v, const Value::List& list, const std::string& path) const {
        if (type.clear) type.clear(v);
        for (size_t i = 0; i < list.size(); ++i) {
            void* item = type.add ? type.add(v) : i < type.count(v) ? type.item(v, i) : nullptr;
            if (item) Load(type.element(), item, list[i], fmt::format("{}[{}]", path, i));
        }
        return true;
    }
    bool LoadMap(const Type& type, void* v, const Value::Map& map, const std::string& path) const {
        type.clear(v);
        for (const auto& [name, value] : map) {
            const std::string place = fmt::format("{}[{}]", path, name);
            void* key = type.makeKey();
            if (ParseText(type.key(), key, name)) Load(type.element(), type.insert(v, key), value, place);
            else ReportProblem(place);
            type.freeKey(key);
        }
        return true;
    }
    bool LoadRecord(const Type& type, void* v, const Value& from, const std::string& path) const {
        for (const Field& f : type.record().Fields()) {
            if (f.notSaved || (f.deviceOnly && _store == Store::Cloud)) continue;
            const std::string key = SavedKey(f, _store);
            if (const Value* value = from.Find(key); value && !value->IsNull())
                Load(f.type(), f.access(v), *value, path.empty() ? key : fmt::format("{}.{}", path, key));
        }
        return true;
    }

    void ReportProblem(const std::string& what) const {
        if (_reportProblem) _reportProblem(what);
    }
    const Store _store;
    const std::function<void(const std::string&)>& _reportProblem;
};

}  // namespace

void LoadValue(const Type& type, void* value, const Value& from, Store store, const std::function<void(const std::string&)>& problem) {
    ValueLoader(store, problem).Load(type, value, from, {});
}

// The type of the field or entry with this name in a record or a map; null when the type has no such name.
static const Type* ChildType(const Type& type, std::string_view name) {
    if (type.kind == Type::Kind::Record) {
        for (const Field& f : type.record().Fields())
            if (SavedKey(f, Store::Device) == name) return &f.type();
        return nullptr;
    }
    void* key = type.makeKey();
    const bool isKey = ParseText(type.key(), key, name);
    type.freeKey(key);
    return isKey ? &type.element() : nullptr;
}

// Moves what the type does not know into `found`, and returns the rest of the tree. Lists stay as they are: their items
// have no name by which they could be found again.
static Value TakeUnknownFields(const Type& type, const Value& tree, std::vector<std::string>& path, std::vector<Unknown>& found) {
    if (!tree.IsMap() || (type.kind != Type::Kind::Record && type.kind != Type::Kind::Map)) return tree;
    Value::Map known;
    for (const auto& [name, value] : tree.AsMap()) {
        const Type* below = ChildType(type, name);
        path.push_back(name);
        if (below) known.emplace_back(name, TakeUnknownFields(*below, value, path, found));
        else found.push_back({path, value});
        path.pop_back();
    }
    return known;
}

std::vector<Unknown> TakeUnknownFields(const Type& type, Value& tree) {
    std::vector<Unknown> found;
    std::vector<std::string> path;
    tree = TakeUnknownFields(type, tree, path, found);
    return found;
}

std::vector<std::string> UnknownNames(const Type& type, const Value& tree, const std::string& path) {
    std::vector<std::string> found;
    const auto look = [&](const Type& below, const Value& value, const std::string& place) {
        const auto more = UnknownNames(below, value, place);
        found.insert(found.end(), more.begin(), more.end());
    };
    if (type.kind == Type::Kind::List)
        for (size_t i = 0; i < tree.AsList().size(); ++i) look(type.element(), tree.AsList()[i], fmt::format("{}[{}]", path, i));
    if (type.kind == Type::Kind::Record || type.kind == Type::Kind::Map)
        for (const auto& [name, value] : tree.AsMap()) {
            const std::string place = path.empty() ? name : path + "." + name;
            if (const Type* below = ChildType(type, name)) look(*below, value, place);
            else found.push_back(place);
        }
    return found;
}

// Adds the fields that only a newer version of the game knows to the tree again, before it is saved.
void PutBack(Value& tree, const std::vector<Unknown>& unknown) {
    for (const Unknown& one : unknown) {
        Value* place = &tree;
        for (size_t i = 0; place && i + 1 < one.path.size(); ++i) place = const_cast<Value*>(place->Find(one.path[i]));
        if (place && place->IsMap() && !place->Find(one.path.back())) place->Set(one.path.back(), one.value);
    }
}

// ---------------------------------------------------------------- texts

template <class N>
static bool ParseNumber(std::string_view text, void* out) {
    N n{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), n);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    *static_cast<N*>(out) = n;
    return true;
}

bool ParseVec2(void* value, std::string_view text) {
    text = Trim(text);
    Vec2 v;
    const size_t space = text.find(' ');
    if (!ParseNumber<float>(text.substr(0, space), &v.x)) return false;
    if (space == text.npos) v.y = v.x;
    else if (!ParseNumber<float>(Trim(text.substr(space)), &v.y)) return false;
    *static_cast<Vec2*>(value) = v;
    return true;
}

bool ParseColor(void* value, std::string_view text) {
    const auto color = Color::Parse(Trim(text));
    if (color) *static_cast<Color*>(value) = *color;
    return color.has_value();
}

bool ParseText(const Type& type, void* value, std::string_view text) {
    if (type.kind == Type::Kind::Text) {
        *static_cast<std::string*>(value) = text;
        return true;
    }
    text = Trim(text);
    switch (type.kind) {
        case Type::Kind::Bool:
            if (text != "true" && text != "false" && text != "1" && text != "0") return false;
            *static_cast<bool*>(value) = text == "true" || text == "1";
            return true;
        case Type::Kind::Int32: return ParseNumber<int32_t>(text, value);
        case Type::Kind::Int64: return ParseNumber<int64_t>(text, value);
        case Type::Kind::Float: return ParseNumber<float>(text, value) && std::isfinite(*static_cast<float*>(value));
        case Type::Kind::Double: return ParseNumber<double>(text, value) && std::isfinite(*static_cast<double*>(value));
        case Type::Kind::Time:
            if (const auto time = ParseDateTime(text)) return *static_cast<DateTime*>(value) = *time, true;
            return ParseNumber<int64_t>(text, &static_cast<DateTime*>(value)->ticks);
        case Type::Kind::Enum: {
            if (const auto n = type.enumInfo().ValueOf(text)) return *static_cast<int32_t*>(value) = *n, true;
            return ParseNumber<int32_t>(text, value);
        }
        case Type::Kind::Custom: return type.parse && type.parse(value, text);
        case Type::Kind::List: {
            if (type.clear) type.clear(value);
            size_t i = 0;
            while (!text.empty()) {
                const size_t end = std::min(text.find(';'), text.size());
                void* item = type.add ? type.add(value) : i < type.count(value) ? type.item(value, i) : nullptr;
                if (!item || !ParseText(type.element(), item, text.substr(0, end))) return false;
                text.remove_prefix(std::min(end + 1, text.size()));
                ++i;
            }
            return true;
        }
        default: return false;
    }
}

}  // namespace engine
