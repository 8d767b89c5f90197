#pragma once
// How loud stereo samples are to an ear: in LUFS, after ITU-R BS.1770. Silence in between does not count.
#include <array>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

namespace loudness {

// A second-order digital filter, which takes one sample at a time.
class Biquad {
public:
    Biquad(std::array<double, 3> b, std::array<double, 2> a) : _b(b), _a(a) {}
    double Feed(double in) {
        const double out = _b[0] * in + _x;
        _x = _b[1] * in - _a[0] * out + _y;
        _y = _b[2] * in - _a[1] * out;
        return out;
    }

private:
    std::array<double, 3> _b;  // coefficients for the input
    std::array<double, 2> _a;  // coefficients for the output
    double _x = 0, _y = 0;     // what earlier samples add to the next one, and to the one after it
};

constexpr double kSilence = -70;  // LUFS: quieter parts are not counted, and a sound that has no louder ones is given this loudness

// The two filters of BS.1770: one raises high tones, as a head does, the other takes out the low ones.
inline std::array<Biquad, 2> MakeHearingFilters(double rate) {
    const double shelf = std::tan(std::numbers::pi * 1681.974450955533 / rate), q1 = 0.7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416),
                 n1 = 1 + shelf / q1 + shelf * shelf;
    const double low = std::tan(std::numbers::pi * 38.13547087602444 / rate), q2 = 0.5003270373238773, n2 = 1 + low / q2 + low * low;
    return {Biquad({(high + band * shelf / q1 + shelf * shelf) / n1, 2 * (shelf * shelf - high) / n1,
                       (high - band * shelf / q1 + shelf * shelf) / n1},
                {2 * (shelf * shelf - 1) / n1, (1 - shelf / q1 + shelf * shelf) / n1}),
        Biquad({1, -2, 1}, {2 * (low * low - 1) / n2, (1 - low / q2 + low * low) / n2})};
}

// The loudness of samples that alternate between left and right, in LUFS.
inline double Of(std::span<const float> stereo, double rate = 44100) {
    std::array<std::array<Biquad, 2>, 2> ears{MakeHearingFilters(rate), MakeHearingFilters(rate)};
    const size_t step = static_cast<size_t>(rate / 10);
    std::vector<double> tenths;  // energy of each 100 ms
    for (size_t from = 0; (from + step) * 2 <= stereo.size(); from += step) {
        double energy = 0;
        for (size_t i = from * 2; i < (from + step) * 2; ++i) {
            auto& ear = ears[i % 2];
            const double heard = ear[1].Feed(ear[0].Feed(stereo[i]));
            energy += heard * heard;
        }
        tenths.push_back(energy / static_cast<double>(step));
    }
    const auto level = [](double energy) { return energy > 0 ? -0.691 + 10 * std::log10(energy) : -200; };
    const auto mean = [&](double gate) {
        double sum = 0;
        int count = 0;
        for (size_t i = 0; i + 4 <= tenths.size(); ++i)
            if (const double block = (tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / 4; level(block) > gate)
                sum += block, ++count;
        return count ? sum / count : 0;
    };
    const double whole = mean(kSilence);
    return whole > 0 ? level(mean(level(whole) - 10)) : kSilence;
}

}  // namespace loudness
