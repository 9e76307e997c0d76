#pragma once

#include <set>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

// A coin rings when it hits something, once.
class HamsterCoinsFx : public Component {
public:
    Ref<AudioSource> coinSound;

    void OnParticleCollision(const ParticleHit& hit) override;

private:
    std::set<uint32_t> heard;  // seeds of particles
};

}  // namespace game
