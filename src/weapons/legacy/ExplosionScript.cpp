#include "weapons/legacy/ExplosionScript.h"

#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/render/Light.h"

namespace game::Ombrevo::Kestrune::Legacy {

void ExplosionScript::Start() {
    if (auto* source = GetComponent<AudioSource>(); source && !explosionSounds.empty())
        source->PlayOneShot(Random().Pick(explosionSounds));
    if (lightFlash) Tweens::Value(*lightFlash, &Light::intensity, 0.0f, lightDuration);
    Destroy(gameObject, despawnTime);
}

}  // namespace game::Ombrevo::Kestrune::Legacy
