// The little theatre around the sounds: cloth and wood, so what comes back is short and dark.
#pragma once
#include <array>

#include "signal.h"

class Room {
public:
    // Seconds until the echo is gone, and the size of the room against the theatre's hall.
    Room(double seconds, double size) {
        static constexpr double walls[] = {0.0297, 0.0371, 0.0411, 0.0437, 0.0313, 0.0479, 0.0533, 0.0599};
        for (size_t i = 0; i < kLines; ++i) {
            _lines[i].assign(static_cast<size_t>(walls[i] * size * kRate) + 1, 0);
            _loss[i] = std::pow(10.0, -3 * static_cast<double>(_lines[i].size()) / kRate / seconds);
        }
        _cloth = 1 - std::exp(-2 * std::numbers::pi * 3200 / kRate);
    }

    void Feed(double input, double& left, double& right) {
        double sum = 0;
        std::array<double, kLines> heard;
        for (size_t i = 0; i < kLines; ++i) {
            _dull[i] += _cloth * (_lines[i][_at[i]] - _dull[i]);
            heard[i] = _dull[i] * _loss[i];
            sum += heard[i];
        }
        left = heard[0] - heard[2] + heard[4] - heard[6];
        right = heard[1] - heard[3] + heard[5] - heard[7];
        for (size_t i = 0; i < kLines; ++i) {
            _lines[i][_at[i]] = static_cast<float>(input + heard[i] - sum * 2 / kLines);
            if (++_at[i] == _lines[i].size()) _at[i] = 0;
        }
    }

private:
    static constexpr size_t kLines = 8;
    std::array<Samples, kLines> _lines;
    std::array<size_t, kLines> _at{};
    std::array<double, kLines> _loss{}, _dull{};
    double _cloth;
};
