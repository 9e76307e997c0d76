#pragma once

#include <set>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

// Plays a sound when a coin particle hits something, once for each coin.
class HamsterCoinsFx : public Component {
public:
    Ref<AudioSource> coinSound;

    void OnParticleCollision(const ParticleHit& hit) override;

private:
    std::set<uint32_t> heard;  // seeds of the particles that have sounded
};

}  // namespace game
