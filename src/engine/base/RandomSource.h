#pragma once

#include <cstdint>

#include "engine/math/Vector.h"

namespace engine {

// The random numbers of a world. The same seed gives the same numbers.
class RandomSource {
public:
    explicit RandomSource(uint64_t seed = 1) { SetSeed(seed); }
    void SetSeed(uint64_t seed);

    int Range(int from, int below);       // `from` to `below` - 1; `from` when the range is empty
    float Range(float from, float upTo);  // both ends included
    float Value() { return Range(0.0f, 1.0f); }
    bool Chance(float probability) { return Value() < probability; }
    Vector3 InUnitSphere();
    Vector3 OnUnitSphere();
    Vector2 InUnitCircle();
    template <class List> auto& Pick(List& list) { return list[Range(0, int(list.size()))]; }

private:
    uint64_t Next();
    uint64_t state[4];
};

// The random source of the current world.
RandomSource& Random();

}  // namespace engine
