#include "economy/big_number.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include <fmt/format.h>

namespace {

constexpr int TOP_UNIT = ResourceConstant::MAX_UNIT;
constexpr float BASE = ResourceConstant::UNIT_MAX_VALUE;
constexpr float MAX_DIGIT = 1e27f;  // only the top unit comes near it; its mantissa still fits a float
// Two steps above the nearest float to 10^-9. Prices in the tables were balanced with it.
constexpr float MANTISSA_SCALE = 1.0000002e-9f;

constexpr std::array<std::string_view, TOP_UNIT + 1> UNIT_NAMES = {
    "normal", "A",  "B",  "C",  "D",  "E",  "F",  "G",  "H",  "I",  "J",  "K",  "L",  "M",  "N",  "O",  "P",  "Q",
    "R",      "S",  "T",  "U",  "V",  "W",  "X",  "Y",  "Z",  "AA", "BB", "CC", "DD", "EE", "FF", "GG", "HH", "II",
    "JJ",     "KK", "LL", "MM", "NN", "OO", "PP", "QQ", "RR", "SS", "TT", "UU", "VV", "WW", "XX", "YY", "ZZ"};

template <class Real>
Real Finite(Real number) {
    constexpr Real limit = std::numeric_limits<Real>::max();
    return number != number ? 0 : std::clamp(number, -limit, limit);
}

template <class Real>
float ToDigit(Real number) {
    return number != number ? 0 : static_cast<float>(std::clamp<Real>(number, -MAX_DIGIT, MAX_DIGIT));
}

// At most two decimals, none that are 0. Half a hundredth counts as in decimal: 1.005 reads 1.01.
std::string ShortText(float number) {
    if (std::fabs(number) >= 1e9f) return fmt::format("{:.3g}", number);
    const double hundredths = std::floor(std::fabs(static_cast<double>(number)) * 100 * (1 + 6e-8) + 0.5);
    std::string text = fmt::format("{:.2f}", hundredths / 100);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return number < 0 && hundredths > 0 ? "-" + text : text;
}

std::string WholeTextInGroups(float number) {
    std::string text = fmt::format("{:.0f}", std::round(number));
    const int start = text[0] == '-' ? 1 : 0;
    for (int at = static_cast<int>(text.size()) - 3; at > start; at -= 3) text.insert(at, ",");
    return text == "-0" ? "0" : text;
}

}  // namespace

std::string_view UnitName(UnitType unit) {
    const int index = static_cast<int>(unit);
    return index >= 0 && index <= TOP_UNIT ? UNIT_NAMES[index] : std::string_view();
}

BigNumber::BigNumber(UnitType unit, float number) { Fill(static_cast<int>(unit), number); }
BigNumber::BigNumber(UnitType unit, double number) { Fill(static_cast<int>(unit), number); }

BigNumber::BigNumber(std::span<const Unit> units) {
    if (units.size() == 1) {
        Fill(static_cast<int>(units[0].unitType), units[0].unitValue);
        return;
    }
    for (const Unit& unit : units) {
        const int index = static_cast<int>(unit.unitType);
        if (index < 0 || index > TOP_UNIT || _present >> index & 1) continue;
        Set(index, ToDigit(unit.unitValue));
    }
}

// Whole thousands carry up; what is behind the point moves down, unit by unit, and stays a fraction only at the bottom.
template <class Real>
void BigNumber::Fill(int unit, Real number) {
    if (unit < 0) return;
    number = Finite(number);
    for (; unit > TOP_UNIT; --unit) number = Finite(number * 1000);
    for (; unit > 0; --unit) {
        const Real whole = std::trunc(number);
        if (whole > 0) Add(unit, whole);
        number = (number - whole) * 1000;
    }
    Add(0, number);
}

template <class Real>
void BigNumber::Add(int unit, Real value) {
    Real sum = Finite(static_cast<Real>(_digits[unit]) + value);
    while (unit < TOP_UNIT && ToDigit(sum) >= BASE) {
        sum = std::max<Real>(sum, BASE);  // 999.99999 rounds to a thousand as a digit
        Set(unit, ToDigit(std::fmod(sum, Real{1000})));
        ++unit;
        sum = std::floor(sum / 1000) + _digits[unit];
    }
    Set(unit, ToDigit(sum));
}

void BigNumber::AddUnitValue(UnitType unit, float value) {
    if (!UnitName(unit).empty()) Add(static_cast<int>(unit), value);
}

void BigNumber::AddUnitValue(UnitType unit, double value) {
    if (!UnitName(unit).empty()) Add(static_cast<int>(unit), value);
}

void BigNumber::ChangeUnitValue(UnitType unit, float value) {
    if (!UnitName(unit).empty()) Set(static_cast<int>(unit), ToDigit(value));
}

void BigNumber::PrettyNumber() {
    for (int top = Top(); top > 0 && !(_digits[top] > 0); top = Top()) {
        _digits[top] = 0;
        _present &= ~(uint64_t{1} << top);
    }
}

float BigNumber::GetUnit(UnitType unit) const {
    return UnitName(unit).empty() ? 0 : _digits[static_cast<int>(unit)];
}

Unit BigNumber::GetBiggestUnit() const { return {static_cast<UnitType>(Top()), _digits[Top()]}; }

std::vector<Unit> BigNumber::ToUnits() const {
    std::vector<Unit> units;
    for (uint64_t left = _present; left; left &= left - 1) {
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
    if (top == 0) return includeNormalType ? ShortText(_digits[0]) : WholeTextInGroups(_digits[0]);
    const float lower = _digits[top - 1];
    const float number = lower != 0 ? (lower + _digits[top] * BASE) / BASE : _digits[top];
    return ShortText(number).append(UNIT_NAMES[top]);
}

std::string BigNumber::GetValueTextInPercent() const {
    if (IsEmpty()) return "0%";
    const BigNumber percent = *this * 100.0f;
    if (percent.Top() > 0) return percent.GetValueTextInNormal() + "%";
    return ShortText(percent._digits[0]) + "%";
}

BigNumber& BigNumber::operator+=(const BigNumber& b) {
    for (uint64_t left = b._present; left; left &= left - 1) {
        const int unit = __builtin_ctzll(left);
        Add(unit, b._digits[unit]);
    }
    PrettyNumber();
    return *this;
}

BigNumber operator+(BigNumber a, Unit b) {
    a.AddUnitValue(b.unitType, b.unitValue);
    a.PrettyNumber();
    return a;
}

BigNumber operator-(const BigNumber& a, const BigNumber& b) {
    if (a.IsEmpty() || a < b) return {};
    BigNumber result;
    const int top = a.Top();
    float borrowed = 0;
    for (int unit = 0; unit <= top; ++unit) {
        float digit = a._digits[unit] - borrowed;
        borrowed = digit < b._digits[unit] && unit < top ? 1 : 0;
        digit = digit + borrowed * BASE - b._digits[unit];
        if (borrowed && digit >= BASE) {  // 1.2 - 1.2000001 rounds back to a whole thousand
            digit -= BASE;
            borrowed = 0;
        }
        result.Set(unit, std::max(digit, 0.0f));  // digits from a table may exceed 999 and leave less than nothing
    }
    result.PrettyNumber();
    return result;
}

// The number as a float between 1 and 1000 times its top unit.
float BigNumber::Mantissa() const {
    const int top = Top();
    if (top == 0) return _digits[0];
    float sum = 0;
    float weight = 1e9f;
    for (int unit = top; unit >= 0 && weight > 0; --unit, weight /= 1000) {
        sum += _digits[unit] * weight;
        if (unit + 4 <= top && sum >= 1e9f) break;  // what follows is too small to be seen in a float
    }
    return sum * MANTISSA_SCALE;
}

BigNumber operator*(const BigNumber& a, const BigNumber& b) {
    if (!a.IsGreaterThanZero() || !b.IsGreaterThanZero()) return {};
    BigNumber result;
    result.Fill(a.Top() + b.Top(), static_cast<double>(a.Mantissa()) * static_cast<double>(b.Mantissa()));
    return result;
}

BigNumber operator*(const BigNumber& a, float factor) {
    return factor > 0 ? a * BigNumber(UnitType::normal, factor) : BigNumber();
}

BigNumber operator*(const BigNumber& a, double factor) {
    return factor > 0 ? a * BigNumber(UnitType::normal, factor) : BigNumber();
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

// Digits of 0 and below count as nothing.
int BigNumber::Compare(const BigNumber& a, const BigNumber& b) {
    for (int unit = std::max(a.Top(), b.Top()); unit >= 0; --unit) {
        const float x = std::max(a._digits[unit], 0.0f);
        const float y = std::max(b._digits[unit], 0.0f);
        if (x != y) return x > y ? 1 : -1;
    }
    return 0;
}

// Equal to the nearest whole number, which is what the player sees.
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
