#pragma once
// The run-time type of each C++ type a described field may have. Included by describe.h.
#include <memory>

#include "engine/describe.h"
#include "engine/draw/geometry.h"

namespace engine {

bool ParseVec2(void* value, std::string_view text);   // "12 40", or one number for both
bool ParseColor(void* value, std::string_view text);  // "#RRGGBB" or "#RRGGBBAA"

// A map that keeps the order in which its keys were added. A pointer to a value stays good while others are added and removed.
template <class K, class V>
class Dictionary {
public:
    using Entry = std::pair<const K, V>;
    Dictionary() = default;
    Dictionary(std::initializer_list<Entry> entries) {
        for (const Entry& e : entries) (*this)[e.first] = e.second;
    }
    Dictionary(const Dictionary& other) { *this = other; }
    Dictionary(Dictionary&&) noexcept = default;
    Dictionary& operator=(Dictionary&&) noexcept = default;
    Dictionary& operator=(const Dictionary& other) {
        if (this != &other) {
            clear();
            for (const Entry& e : other) (*this)[e.first] = e.second;
        }
        return *this;
    }

    size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    void clear() {
        _entries.clear();
        _index.clear();
    }
    V* Find(const K& key) {
        auto it = _index.find(Place(key));
        return it == _index.end() ? nullptr : &static_cast<Entry*>(it->second)->second;
    }
    const V* Find(const K& key) const { return const_cast<Dictionary*>(this)->Find(key); }
    bool Contains(const K& key) const { return _index.count(Place(key)) != 0; }
    V& operator[](const K& key) {
        if (V* found = Find(key)) return *found;
        _entries.push_back(std::make_unique<Entry>(key, V()));
        _index[Place(key)] = _entries.back().get();
        return _entries.back()->second;
    }
    bool Remove(const K& key) {
        auto it = _index.find(Place(key));
        if (it == _index.end()) return false;
        const void* entry = it->second;
        _index.erase(it);
        std::erase_if(_entries, [entry](const auto& e) { return e.get() == entry; });
        return true;
    }

    template <bool Const>
    struct Iterator {
        using Inner = typename std::vector<std::unique_ptr<Entry>>::const_iterator;
        Inner at;
        std::conditional_t<Const, const Entry&, Entry&> operator*() const { return **at; }
        std::conditional_t<Const, const Entry*, Entry*> operator->() const { return at->get(); }
        Iterator& operator++() {
            ++at;
            return *this;
        }
        bool operator==(const Iterator&) const = default;
    };
    Iterator<false> begin() { return {_entries.begin()}; }
    Iterator<false> end() { return {_entries.end()}; }
    Iterator<true> begin() const { return {_entries.begin()}; }
    Iterator<true> end() const { return {_entries.end()}; }

private:
    // Numbers and enums share one type of index, so that its code is compiled only once.
    using Index = std::conditional_t<std::is_integral_v<K> || std::is_enum_v<K>, int64_t, K>;
    static Index Place(const K& key) { return static_cast<Index>(key); }
    std::vector<std::unique_ptr<Entry>> _entries;
    std::map<Index, void*> _index;  // the address of the Entry for each key
};

// How a Ref field is filled with the template's object or component that has the same name as the field.
struct ReferenceOps {
    bool (*assign)(void* field, Component* candidate);           // false: not of the wanted kind
    bool (*assignObject)(void* field, class Object& candidate);  // only for references to plain objects
    std::string_view (*wanted)();
};

namespace detail {

template <class T>
struct IsList : std::false_type {};
template <class T, class A>
struct IsList<std::vector<T, A>> : std::true_type {};
template <class T, class A>
struct IsList<std::deque<T, A>> : std::true_type {};
template <class T>
struct IsArray : std::false_type {};
template <class T, size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsMap : std::false_type {};
template <class K, class V, class... R>
struct IsMap<std::map<K, V, R...>> : std::true_type {};
template <class K, class V, class... R>
struct IsMap<std::unordered_map<K, V, R...>> : std::true_type {};
template <class K, class V>
struct IsMap<Dictionary<K, V>> : std::true_type {};
template <class T>
struct MapParts;
template <class K, class V, class... R>
struct MapParts<std::map<K, V, R...>> {
    using Key = K;
    using Mapped = V;
};
template <class K, class V, class... R>
struct MapParts<std::unordered_map<K, V, R...>> {
    using Key = K;
    using Mapped = V;
};
template <class K, class V>
struct MapParts<Dictionary<K, V>> {
    using Key = K;
    using Mapped = V;
};

template <class T>
Type MakeType() {
    using Kind = Type::Kind;
    const char* name = TypeName<T>().data();
    if constexpr (std::is_same_v<T, bool>) return {Kind::Bool, name};
    else if constexpr (std::is_same_v<T, int32_t>) return {Kind::Int32, name};
    else if constexpr (std::is_same_v<T, int64_t>) return {Kind::Int64, name};
    else if constexpr (std::is_same_v<T, float>) return {Kind::Float, name};
    else if constexpr (std::is_same_v<T, double>) return {Kind::Double, name};
    else if constexpr (std::is_same_v<T, std::string>) return {Kind::Text, name};
    else if constexpr (std::is_same_v<T, DateTime>) return {Kind::Time, name};
    else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Color>) {
        Type t{Kind::Custom, name};
        t.parse = std::is_same_v<T, Vec2> ? &ParseVec2 : &ParseColor;
        return t;
    } else if constexpr (Enumerated<T>) {
        Type t{Kind::Enum, name};
        t.enumInfo = []() -> const EnumInfo& { return EnumInfoOf(T{}); };
        return t;
    } else if constexpr (IsList<T>::value || IsArray<T>::value) {
        Type t{Kind::List, name};
        t.element = &TypeOf<typename T::value_type>;
        t.count = [](const void* l) { return static_cast<const T*>(l)->size(); };
        t.item = [](void* l, size_t i) -> void* { return &(*static_cast<T*>(l))[i]; };
        if constexpr (IsList<T>::value) {
            t.add = [](void* l) -> void* { return &static_cast<T*>(l)->emplace_back(); };
            t.clear = [](void* l) { static_cast<T*>(l)->clear(); };
        }
        return t;
    } else if constexpr (IsMap<T>::value) {
        using K = typename MapParts<T>::Key;
        Type t{Kind::Map, name};
        t.element = &TypeOf<typename MapParts<T>::Mapped>;
        t.key = &TypeOf<K>;
        t.count = [](const void* m) { return static_cast<const T*>(m)->size(); };
        t.clear = [](void* m) { static_cast<T*>(m)->clear(); };
        t.insert = [](void* m, const void* k) -> void* { return &(*static_cast<T*>(m))[*static_cast<const K*>(k)]; };
        t.walk = [](const void* m, const std::function<void(const void*, const void*)>& visit) {
            for (const auto& entry : *static_cast<const T*>(m)) visit(&entry.first, &entry.second);
        };
        t.makeKey = []() -> void* { return new K(); };
        t.freeKey = [](void* k) { delete static_cast<K*>(k); };
        return t;
    } else if constexpr (requires { T::kReference; }) {
        Type t{Kind::Reference, name};
        t.reference = &T::kReference;
        return t;
    } else if constexpr (Savable<T> || Parsable<T>) {
        Type t{Kind::Custom, name};
        if constexpr (Savable<T>) {
            t.save = [](const void* v) -> Value { return static_cast<const T*>(v)->Save(); };
            t.load = [](void* v, const Value& from) { return static_cast<T*>(v)->Load(from); };
        }
        if constexpr (Parsable<T>) t.parse = [](void* v, std::string_view s) { return static_cast<T*>(v)->Parse(s); };
        return t;
    } else if constexpr (Described<T>) {
        Type t{Kind::Record, name};
        t.record = &T::Describe;
        return t;
    } else {
        static_assert(Described<T>, "A described field needs a type the game can read: see describe_types.h");
    }
}

}  // namespace detail

template <class T>
const Type& TypeOf() {
    static const Type type = detail::MakeType<T>();
    return type;
}

}  // namespace engine
