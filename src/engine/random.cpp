#include "engine/random.h"

#include <bit>

namespace engine {

void Random::Seed(uint64_t seed) {
    for (uint64_t& s : _state) {  // spreads a small seed over the whole state
        seed += 0x9e3779b97f4a7c15;
        uint64_t z = seed;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        s = z ^ (z >> 31);
    }
}

uint64_t Random::Next() {
    const uint64_t result = std::rotl(_state[1] * 5, 7) * 9;
    const uint64_t t = _state[1] << 17;
    _state[2] ^= _state[0];
    _state[3] ^= _state[1];
    _state[1] ^= _state[2];
    _state[0] ^= _state[3];
    _state[2] ^= t;
    _state[3] = std::rotl(_state[3], 45);
    return result;
}

int Random::Range(int low, int end) {
    if (end <= low) return low;
    const auto span = static_cast<uint64_t>(static_cast<int64_t>(end) - low);
    return static_cast<int>(low + static_cast<int64_t>((Next() >> 32) * span >> 32));
}

int Random::PickByWeight(std::span<const float> weights) {
    double total = 0;
    for (const float w : weights) total += w > 0 ? w : 0;
    if (total <= 0) return -1;
    double at = total * static_cast<double>(Next() >> 11) * 0x1p-53;
    int last = -1;
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] <= 0) continue;
        last = static_cast<int>(i);
        if (at < weights[i]) return last;
        at -= weights[i];
    }
    return last;
}

}  // namespace engine
