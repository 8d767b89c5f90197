#include "economy/big_number.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include <fmt/format.h>

#include "engine/number_marks.h"

namespace {

constexpr int TOP_UNIT = ResourceConstant::MAX_UNIT;
constexpr float BASE = ResourceConstant::UNIT_MAX_VALUE;
constexpr float MAX_DIGIT = 1e27f;  // limit of a unit's digit, so that Mantissa() can multiply it by 1e9; only the top unit comes near it
// Two steps above the nearest float to 10^-9. Prices in the tables were balanced with it.
constexpr float MANTISSA_SCALE = 1.0000002e-9f;

constexpr int64_t FRACTION = int64_t{1} << 46;  // SetToProduct() counts fractions in units of 1 / 2^46

template <class Real>
Real ClampToFinite(Real number) {
    constexpr Real limit = std::numeric_limits<Real>::max();
    return number != number ? 0 : std::clamp(number, -limit, limit);
}

template <class Real>
float ToDigit(Real number) {  // the number as a unit's digit: at most MAX_DIGIT, or 0 for NaN
    return number != number ? 0 : static_cast<float>(std::clamp<Real>(number, -MAX_DIGIT, MAX_DIGIT));
}

float Carry(float digit) { return digit >= BASE ? 1.0f : 0.0f; }

// n rounded up to a multiple of 4 (at most TOP_UNIT): the loops below handle four digits at a time.
int RoundUpToFour(int n) { return std::min((n + 3) / 4 * 4, TOP_UNIT); }

// Writes the number with at most two decimals and no trailing zeros. It is rounded as people round it: 1.005 becomes 1.01.
std::string ShortText(float number) {
    if (std::fabs(number) >= 1e9f) return fmt::format("{:.3g}", number);
    const double hundredths = std::floor(std::fabs(static_cast<double>(number)) * 100 * (1 + 6e-8) + 0.5);
    std::string text = fmt::format("{:.2f}", hundredths / 100);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return number < 0 && hundredths > 0 ? "-" + text : text;
}

std::string WholeNumberWithCommas(float number) {
    std::string text = fmt::format("{:.0f}", std::round(number));
    const int start = text[0] == '-' ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > start; at -= 3) text.insert(at, ",");
    return text == "-0" ? "0" : text;
}

bool IsUnit(UnitType unit) { return unit >= UnitType::normal && unit <= UnitType::ZZ; }

}  // namespace

bool Unit::Parse(std::string_view text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const std::string_view name(end, text.data() + text.size() - end);
    const auto unit = name.empty() ? UnitType::normal : engine::EnumValue<UnitType>(name);
    if (error != std::errc() || !std::isfinite(value) || !unit) return false;
    *this = {*unit, value};
    return true;
}

engine::Value Unit::Save() const {
    return engine::Value::Map{{"unit_type", static_cast<int>(unitType)}, {"unit_value", static_cast<double>(unitValue)}};
}

bool Unit::Load(const engine::Value& saved) {
    const int64_t unit = saved["unit_type"].AsInt();
    const double value = saved["unit_value"].AsDouble();
    if (!saved.IsMap() || unit < 0 || unit > TOP_UNIT || !std::isfinite(value)) return false;
    *this = {static_cast<UnitType>(unit), ToDigit(value)};
    return true;
}

bool BigNumber::Parse(std::string_view text) {
    Unit unit;
    if (!unit.Parse(text)) return false;
    *this = BigNumber(std::span(&unit, 1));
    return true;
}

engine::Value BigNumber::Save() const {
    engine::Value::Map digits;
    for (const Unit& unit : ToUnits()) digits.emplace_back(engine::EnumName(unit.unitType), unit.Save());
    return digits;
}

bool BigNumber::Load(const engine::Value& saved) {
    if (!saved.IsMap()) return false;
    std::vector<Unit> units;
    for (const auto& [name, digit] : saved.AsMap())
        if (Unit unit; unit.Load(digit) && unit.unitValue >= 0) units.push_back(unit);
    *this = BigNumber(units);
    return true;
}

BigNumber::BigNumber(UnitType unit, float number) { AddAcrossUnits(static_cast<int>(unit), number); }
BigNumber::BigNumber(UnitType unit, double number) { AddAcrossUnits(static_cast<int>(unit), number); }

BigNumber::BigNumber(std::span<const Unit> units) {
    if (units.size() == 1) {
        AddAcrossUnits(static_cast<int>(units[0].unitType), units[0].unitValue);
        return;
    }
    for (const Unit& unit : units) {
        const int index = static_cast<int>(unit.unitType);
        if (index < 0 || index > TOP_UNIT || _unitsWithDigit >> index & 1) continue;
        Set(index, ToDigit(unit.unitValue));
    }
}

// Adds `number` times the unit. Whole thousands go to the higher units, the fraction to the lower ones; only the lowest unit keeps a fraction.
template <class Real>
void BigNumber::AddAcrossUnits(int unit, Real number) {
    if (unit < 0) return;
    number = ClampToFinite(number);
    for (; unit > TOP_UNIT; --unit) number = ClampToFinite(number * 1000);
    for (; unit > 0; --unit) {
        const Real whole = std::trunc(number);
        if (whole > 0) Add(unit, whole);
        number = (number - whole) * 1000;
    }
    Add(0, number);
}

// Does the same as AddAcrossUnits() in a quarter of the time, for the result of a multiplication, which must still be empty.
// A fraction that fits into 46 bits is split into digits with integers; all other numbers are left to AddAcrossUnits().
void BigNumber::SetToProduct(int unit, double number) {
    if (!(number < 1e6) || unit == 0 || unit >= TOP_UNIT) return AddAcrossUnits(unit, number);
    const auto whole = static_cast<int32_t>(number);
    const double scaled = (number - whole) * FRACTION;
    const auto exact = static_cast<int64_t>(scaled);
    if (static_cast<double>(exact) != scaled) return AddAcrossUnits(unit, number);
    auto fraction = static_cast<uint64_t>(exact);

    const int upper = whole / 1000, digit = whole % 1000;
    _digits[unit + 1] = static_cast<float>(upper);
    _digits[unit] = static_cast<float>(digit);
    uint64_t present = static_cast<uint64_t>(upper != 0) << (unit + 1) | static_cast<uint64_t>(digit != 0) << unit;
    for (--unit; unit > 0 && fraction; --unit) {
        fraction *= 1000;
        if (const auto next = static_cast<int32_t>(fraction / FRACTION)) {
            _digits[unit] = static_cast<float>(next);
            present |= Bit(unit);
        }
        fraction %= FRACTION;
    }
    _unitsWithDigit = present;
    const double last = static_cast<double>(static_cast<int64_t>(fraction * 1000)) / FRACTION;
    if (const auto rest = static_cast<float>(last); rest < BASE) Set(0, rest);
    else Add(0, last);
}

template <class Real>
void BigNumber::Add(int unit, Real value) {
    Real sum = ClampToFinite(static_cast<Real>(_digits[unit]) + value);
    while (unit < TOP_UNIT && ToDigit(sum) >= BASE) {
        sum = std::max<Real>(sum, BASE);  // a sum just below 1000, such as 999.99999, becomes 1000 when it is rounded to a float
        const Real thousands = std::floor(sum / 1000);
        Set(unit, ToDigit(sum < 1e7f ? sum - thousands * 1000 : std::fmod(sum, Real{1000})));
        ++unit;
        sum = thousands + _digits[unit];
    }
    Set(unit, ToDigit(sum));
}

void BigNumber::AddUnitValue(UnitType unit, float value) {
    if (IsUnit(unit)) Add(static_cast<int>(unit), value);
}

void BigNumber::AddUnitValue(UnitType unit, double value) {
    if (IsUnit(unit)) Add(static_cast<int>(unit), value);
}

void BigNumber::ChangeUnitValue(UnitType unit, float value) {
    if (IsUnit(unit)) Set(static_cast<int>(unit), ToDigit(value));
}

void BigNumber::PrettyNumber() {
    for (int top = Top(); top > 0 && !(_digits[top] > 0); top = Top()) {
        _digits[top] = 0;
        _unitsWithDigit &= ~(uint64_t{1} << top);
    }
}

float BigNumber::GetUnit(UnitType unit) const { return IsUnit(unit) ? _digits[static_cast<int>(unit)] : 0; }

Unit BigNumber::GetBiggestUnit() const { return {static_cast<UnitType>(Top()), _digits[Top()]}; }

std::vector<Unit> BigNumber::ToUnits() const {
    std::vector<Unit> units;
    for (uint64_t left = _unitsWithDigit; left; left &= left - 1) {
        const int unit = __builtin_ctzll(left);
        units.push_back({static_cast<UnitType>(unit), _digits[unit]});
    }
    return units;
}

bool BigNumber::IsGreaterThanZero() const {
    for (int unit = Top(); unit >= 0; --unit)
        if (_digits[unit] > 0) return true;
    return false;
}

int32_t BigNumber::GetValueInInteger() const {
    const float sum = _digits[0] + _digits[1] * 1e3f + _digits[2] * 1e6f;
    if (sum >= 2147483648.0f) return std::numeric_limits<int32_t>::max();
    if (sum <= -2147483648.0f) return std::numeric_limits<int32_t>::min();
    return static_cast<int32_t>(sum);
}

double BigNumber::GetValueInDouble() const {
    double sum = _digits[0];
    for (int unit = 1; unit <= Top(); ++unit)
        if (_digits[unit] != 0) sum += _digits[unit] * std::pow(10.0, 3 * unit);
    return sum;
}

std::string BigNumber::GetValueTextInNormal(bool includeNormalType) const {
    if (IsEmpty()) return "0";
    const int top = Top();
    if (top == 0) return engine::NumberMarks::Apply(includeNormalType ? ShortText(_digits[0]) : WholeNumberWithCommas(_digits[0]));
    const float lower = _digits[top - 1];
    const float number = lower != 0 ? (lower + _digits[top] * BASE) / BASE : _digits[top];
    const std::string text = engine::NumberMarks::Apply(ShortText(number));
    if (text == "1000" && top < TOP_UNIT)
        return "1" + std::string(engine::EnumName(static_cast<UnitType>(top + 1)));  // 999,999 is rounded up to 1B, not written as 1000A
    return text + std::string(engine::EnumName(static_cast<UnitType>(top)));
}

std::string BigNumber::GetValueTextInPercent() const {
    if (IsEmpty()) return "0%";
    const BigNumber percent = *this * 100.0f;
    if (percent.Top() > 0) return percent.GetValueTextInNormal() + "%";
    return engine::NumberMarks::Apply(ShortText(percent._digits[0])) + "%";
}

// Brings the digits below the top one between 0 and 999 again.
void BigNumber::CarryDigits() {
    for (int unit = 0; unit < TOP_UNIT; ++unit) {
        const float thousands = std::floor(_digits[unit] / BASE);
        if (thousands == 0 || (thousands < 0 && unit >= Top())) continue;
        _digits[unit] -= thousands * BASE;
        Set(unit + 1, _digits[unit + 1] + thousands);
    }
}

// Adds the digits (0 to 999) four at a time, each with the carry of the digit below it. Only if such a carry causes another one, as in
// 999,999 + 1, does CarryDigits() pass the carries on digit by digit.
BigNumber operator+(const BigNumber& a, const BigNumber& b) {
    BigNumber sum;
    sum._unitsWithDigit = a._unitsWithDigit | b._unitsWithDigit;
    const int top = sum.Top();
    const float *x = a._digits.data(), *y = b._digits.data();
    float* digits = sum._digits.data();
    digits[0] = x[0] + y[0] - Carry(x[0] + y[0]) * BASE;
    int unsettled = digits[0] < 0 || digits[0] >= BASE;
#pragma clang loop vectorize_width(4) interleave_count(1)
    for (int unit = 1; unit <= RoundUpToFour(top + 1); ++unit) {
        const float digit = x[unit] + y[unit];
        digits[unit] = digit - Carry(digit) * BASE + Carry(x[unit - 1] + y[unit - 1]);
        unsettled |= (digits[unit] < 0) | (digits[unit] >= BASE);
    }
    if (top + 1 >= TOP_UNIT) digits[TOP_UNIT] = ToDigit(x[TOP_UNIT] + y[TOP_UNIT] + Carry(x[TOP_UNIT - 1] + y[TOP_UNIT - 1]));

    for (uint64_t gaps = ~sum._unitsWithDigit & ((uint64_t{4} << top) - 1); gaps; gaps &= gaps - 1)
        if (const int unit = __builtin_ctzll(gaps); unit <= TOP_UNIT && digits[unit] != 0) sum.Set(unit, digits[unit]);
    if (unsettled) sum.CarryDigits();
    sum.PrettyNumber();
    return sum;
}

BigNumber operator+(BigNumber a, Unit b) {
    a.AddUnitValue(b.unitType, b.unitValue);
    a.PrettyNumber();
    return a;
}

BigNumber operator-(const BigNumber& a, const BigNumber& b) {
    if (a.IsEmpty() || a < b) return {};
    BigNumber rest;
    const int top = std::max(a.Top(), b.Top());
    rest._unitsWithDigit = (uint64_t{2} << top) - 1;
    const float *x = a._digits.data(), *y = b._digits.data();
    float* digits = rest._digits.data();
    digits[0] = top == 0 ? std::max(x[0] - y[0], 0.0f) : x[0] < y[0] ? x[0] + BASE - y[0] : x[0] - y[0];
    int unsettled = digits[0] < 0 || digits[0] >= BASE;
    if (top == 0) return rest;
#pragma clang loop vectorize_width(4) interleave_count(1)
    for (int unit = 1; unit <= RoundUpToFour(top); ++unit) {
        const float digit = x[unit] - y[unit];
        digits[unit] = digit + (digit < 0 ? BASE : 0) - (x[unit - 1] < y[unit - 1] ? 1.0f : 0.0f);
        unsettled |= (digits[unit] < 0) | (digits[unit] >= BASE);
    }
    if (unsettled) rest.CarryDigits();
    rest.PrettyNumber();
    return rest;
}

// How often the number contains its highest unit: 12.3 for 12.3A.
float BigNumber::Mantissa() const {
    const int top = Top();
    if (top == 0) return _digits[0];
    static constexpr float WEIGHTS[] = {1e9f, 1e6f, 1e3f, 1.0f};
    float sum = 0;
    for (int down = 0; down <= std::min(top, 3); ++down) sum += _digits[top - down] * WEIGHTS[down];
    if (sum < 1e9f)  // otherwise the lower digits are too small to change a float
        for (int down = 4; down <= top; ++down) sum += _digits[top - down] * static_cast<float>(std::pow(1000.0, 3 - down));
    return sum * MANTISSA_SCALE;
}

BigNumber operator*(const BigNumber& a, const BigNumber& b) {
    if (!a.IsGreaterThanZero() || !b.IsGreaterThanZero()) return {};
    BigNumber result;
    result.SetToProduct(a.Top() + b.Top(), static_cast<double>(a.Mantissa()) * static_cast<double>(b.Mantissa()));
    return result;
}

BigNumber operator*(const BigNumber& a, float factor) {
    if (!(factor > 0) || !a.IsGreaterThanZero()) return {};
    if (factor >= BASE) return a * BigNumber(UnitType::normal, factor);
    BigNumber result;
    result.SetToProduct(a.Top(), static_cast<double>(a.Mantissa()) * static_cast<double>(factor));
    return result;
}

BigNumber operator*(const BigNumber& a, double factor) {
    return factor < BASE ? a * static_cast<float>(factor) : a * BigNumber(UnitType::normal, factor);
}

BigNumber operator/(const BigNumber& a, int divisor) {
    if (divisor <= 0 || !a.IsGreaterThanZero()) return {UnitType::normal, 0.0f};
    return a * (1.0f / static_cast<float>(divisor));
}

float operator/(const BigNumber& a, const BigNumber& b) {
    if (!a.IsGreaterThanZero() || !b.IsGreaterThanZero()) return 0;
    const float ratio = a.Mantissa() / b.Mantissa();
    if (a.Top() == b.Top()) return ToDigit(ratio);
    return ToDigit(std::pow(1000.0, a.Top() - b.Top()) * static_cast<double>(ratio));
}

BigNumber BigNumber::Pow(const BigNumber& x, int n) {
    if (n <= 0) return One();
    if (n == 1) return x;
    const BigNumber half = Pow(x, n / 2);
    return half * half * (n % 2 ? x : One());
}

// Returns 1 if `a` is greater, -1 if `b` is greater, else 0. Negative digits count as 0.
int BigNumber::Compare(const BigNumber& a, const BigNumber& b) {
    const float *x = a._digits.data(), *y = b._digits.data();
    int unit = std::max(a.Top(), b.Top());
    while (unit > 0 && std::memcmp(x + unit - 1, y + unit - 1, 2 * sizeof(float)) == 0) unit -= 2;
    for (; unit >= 0; --unit) {
        const float left = std::max(x[unit], 0.0f), right = std::max(y[unit], 0.0f);
        if (left != right) return left > right ? 1 : -1;
    }
    return 0;
}

// Whether both round to the same whole number, which is what the player sees. An empty number equals only another empty one.
bool operator==(const BigNumber& a, const BigNumber& b) {
    if (a.IsEmpty() || b.IsEmpty()) return a.IsEmpty() == b.IsEmpty();
    BigNumber x = a, y = b;
    x.PrettyNumber();
    y.PrettyNumber();
    if (x.Top() != y.Top()) return false;
    for (int unit = x.Top(); unit >= 0; --unit)
        if (std::nearbyint(x._digits[unit]) != std::nearbyint(y._digits[unit])) return false;
    return true;
}
