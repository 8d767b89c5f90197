// The echo of a small theatre, which is added to the sounds. Cloth and wood make it short and dark.
#pragma once
#include <array>

#include "signal.h"

// Adds the echo of a room to a sound.
class Room {
public:
    // `seconds`: until the echo is gone. `size`: 1 is the theatre's hall, smaller rooms are below 1. The echo is as loud in each ear as the
    // sound that goes in.
    Room(double seconds, double size) {
        static constexpr double walls[] = {0.0297, 0.0371, 0.0411, 0.0437, 0.0313, 0.0479, 0.0533, 0.0599};
        static constexpr double folds[] = {0.0047, 0.0036, 0.0127, 0.0093, 0.0171, 0.0061};  // seconds of delay in the all-pass filters
        for (size_t i = 0; i < kDelayLineCount; ++i) {
            _lines[i].assign(static_cast<size_t>(walls[i] * size * kRate) + 1, 0);
            _feedbackGains[i] = std::pow(10.0, -3 * static_cast<double>(_lines[i].size()) / kRate / seconds);
        }
        for (size_t i = 0; i < kAllPassCount; ++i) _allPassLines[i].assign(static_cast<size_t>(folds[i] * std::sqrt(size) * kRate) + 1, 0);
        _damping = 1 - std::exp(-2 * std::numbers::pi * 3200 / kRate);
        Room clap = *this;  // a copy of the room, in which a test sound measures the level of the echo
        double sent = 0, back = 0, hand = 1;
        for (int i = 0; i < static_cast<int>(1.5 * seconds * kRate) + kRate / 10; ++i, hand *= 0.9) {
            double left = 0, right = 0;
            clap.Feed(hand, left, right);
            sent += hand * hand;
            back += (left * left + right * right) / 2;
        }
        _gain = std::sqrt(sent / back);
    }

    void Feed(double input, double& left, double& right) {
        // All-pass filters, as folded cloth scatters a sound: without them the echo would ring at some pitches.
        for (size_t i = 0; i < kAllPassCount; ++i) {
            float& fold = _allPassLines[i][_allPassPositions[i]];
            const double out = fold - kAllPassGain * input;
            fold = static_cast<float>(input + kAllPassGain * out);
            input = out;
            if (++_allPassPositions[i] == _allPassLines[i].size()) _allPassPositions[i] = 0;
        }
        double sum = 0;
        std::array<double, kDelayLineCount> heard;
        for (size_t i = 0; i < kDelayLineCount; ++i) {
            _dampedSamples[i] += _damping * (_lines[i][_positions[i]] - _dampedSamples[i]);
            heard[i] = _dampedSamples[i] * _feedbackGains[i];
            sum += heard[i];
        }
        left = _gain * (heard[0] + heard[2] - heard[4] + heard[6]);
        right = _gain * (heard[1] - heard[3] + heard[5] + heard[7]);
        static constexpr std::array<double, kDelayLineCount> into = {1, 1, -1, 1, 1, -1, -1, -1};
        for (size_t i = 0; i < kDelayLineCount; ++i) {
            _lines[i][_positions[i]] = static_cast<float>(into[i] * input + heard[i] - sum * 2 / kDelayLineCount);
            if (++_positions[i] == _lines[i].size()) _positions[i] = 0;
        }
    }

private:
    static constexpr size_t kDelayLineCount = 8, kAllPassCount = 6;
    static constexpr double kAllPassGain = 0.6;  // how much of their output the all-pass filters feed back
    std::array<Samples, kDelayLineCount> _lines;
    std::array<Samples, kAllPassCount> _allPassLines;
    std::array<size_t, kDelayLineCount> _positions{};  // for each of _lines, the sample that is read and replaced next
    std::array<size_t, kAllPassCount> _allPassPositions{};
    std::array<double, kDelayLineCount> _feedbackGains{}, _dampedSamples{};
    double _damping, _gain = 1;
};
