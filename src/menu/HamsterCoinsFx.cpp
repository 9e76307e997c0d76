/*
 * Each collision plays at most one sound, for the first particle whose seed is new to the set.
 */
#include "menu/HamsterCoinsFx.h"

namespace game {

void HamsterCoinsFx::OnParticleCollision(const ParticleHit& hit) {
    for (const Particle& particle : hit.system.Particles()) {
        if (!heard.insert(particle.seed).second) continue;
        if (coinSound) coinSound->PlayOneShot(coinSound->clip);
        return;
    }
}

}  // namespace game
