// How long it takes to calculate with the large numbers of a late player, and to work out the hero's stats from two thousand bonuses.
#include <benchmark/benchmark.h>

#include "economy/big_number.h"
#include "economy/stat_calculator.h"

namespace {

// Numbers with random digits in twenty units (ones, A, B and so on), so that the processor cannot learn to predict which digits carry or borrow.
std::vector<BigNumber> LargeNumbers() {
    std::vector<BigNumber> numbers(1024);
    uint32_t seed = 7;
    for (BigNumber& number : numbers)
        for (int unit = 0; unit < 20; ++unit) {
            seed = seed * 1664525 + 1013904223;
            number.ChangeUnitValue(static_cast<UnitType>(unit), static_cast<float>(1 + (seed >> 8) % 999));
        }
    return numbers;
}

template <class Operation>
void Run(benchmark::State& state, Operation operation) {
    const std::vector<BigNumber> numbers = LargeNumbers();
    size_t i = 0;
    for (auto _ : state) {
        auto result = operation(numbers[i], numbers[i + 1]);
        benchmark::DoNotOptimize(result);
        i = (i + 2) % numbers.size();
    }
}

void HeroStats(benchmark::State& state) {
    engine::Game game({.assets = std::filesystem::path(SOURCE_DIR) / "assets"});
    EffectList effects;
    for (int i = 0; i < 2000 / 17; ++i)
        effects.emplace_back(i % 3 ? EffectType::stat_change : EffectType::skill_damage_change, 0.01f, CalculationType::multiply_add,
            EffectTarget::hero, EffectConstant::DURATION_ENDLESS, 0, i % STAT_TYPE_COUNT);
    for (const auto& source : engine::EnumMembers<EffectSource>())
        if (static_cast<EffectSource>(source.value) != EffectSource::ADVANCE_ATTACK)
            EffectService::SetSource(static_cast<EffectSource>(source.value), [&]() -> const EffectList& { return effects; });
    StatsEnhance base;
    base.SetValue(EnhanceStatType::ATTACK_1, BigNumber(UnitType::C, 12.5));
    for (auto _ : state) benchmark::DoNotOptimize(StatCalculator::CalculateStat(base));
}

}  // namespace

BENCHMARK(HeroStats);
BENCHMARK_CAPTURE(Run, add, [](const BigNumber& a, const BigNumber& b) { return a + b; });
BENCHMARK_CAPTURE(Run, subtract, [](const BigNumber& a, const BigNumber& b) { return a > b ? a - b : b - a; });
BENCHMARK_CAPTURE(Run, multiply, [](const BigNumber& a, const BigNumber& b) { return a * b; });
BENCHMARK_CAPTURE(Run, multiply_by_a_float, [](const BigNumber& a, const BigNumber&) { return a * 1.35f; });
BENCHMARK_CAPTURE(Run, compare, [](const BigNumber& a, const BigNumber& b) { return a < b; });
BENCHMARK_CAPTURE(Run, compare_with_itself, [](const BigNumber& a, const BigNumber&) { return a <= a; });
BENCHMARK_CAPTURE(Run, text, [](const BigNumber& a, const BigNumber&) { return a.GetValueTextInNormal(); });
