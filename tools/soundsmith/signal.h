// Small pieces that every sound is made of: a sine, a random source, two filters.
// All of it is plain arithmetic, so that the same patch gives the same bytes each time.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <vector>

constexpr int kRate = 44100;

using Samples = std::vector<float>;

inline double FromDecibels(double level) { return std::pow(10.0, level / 20); }
inline double ToDecibels(double amplitude) { return 20 * std::log10(std::max(amplitude, 1e-9)); }

// What an amplitude is multiplied with at each sample to fall by 60 dB in the given time.
inline double Falloff(double seconds) { return std::pow(10.0, -3.0 / (std::max(seconds, 1e-4) * kRate)); }

// The sine of a phase counted in turns.
inline double Sine(double turns) {
    double x = turns - std::floor(turns + 0.5);
    if (x > 0.25) x = 0.5 - x;
    if (x < -0.25) x = -0.5 - x;
    const double a = x * 2 * std::numbers::pi, b = a * a;
    return a * (1 - b / 6 * (1 - b / 20 * (1 - b / 42 * (1 - b / 72 * (1 - b / 110)))));
}

class Random {
public:
    explicit Random(uint64_t seed) : _state(seed * 0x9E3779B97F4A7C15u + 0x2545F4914F6CDD1Du) {}
    // A random number from -1 to 1, all of them equally likely.
    double FromMinusOneToOne() { return static_cast<double>(static_cast<int64_t>(Next())) * 0x1p-63; }
    // A random number from 0 to 1, all of them equally likely.
    double Unit() { return static_cast<double>(Next() >> 11) * 0x1p-53; }

private:
    uint64_t Next() {
        _state ^= _state << 13;
        _state ^= _state >> 7;
        _state ^= _state << 17;
        return _state;
    }
    uint64_t _state;
};

// A state-variable filter that stays stable while its frequency changes.
class Filter {
public:
    void Tune(double frequency, double resonance) {
        const double g = std::tan(std::numbers::pi * std::clamp(frequency, 10.0, 20000.0) / kRate);
        _k = 1 / resonance;
        _a1 = 1 / (1 + g * (g + _k));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }
    void Feed(double input) {
        const double v3 = input - _integrator2;
        _band = _a1 * _integrator1 + _a2 * v3;
        _low = _integrator2 + _a2 * _integrator1 + _a3 * v3;
        _integrator1 = 2 * _band - _integrator1;
        _integrator2 = 2 * _low - _integrator2;
        _input = input;
    }
    double Low() const { return _low; }                         // the low-pass output for the last input
    double Band() const { return _k * _band; }                  // the band-pass output
    double High() const { return _input - _k * _band - _low; }  // the high-pass output

private:
    // _k and _a1 to _a3 are the filter's coefficients, set by Tune(). The others change with each sample.
    double _k = 1, _a1 = 0, _a2 = 0, _a3 = 0, _integrator1 = 0, _integrator2 = 0, _band = 0, _low = 0, _input = 0;
};
