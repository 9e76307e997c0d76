/*
 * Switches the sound's whole object on and off with the actor's flag, checked every frame, and
 * calls SetActive only on a change.
 */
#include "actors/ActorActiveSound.h"

#include "actors/CombatActorBase.h"
#include "engine/audio/AudioSource.h"

namespace game {

void ActorActiveSound::Start() {
    if (!_actor) _actor = GetComponent<CombatActorBase>();
}

void ActorActiveSound::Update() {
    if (_actor && _activeSound && _activeSound->gameObject.ActiveSelf() != _actor->isActive)
        _activeSound->gameObject.SetActive(_actor->isActive);
}

}  // namespace game
