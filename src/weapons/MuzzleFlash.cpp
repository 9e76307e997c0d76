#include "weapons/MuzzleFlash.h"

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/render/ParticleSystem.h"

namespace game {

void MuzzleFlash::Wake() {
    particleSystems.clear();
    for (auto* system : GetComponentsInChildren<ParticleSystem>()) particleSystems.push_back(system);
}

void MuzzleFlash::Emit() {
    if (particleSystems.empty()) return;
    if (emitSound) emitSound->PlayOneShot(emitSound->clip);
    for (const auto& system : particleSystems)
        if (system && !system->bursts.empty())
            system->Emit(Random().Range(system->bursts[0].least, system->bursts[0].most));
}

void MuzzleFlash::EmitAt(Vector3 place) {
    gameObject.SetLayerInTree(Layer::Default);  // the camera that draws the player's weapon sees only a few metres
    transform.SetPosition(place);
    Emit();
}

}  // namespace game
