#pragma once
#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/describe.h"

// The places of a big number, each worth a thousand times the one before. The names are what the player reads behind a
// number (12.5A) and what a saved number is keyed by.
ENUM(UnitType, normal, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, AA, BB, CC, DD, EE, FF, GG, HH, II, JJ,
    KK, LL, MM, NN, OO, PP, QQ, RR, SS, TT, UU, VV, WW, XX, YY, ZZ)

namespace ResourceConstant {
inline constexpr float UNIT_MAX_VALUE = 1000.0f;  // so many of one unit are 1 of the next
inline constexpr int MAX_UNIT = 52;               // the number of ZZ, the highest UnitType
}  // namespace ResourceConstant

struct Unit {
    UnitType unitType = UnitType::normal;
    float unitValue = 0;  // how many of unitType: 12.5 for 12.5A

    static Unit Normal(float value) { return {UnitType::normal, value}; }
    friend Unit operator*(Unit unit, int times) { return {unit.unitType, unit.unitValue * static_cast<float>(times)}; }
    friend bool operator==(const Unit&, const Unit&) = default;

    bool Parse(std::string_view text);  // "12.5A", as a table writes an amount
    engine::Value Save() const;
    bool Load(const engine::Value& saved);
};

// Every quantity that grows without bound: gold, costs, attack, health, power. It is written in base 1000, one digit
// for each unit, so gold adds up to the last coin however rich the player is; products are as exact as a float.
// It never runs below zero by subtraction, never overflows (the top unit keeps what no higher unit can take) and never
// becomes infinite. A digit that was never written differs from one that is 0: only the latter is saved and shown.
class BigNumber {
public:
    BigNumber() = default;
    BigNumber(UnitType unit, float number);
    BigNumber(UnitType unit, double number);
    BigNumber(UnitType unit, std::integral auto number) : BigNumber(unit, static_cast<double>(number)) {}
    // A single unit is split into digits (1.5A becomes 1A and 500). Several units are taken as they are; of two with the same type the first counts.
    explicit BigNumber(std::span<const Unit> units);

    static BigNumber Zero() { return {}; }
    static BigNumber One() { return {UnitType::normal, 1.0f}; }
    static BigNumber Pow(const BigNumber& x, int n);

    // Parse reads the cell of a table, such as "12.5A". The saved form has one entry for each digit; Load leaves out invalid entries.
    bool Parse(std::string_view text);
    engine::Value Save() const;
    bool Load(const engine::Value& saved);

    float GetUnit(UnitType unit) const;  // the number's digit for this unit alone: 500 for the lowest unit of 1.5A
    Unit GetBiggestUnit() const;         // the highest unit with its digit: 1 A for 1.5A
    std::vector<Unit> ToUnits() const;   // the digits, the lowest unit first: 500 and 1A for 1.5A
    bool IsEmpty() const { return _unitsWithDigit == 0; }
    bool IsGreaterThanZero() const;
    int32_t GetValueInInteger() const;  // the units normal, A and B as one whole number; higher units are left out: 1C gives 0
    double GetValueInDouble() const;
    std::string GetValueTextInNormal(bool includeNormalType = false) const;  // "12.5A"; includeNormalType: with decimals below 1000, too
    std::string GetValueTextInPercent() const;                               // 0.125 is "12.5%"

    void AddUnitValue(UnitType unit, float value);
    void AddUnitValue(UnitType unit, double value);
    void ChangeUnitValue(UnitType unit, float value);  // replaces the digits of one unit
    void ResetValue() { *this = {}; }
    void PrettyNumber();  // drops the highest digits if they are 0

    friend BigNumber operator+(const BigNumber& a, const BigNumber& b);
    friend BigNumber operator+(BigNumber a, Unit b);
    friend BigNumber operator-(const BigNumber& a, const BigNumber& b);
    friend BigNumber operator*(const BigNumber& a, const BigNumber& b);
    friend BigNumber operator*(const BigNumber& a, float factor);
    friend BigNumber operator*(const BigNumber& a, double factor);
    friend BigNumber operator*(const BigNumber& a, std::integral auto factor) { return a * static_cast<double>(factor); }
    friend BigNumber operator/(const BigNumber& a, int divisor);
    friend float operator/(const BigNumber& a, const BigNumber& b);

    friend bool operator==(const BigNumber& a, const BigNumber& b);
    friend bool operator<(const BigNumber& a, const BigNumber& b) { return Compare(a, b) < 0; }
    friend bool operator>(const BigNumber& a, const BigNumber& b) { return Compare(a, b) > 0; }
    friend bool operator<=(const BigNumber& a, const BigNumber& b) { return Compare(a, b) <= 0; }
    friend bool operator>=(const BigNumber& a, const BigNumber& b) { return Compare(a, b) >= 0; }

private:
    static int Compare(const BigNumber& a, const BigNumber& b);
    int Top() const { return 63 - __builtin_clzll(_unitsWithDigit | 1); }
    static uint64_t Bit(int unit) { return uint64_t{1} << unit; }  // the unit's bit in _unitsWithDigit
    void Set(int unit, float digit) {
        _digits[unit] = digit;
        _unitsWithDigit |= Bit(unit);
    }
    // Adds `number` times the unit: whole thousands go to the higher units, the fraction to the lower ones.
    template <class Real>
    void AddAcrossUnits(int unit, Real number);
    template <class Real>
    void Add(int unit, Real value);
    void CarryDigits();
    void SetToProduct(int unit, double number);  // number: the product, counted in this unit
    float Mantissa() const;

    std::array<float, ResourceConstant::MAX_UNIT + 1> _digits{};  // the digit of each unit; 0 for a unit without a digit
    uint64_t _unitsWithDigit = 0;                                 // bit n: unit n has a digit
};
