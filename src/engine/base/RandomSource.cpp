#include "engine/base/RandomSource.h"

#include <bit>

namespace engine {

// xoshiro256**, seeded by splitmix64.
void RandomSource::SetSeed(uint64_t seed) {
    for (uint64_t& part : state) {
        uint64_t z = (seed += 0x9e3779b97f4a7c15);
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        part = z ^ (z >> 31);
    }
}

uint64_t RandomSource::Next() {
    const uint64_t result = std::rotl(state[1] * 5, 7) * 9;
    const uint64_t shifted = state[1] << 17;
    state[2] ^= state[0];
    state[3] ^= state[1];
    state[1] ^= state[2];
    state[0] ^= state[3];
    state[2] ^= shifted;
    state[3] = std::rotl(state[3], 45);
    return result;
}

int RandomSource::Range(int from, int below) {
    if (below <= from) return from;
    return int(from + int64_t(Next() % uint64_t(int64_t(below) - from)));
}

float RandomSource::Range(float from, float upTo) {
    return from + (upTo - from) * (float(Next() >> 40) / float((1 << 24) - 1));
}

Vector3 RandomSource::InUnitSphere() {
    while (true) {
        const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f), z = Range(-1.0f, 1.0f);
        if (x * x + y * y + z * z <= 1) return {x, y, z};
    }
}

Vector3 RandomSource::OnUnitSphere() {
    const Vector3 direction = InUnitSphere().Normalized();
    return direction.SqrLength() > 0 ? direction : Vector3::Up;
}

Vector2 RandomSource::InUnitCircle() {
    while (true) {
        const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f);
        if (x * x + y * y <= 1) return {x, y};
    }
}

}  // namespace engine
