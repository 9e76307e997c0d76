#include "weapons/legacy/ImpactScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ImpactScript::Start() {
    if (auto* source = GetComponent<AudioSource>(); source && !impactSounds.empty())
        source->PlayOneShot(Random().Pick(impactSounds));
    Destroy(gameObject, despawnTime);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
