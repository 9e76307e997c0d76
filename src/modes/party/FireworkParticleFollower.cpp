#include "modes/party/FireworkParticleFollower.h"

#include "catalogue/InteractableGravyObject.h"
#include "content/SaveObject.h"
#include "engine/base/Coroutine.h"
#include "weapons/MyRope.h"

namespace game::Logic::Fireworks {

// Plays the effect once out of sight, so that the first launch doesn't stutter.
void FireworkParticleFollower::Wake() {
    _targetFx->transform.SetPosition({20000, -20000, 20000});
    _targetFx->gameObject.SetActive(true);
    _targetFx->Play();
}

void FireworkParticleFollower::ActivateWithDelay(float delay) { StartRoutine(ActivateLater(delay)); }

Routine FireworkParticleFollower::ActivateLater(float delay) {
    co_await Seconds(delay);
    Activate();
}

void FireworkParticleFollower::Activate() {
    if (_activated) return;
    _targetFx->Stop(true);  // removes the particles played out of sight, which the model would follow
    _targetFx->transform.SetLocalPosition({});
    _targetFx->gameObject.SetActive(true);
    _targetFx->Play();
    _activated = true;
    _firstParticleSpawned = false;
    _audioSources[1]->PlayOneShot(_flySfx);
    LeaveGround();
}

// Leaves only the show. Nothing of the rocket can be taken, saved or tied to other things any more.
void FireworkParticleFollower::LeaveGround() {
    auto* thing = GetComponent<InteractableGravyObject>();
    if (!thing) return;
    for (const Ref<MyRope>& rope : std::vector(thing->ropes))
        if (rope) Destroy(rope->gameObject);
    Destroy(GetComponent<SaveObject>());
    Destroy(thing);
    Destroy(GetComponent<Body>());
}

void FireworkParticleFollower::BurnOut() {
    LeaveGround();
    Deactivate();
}

void FireworkParticleFollower::Deactivate() {
    _activated = false;
    _targetFx->Stop();
    _model->gameObject.SetActive(false);
}

void FireworkParticleFollower::Update() {
    if (!_activated) return;
    const std::vector<Particle>& particles = _targetFx->Particles();
    if (!particles.empty()) {
        _firstParticleSpawned = true;
        _model->SetPosition(particles.front().position);
    } else if (_firstParticleSpawned) {
        Deactivate();
        _audioSources[0]->PlayOneShot(_explosionSfx);
    }
}

}  // namespace game::Logic::Fireworks
