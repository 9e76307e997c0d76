#include "actors/powers/TitanSound.h"

#include "actors/CombatActorBase.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"

namespace game {

void TitanSound::Start() {
    actor = GetComponentInParent<CombatActorBase>(true);
    audioSource = GetComponent<AudioSource>();
}

void TitanSound::Update() {
    if (!actor || !audioSource) return;
    // Only the device that controls the actor knows its target.
    const float wanted = (actor->IsMine() ? bool(actor->currentTarget) : actor->isActive) ? 0.7f : 0;
    audioSource->volume = actor->dead ? 0 : Math::Lerp(audioSource->volume, wanted, Time().Delta() * 5);
}

}  // namespace game
