// The numbers of a late player: twenty units, and two thousand bonuses.
#include <benchmark/benchmark.h>

#include "economy/big_number.h"

namespace {

// Pairs whose digits carry, borrow and differ in no pattern a processor could learn.
std::vector<BigNumber> LateNumbers() {
    std::vector<BigNumber> numbers(1024);
    uint32_t seed = 7;
    for (BigNumber& number : numbers)
        for (int unit = 0; unit < 20; ++unit) {
            seed = seed * 1664525 + 1013904223;
            number.ChangeUnitValue(static_cast<UnitType>(unit), static_cast<float>(seed >> 8) / (1 << 24) * 998 + 1 - 0.0f);
            number.ChangeUnitValue(static_cast<UnitType>(unit), static_cast<float>(static_cast<int>(number.GetUnit(static_cast<UnitType>(unit)))));
        }
    return numbers;
}

template <class Operation>
void Run(benchmark::State& state, Operation operation) {
    const std::vector<BigNumber> numbers = LateNumbers();
    size_t i = 0;
    for (auto _ : state) {
        auto result = operation(numbers[i], numbers[i + 1]);
        benchmark::DoNotOptimize(result);
        i = (i + 2) % numbers.size();
    }
}

}  // namespace

BENCHMARK_CAPTURE(Run, add, [](const BigNumber& a, const BigNumber& b) { return a + b; });
BENCHMARK_CAPTURE(Run, subtract, [](const BigNumber& a, const BigNumber& b) { return a > b ? a - b : b - a; });
BENCHMARK_CAPTURE(Run, multiply, [](const BigNumber& a, const BigNumber& b) { return a * b; });
BENCHMARK_CAPTURE(Run, multiply_by_a_float, [](const BigNumber& a, const BigNumber&) { return a * 1.35f; });
BENCHMARK_CAPTURE(Run, compare, [](const BigNumber& a, const BigNumber& b) { return a < b; });
BENCHMARK_CAPTURE(Run, compare_with_itself, [](const BigNumber& a, const BigNumber&) { return a <= a; });
BENCHMARK_CAPTURE(Run, text, [](const BigNumber& a, const BigNumber&) { return a.GetValueTextInNormal(); });
