#pragma once
// The game's one source of random numbers. Seeded once, so that a test or a recorded fight runs the same way again.
#include <cstdint>
#include <span>

namespace engine {

class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }
    void Seed(uint64_t seed);
    uint64_t Next();
    float Unit() { return static_cast<float>(Next() >> 40) * 0x1p-24f; }  // 0 up to, not including, 1
    float Range(float low, float high) { return low + (high - low) * Unit(); }
    int Range(int low, int end);  // end is left out; low when there is nothing between
    bool Chance(float probability) { return Unit() < probability; }
    // The list must not be empty.
    template <class List>
    auto& Pick(List& list) {
        return list[static_cast<size_t>(Range(0, static_cast<int>(list.size())))];
    }
    int PickByWeight(std::span<const float> weights);  // -1 when no weight is above 0

private:
    uint64_t _state[4];
};

}  // namespace engine
