#include "engine/base/UniqueRandom.h"

#include <random>

#include "engine/base/Static.h"

namespace engine {

RandomSource& UniqueRandom() {
    struct Seeded : RandomSource {
        Seeded() {
            std::random_device system;
            SetSeed(uint64_t(system()) << 32 | system());
        }
    };
    static const Static<Seeded> source;
    return *source;
}

}  // namespace engine
