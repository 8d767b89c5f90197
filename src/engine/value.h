#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/time.h"

namespace engine {

// A tree of plain values: what a JSON text, a saved record or a cloud document holds. Maps keep the order in which their
// keys came. Reading a value as the wrong kind gives the default, never an error.
class Value {
public:
    using List = std::vector<Value>;
    using Map = std::vector<std::pair<std::string, Value>>;

    Value() = default;
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();
    Value(bool v) : _data(v) {}
    Value(int v) : _data(static_cast<int64_t>(v)) {}
    Value(int64_t v) : _data(v) {}
    Value(double v) : _data(v) {}
    Value(std::string v) : _data(std::move(v)) {}
    Value(std::string_view v) : _data(std::string(v)) {}
    Value(const char* v) : _data(std::string(v)) {}
    Value(DateTime v) : _data(v) {}
    Value(List v) : _data(std::move(v)) {}
    Value(Map v) : _data(std::move(v)) {}

    bool IsNull() const { return _data.index() == 0; }
    bool IsBool() const { return Is<bool>(); }
    bool IsInt() const { return Is<int64_t>(); }
    bool IsNumber() const { return Is<int64_t>() || Is<double>(); }
    bool IsText() const { return Is<std::string>(); }
    bool IsTime() const { return Is<DateTime>(); }
    bool IsList() const { return Is<List>(); }
    bool IsMap() const { return Is<Map>(); }

    bool AsBool(bool otherwise = false) const;
    int64_t AsInt(int64_t otherwise = 0) const;  // a double loses its fraction; one that is too large gives `otherwise`
    double AsDouble(double otherwise = 0) const;
    const std::string& AsText() const;  // empty when it is no text
    DateTime AsTime() const;            // also from a whole number of ticks
    const List& AsList() const;         // empty when it is no list
    const Map& AsMap() const;           // empty when it is no map

    // The member of a map; a null value when there is none.
    const Value& operator[](std::string_view key) const;
    const Value* Find(std::string_view key) const;
    // Sets the member of a map. A value of any other kind becomes an empty map first.
    Value& Set(std::string_view key, Value value);
    // Adds an item to a list. A value of any other kind becomes an empty list first.
    Value& Add(Value value);

    bool operator==(const Value&) const = default;

private:
    template <class T>
    bool Is() const {
        return std::holds_alternative<T>(_data);
    }

    std::variant<std::monostate, bool, int64_t, double, std::string, DateTime, List, Map> _data;
};

// The same text in valid UTF-8: every byte that belongs to no letter becomes a replacement letter. All texts from outside the game pass
// here, as a single broken byte would make the whole record unreadable.
std::string ValidText(std::string_view text);

// JSON. A time is written as {"$time": ticks} and read back as a time. `error` receives what was wrong and where.
bool ParseJson(std::string_view text, Value& result, std::string* error = nullptr);
std::string WriteJson(const Value& value, bool readable = false);

}  // namespace engine
