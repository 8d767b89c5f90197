#include "engine/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace engine {

static const Value kNull;
static const std::string kNoText;
static const Value::List kNoList;
static const Value::Map kNoMap;

bool Value::AsBool(bool otherwise) const {
    const bool* v = std::get_if<bool>(&_data);
    return v ? *v : otherwise;
}

int64_t Value::AsInt(int64_t otherwise) const {
    if (const int64_t* v = std::get_if<int64_t>(&_data)) return *v;
    if (const double* v = std::get_if<double>(&_data); v && std::abs(*v) < 9.2e18) return static_cast<int64_t>(*v);
    return otherwise;
}

double Value::AsDouble(double otherwise) const {
    if (const double* v = std::get_if<double>(&_data)) return *v;
    if (const int64_t* v = std::get_if<int64_t>(&_data)) return static_cast<double>(*v);
    return otherwise;
}

const std::string& Value::AsText() const {
    const std::string* v = std::get_if<std::string>(&_data);
    return v ? *v : kNoText;
}

DateTime Value::AsTime() const {
    const DateTime* v = std::get_if<DateTime>(&_data);
    return {std::clamp<int64_t>(v ? v->ticks : AsInt(), 0, DateTime::kLast)};  // the range of DateTime
}

const Value::List& Value::AsList() const {
    const List* v = std::get_if<List>(&_data);
    return v ? *v : kNoList;
}

const Value::Map& Value::AsMap() const {
    const Map* v = std::get_if<Map>(&_data);
    return v ? *v : kNoMap;
}

const Value* Value::Find(std::string_view key) const {
    for (const auto& [name, value] : AsMap())
        if (name == key) return &value;
    return nullptr;
}

Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

const Value& Value::operator[](std::string_view key) const {
    const Value* found = Find(key);
    return found ? *found : kNull;
}

Value& Value::Set(std::string_view key, Value value) {
    if (!IsMap()) _data = Map();
    Map& map = std::get<Map>(_data);
    for (auto& entry : map)
        if (entry.first == key) return entry.second = std::move(value);
    return map.emplace_back(std::string(key), std::move(value)).second;
}

Value& Value::Add(Value value) {
    if (!IsList()) _data = List();
    return std::get<List>(_data).emplace_back(std::move(value));
}

// ---------------------------------------------------------------- letters

// How many bytes the UTF-8 letter has that begins at `at`; 0 if no letter begins there.
static size_t LetterLength(std::string_view text, size_t at) {
    const auto byte = [&](size_t i) -> unsigned { return at + i < text.size() ? static_cast<unsigned char>(text[at + i]) : 0; };
    const unsigned lead = byte(0), second = byte(1);
    if (lead < 0x80) return 1;
    const size_t length = lead < 0xC2 || lead > 0xF4 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    for (size_t i = 1; i < length; ++i)
        if ((byte(i) & 0xC0) != 0x80) return 0;
    // Overlong forms, halves of surrogate pairs and codes above U+10FFFF are no letters.
    const bool isNone = (lead == 0xE0 && second < 0xA0) || (lead == 0xED && second > 0x9F) || (lead == 0xF0 && second < 0x90) ||
                        (lead == 0xF4 && second > 0x8F);
    return isNone ? 0 : length;
}

static bool IsPlain(std::string_view text) {
    return std::ranges::none_of(text, [](char c) { return static_cast<unsigned char>(c) >= 0x80; });
}

std::string ValidText(std::string_view text) {
    if (IsPlain(text)) return std::string(text);
    std::string valid;
    valid.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const size_t length = LetterLength(text, at);
        valid += length ? text.substr(at, length) : "\uFFFD";
        at += std::max<size_t>(length, 1);
    }
    return valid;
}

// ---------------------------------------------------------------- JSON

namespace {

// Builds the tree while the text is read; deeper than 200 levels is refused.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    explicit Builder(std::string* error) : _error(error) {}
    Value root;

    bool null() override { return Put({}); }
    bool boolean(bool v) override { return Put(v); }
    bool number_integer(number_integer_t v) override { return Put(static_cast<int64_t>(v)); }
    bool number_unsigned(number_unsigned_t v) override {
        return v <= INT64_MAX ? Put(static_cast<int64_t>(v)) : Put(static_cast<double>(v));
    }
    bool number_float(number_float_t v, const string_t&) override { return Put(static_cast<double>(v)); }
    bool string(string_t& v) override { return Put(std::move(v)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Value::Map()); }
    bool key(string_t& v) override {
        _keys.back() = std::move(v);
        return true;
    }
    bool end_object() override { return Close(); }
    bool start_array(std::size_t) override { return Open(Value::List()); }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception& e) override {
        if (_error) *_error = fmt::format("at character {}: {}", position, e.what());
        return false;
    }

private:
    bool Put(Value v) {
        if (_open.empty()) root = std::move(v);
        else if (_open.back().IsMap()) const_cast<Value::Map&>(_open.back().AsMap()).emplace_back(std::move(_keys.back()), std::move(v));
        else _open.back().Add(std::move(v));
        return true;
    }
    bool Open(Value v) {
        if (_open.size() >= 200) {
            if (_error) *_error = "nested too deeply";
            return false;
        }
        _open.push_back(std::move(v));
        _keys.emplace_back();
        return true;
    }
    bool Close() {
        Value v = std::move(_open.back());
        _open.pop_back();
        _keys.pop_back();
        const auto& map = v.AsMap();
        if (map.size() == 1 && map[0].first == "$time" && map[0].second.IsInt()) return Put(DateTime{map[0].second.AsInt()});
        return Put(std::move(v));
    }
    std::vector<Value> _open;  // the lists and maps whose end has not been read yet, the innermost last
    std::vector<std::string> _keys;
    std::string* _error;
};

void Quote(std::string& out, std::string_view text) {
    std::string valid;
    if (!IsPlain(text)) text = valid = ValidText(text);
    out += '"';
    const auto isSpecial = [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '"' || c == '\\'; };
    for (auto at = text.begin();; ++at) {
        const auto end = std::find_if(at, text.end(), isSpecial);
        out.append(at, end);
        if (end == text.end()) break;
        at = end;
        switch (const char c = *at) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default: fmt::format_to(std::back_inserter(out), "\\u{:04x}", c);
        }
    }
    out += '"';
}

void Write(std::string& out, const Value& v, int indent) {
    const auto line = [&](int depth) {
        if (indent >= 0) {
            out += '\n';
            out.append(static_cast<size_t>(depth) * 2, ' ');
        }
    };
    const int inner = indent < 0 ? -1 : indent + 1;
    if (v.IsNull()) out += "null";
    else if (v.IsBool()) out += v.AsBool() ? "true" : "false";
    else if (v.IsInt()) out += fmt::format_int(v.AsInt()).c_str();
    else if (v.IsNumber()) {
        const double d = v.AsDouble();
        if (!std::isfinite(d)) {
            out += "null";
            return;
        }
        const size_t from = out.size();
        fmt::format_to(std::back_inserter(out), "{}", d);
        if (out.find_first_of(".e", from) == out.npos) out += ".0";  // stays a double when read again
    } else if (v.IsText()) Quote(out, v.AsText());
    else if (v.IsTime()) fmt::format_to(std::back_inserter(out), "{{\"$time\":{}}}", v.AsTime().ticks);
    else if (v.IsList()) {
        out += '[';
        bool first = true;
        for (const Value& item : v.AsList()) {
            if (!first) out += ',';
            first = false;
            line(inner);
            Write(out, item, inner);
        }
        if (!first) line(indent);
        out += ']';
    } else {
        out += '{';
        bool first = true;
        for (const auto& [key, item] : v.AsMap()) {
            if (!first) out += ',';
            first = false;
            line(inner);
            Quote(out, key);
            out += indent >= 0 ? ": " : ":";
            Write(out, item, inner);
        }
        if (!first) line(indent);
        out += '}';
    }
}

}  // namespace

bool ParseJson(std::string_view text, Value& result, std::string* error) {
    Builder builder(error);
    if (!nlohmann::json::sax_parse(ValidText(text), &builder)) return false;
    result = std::move(builder.root);
    return true;
}

std::string WriteJson(const Value& value, bool readable) {
    std::string out;
    Write(out, value, readable ? 0 : -1);
    return out;
}

}  // namespace engine
