#include "weapons/legacy/PlayParticles.h"

#include "engine/render/ParticleSystem.h"

namespace game::Ombrevo::Kestrune::Legacy {

void PlayParticles::OnEnable() {
    for (auto* particles : GetComponentsInChildren<ParticleSystem>()) particles->Play();
}

}  // namespace game::Ombrevo::Kestrune::Legacy
