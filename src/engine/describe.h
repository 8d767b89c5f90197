#pragma once
// What the game knows about its own types while it runs.
//
//   ENUM(MoneyType, none = -1, gold = 0, gem = 1)         EnumName(MoneyType::gold) is "gold"
//
//   struct PlayerRing {
//       int32_t Id = 0;
//       int32_t Star = 0;
//       bool IsNew = false;
//       DESCRIBE(PlayerRing, (Id, Key("id")), (Star, Key("star")), (IsNew, DeviceOnly))
//   };
//
// From the one list of fields come the CSV row, the device file, the cloud document, a component's attributes in its XML
// and the name of a field in an error. What follows DESCRIBE is public again; a described base must be the first base.
//
// Games are saved under these keys, and enum members as numbers. Once players have them, neither may change, or what they own is lost: a new
// member of an enum comes last. tests/playerdata/saved_names.txt lists both.
#include <array>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/time.h"
#include "engine/value.h"

namespace engine {

// ---------------------------------------------------------------- enums

class EnumInfo {
public:
    struct Member {
        std::string_view name;
        int32_t value;
    };
    EnumInfo(std::string_view name, std::string_view members);  // `members`: the text between the enum's braces

    std::string_view Name() const { return _name; }
    std::span<const Member> Members() const { return _members; }  // in the order they are written
    std::string_view NameOf(int32_t value) const;                 // empty for a number without a name; if it has two, the first
    std::optional<int32_t> ValueOf(std::string_view name) const;

private:
    std::string_view _name;
    std::vector<Member> _members;
    std::vector<uint16_t> _byValue, _byName;  // places in _members, sorted by the members' values and by their names
};

template <class E>
std::string_view EnumName(E value) {
    return EnumInfoOf(value).NameOf(static_cast<int32_t>(value));
}
template <class E>
std::optional<E> EnumValue(std::string_view name) {
    auto v = EnumInfoOf(E{}).ValueOf(name);
    return v ? std::optional<E>(static_cast<E>(*v)) : std::nullopt;
}
template <class E>
std::span<const EnumInfo::Member> EnumMembers() {
    return EnumInfoOf(E{}).Members();
}

#define ENUM(Name, ...)                                            \
    enum class Name : int32_t { __VA_ARGS__ };                     \
    inline const ::engine::EnumInfo& EnumInfoOf(Name) {            \
        static const ::engine::EnumInfo info(#Name, #__VA_ARGS__); \
        return info;                                               \
    }

// ---------------------------------------------------------------- fields

// What DESCRIBE may say of a field besides its name, as in the example above.
struct FieldMark {
    // kKey: `text` is the field's name in the saves. kColumns: `text` is its column in a CSV. The constants below tell the others.
    enum Kind : uint8_t { kKey, kColumns, kDeviceOnly, kNoColumn, kNotSaved, kOptional };
    Kind kind;
    const char* text = nullptr;
};
// The field's name in the device file and the cloud document.
constexpr FieldMark Key(const char* name) { return {FieldMark::kKey, name}; }
// The field's column in a CSV. A "_{0}" at the end of `format` is not part of the column's name.
constexpr FieldMark Columns(const char* format) { return {FieldMark::kColumns, format}; }
inline constexpr FieldMark DeviceOnly{FieldMark::kDeviceOnly};  // stays out of the cloud document
inline constexpr FieldMark NoColumn{FieldMark::kNoColumn};      // not in the CSV: filled by the code
inline constexpr FieldMark NotSaved{FieldMark::kNotSaved};      // neither in the device file nor in the cloud document
inline constexpr FieldMark Optional{FieldMark::kOptional};      // a widget that a layout may leave out

class Record;
class Component;
struct ReferenceOps;

// How values of a type are read, written and walked, without knowing the type.
struct Type {
    // Custom: a type that brings its own functions for saving, loading and parsing.
    enum class Kind : uint8_t { Bool, Int32, Int64, Float, Double, Text, Time, Enum, Record, List, Map, Reference, Custom };
    Kind kind;
    const char* name;
    const EnumInfo& (*enumInfo)() = nullptr;
    const Record& (*record)() = nullptr;
    // for lists and maps only: the types of their elements and keys, and functions that read and fill them
    const Type& (*element)() = nullptr;
    const Type& (*key)() = nullptr;
    size_t (*count)(const void*) = nullptr;
    void* (*item)(void* list, size_t index) = nullptr;
    void* (*add)(void* list) = nullptr;  // a new last item; null when the list has a fixed size
    void (*clear)(void*) = nullptr;
    void* (*insert)(void* map, const void* key) = nullptr;  // the value under the key, made if missing
    // calls the function for each entry of a map
    void (*walk)(const void* map, const std::function<void(const void* key, const void* value)>&) = nullptr;
    void* (*makeKey)() = nullptr;      // a key to be filled, which freeKey destroys
    void (*freeKey)(void*) = nullptr;  // destroys a key from makeKey
    // custom types: `save` and `load` convert to and from a value in a saved tree, `parse` reads the text of a CSV cell or an XML attribute
    Value (*save)(const void*) = nullptr;
    bool (*load)(void*, const Value&) = nullptr;
    bool (*parse)(void*, std::string_view) = nullptr;
    // references to components: how such a field is filled
    const ReferenceOps* reference = nullptr;
};

struct Field {
    std::string_view name;
    const Type& (*type)();
    void* (*access)(void* owner);
    std::string_view key;      // the field's name in the device file and the cloud document: `name`, unless Key() gives another
    std::string_view columns;  // the field's column in a CSV: `name`, unless Columns() gives another
    bool deviceOnly = false, noColumn = false, notSaved = false, optional = false;  // noColumn: not in the CSV; see FieldMark
};

// The described fields of a class, those of its described base first.
class Record {
public:
    Record(std::string_view name, const Record* base, std::vector<Field> fields);
    std::string_view Name() const { return _name; }
    std::span<const Field> Fields() const { return _fields; }
    const Field* Find(std::string_view name) const;
    const Record* Base() const { return _base; }

private:
    std::string_view _name;
    const Record* _base;  // describes the base class; null: none
    std::vector<Field> _fields;
};

template <class T>
const Type& TypeOf();

// The full name of a type with dots for colons: "Player.HeroConfigData". It is the key of a configuration table.
template <class T>
std::string_view TypeName();

namespace detail {

template <class T>
concept Described = requires {
    { T::Describe() } -> std::same_as<const Record&>;
};
template <class T>
concept Enumerated = std::is_enum_v<T> && requires(T t) {
    { EnumInfoOf(t) } -> std::same_as<const EnumInfo&>;
};
template <class T>
concept Savable = requires(const T& c, T& t, const Value& v) {
    { c.Save() } -> std::convertible_to<Value>;
    { t.Load(v) } -> std::same_as<bool>;
};
template <class T>
concept Parsable = requires(T& t, std::string_view s) {
    { t.Parse(s) } -> std::same_as<bool>;
};

// Takes the name of T out of `pretty`, the __PRETTY_FUNCTION__ of a template with one parameter T.
std::string CleanTypeName(std::string_view pretty);

template <class Self, class Member>
Field MakeField(std::string_view name, void* (*access)(void*), std::initializer_list<FieldMark> marks) {
    Field f{name, &TypeOf<Member>, access, name, name};
    for (const FieldMark& m : marks) switch (m.kind) {
            case FieldMark::kKey: f.key = m.text; break;
            case FieldMark::kColumns: f.columns = m.text; break;
            case FieldMark::kDeviceOnly: f.deviceOnly = true; break;
            case FieldMark::kNoColumn: f.noColumn = true; break;
            case FieldMark::kNotSaved: f.notSaved = true; break;
            case FieldMark::kOptional: f.optional = true; break;
        }
    return f;
}

// The description of the base class's fields; null if there is no base class.
template <class Base>
const Record* BaseRecord() {
    if constexpr (std::is_void_v<Base>) return nullptr;
    else return &Base::Describe();
}

}  // namespace detail

template <class T>
std::string_view TypeName() {
    static const std::string name = detail::CleanTypeName(__PRETTY_FUNCTION__);
    return name;
}

// ---------------------------------------------------------------- reading and writing whole records

// Where a record is saved to or loaded from. Cloud leaves out the fields that are marked DeviceOnly; Json uses the names
// that the fields have in the code, not their keys.
enum class Store { Device, Cloud, Json };

Value ToValue(const Type& type, const void* value, Store store);
// Fields that the tree lacks keep their values. A value of the wrong kind is skipped, and `problem` gets its place: "stars[3].level".
void LoadValue(const Type& type, void* value, const Value& from, Store store, const std::function<void(const std::string&)>& problem = {});
// A text from a CSV cell or an XML attribute; lists are separated by ";".
bool ParseText(const Type& type, void* value, std::string_view text);

template <class T>
Value ToValue(const T& record, Store store = Store::Device) {
    return ToValue(TypeOf<T>(), &record, store);
}
template <class T>
void LoadValue(T& record, const Value& from, Store store = Store::Device, const std::function<void(const std::string&)>& problem = {}) {
    LoadValue(TypeOf<T>(), &record, from, store, problem);
}

}  // namespace engine

// Inside a class with DESCRIBE this name stands for that class, and in a derived class it leads DESCRIBE to the described base. void: there is no
// described base.
using DescribedSelf = void;

#define PP_EXPAND(...) PP_EXPAND3(PP_EXPAND3(PP_EXPAND3(PP_EXPAND3(__VA_ARGS__))))
#define PP_EXPAND3(...) PP_EXPAND2(PP_EXPAND2(PP_EXPAND2(PP_EXPAND2(__VA_ARGS__))))
#define PP_EXPAND2(...) PP_EXPAND1(PP_EXPAND1(PP_EXPAND1(PP_EXPAND1(__VA_ARGS__))))
#define PP_EXPAND1(...) __VA_ARGS__
#define PP_PARENS ()
#define PP_EACH(macro, ...) __VA_OPT__(PP_EXPAND(PP_EACH_(macro, __VA_ARGS__)))
#define PP_EACH_(macro, one, ...) macro(one) __VA_OPT__(PP_EACH_AGAIN PP_PARENS(macro, __VA_ARGS__))
#define PP_EACH_AGAIN() PP_EACH_
#define PP_SECOND(a, b, ...) b
#define PP_IS_PROBE(...) PP_SECOND(__VA_ARGS__, 0, )
#define PP_PROBE(...) ~, 1,
#define PP_IS_PAREN(x) PP_IS_PROBE(PP_PROBE x)
#define PP_JOIN(a, b) PP_JOIN_(a, b)
#define PP_JOIN_(a, b) a##b
#define DESCRIBE_FIELD(f) PP_JOIN(DESCRIBE_FIELD_, PP_IS_PAREN(f))(f)
#define DESCRIBE_FIELD_0(f) DESCRIBE_MAKE(f)
#define DESCRIBE_FIELD_1(f) DESCRIBE_MAKE f
#define DESCRIBE_MAKE(f, ...)                                               \
    ::engine::detail::MakeField<DescribedSelf, decltype(DescribedSelf::f)>( \
        #f, [](void* o) -> void* { return &static_cast<DescribedSelf*>(o)->f; }, {__VA_ARGS__}),

#define DESCRIBE(Class, ...)                                                                                                      \
public:                                                                                                                           \
    using DescribedBase = DescribedSelf;                                                                                          \
    using DescribedSelf = Class;                                                                                                  \
    template <int = 0> /* so it is only compiled where it is used */                                                              \
    static const ::engine::Record& Describe() {                                                                                   \
        using ::engine::Key, ::engine::Columns, ::engine::DeviceOnly, ::engine::NoColumn, ::engine::NotSaved, ::engine::Optional; \
        static const ::engine::Record record(                                                                                     \
            #Class, ::engine::detail::BaseRecord<DescribedBase>(), {PP_EACH(DESCRIBE_FIELD, __VA_ARGS__)});                       \
        return record;                                                                                                            \
    }

#include "engine/describe_types.h"
