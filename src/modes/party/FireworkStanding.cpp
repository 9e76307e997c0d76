#include "modes/party/FireworkStanding.h"

#include <algorithm>
#include <utility>

#include "engine/base/Coroutine.h"
#include "engine/base/World.h"

namespace game::Logic::Fireworks {

void FireworkStanding::ActivateWithDelay(float delay) { StartRoutine(ActivateLater(delay)); }

Routine FireworkStanding::ActivateLater(float delay) {
    co_await Seconds(delay);
    Activate();
}

void FireworkStanding::Activate() {
    if (_activated) return;
    _activated = true;
    _fx->gameObject.SetActive(true);
    _fx->Play();
}

void FireworkStanding::Update() {
    if (!_activated) return;
    if (!_fx->IsAlive() && !_explosionSubFx->IsAlive()) {
        if (_skippedLastActiveFrame > 10) {
            _activated = false;
            return;
        }
        ++_skippedLastActiveFrame;
    }
    std::vector<uint32_t> ids;
    for (const Particle& shell : _fx->Particles()) ids.push_back(shell.seed);
    const std::vector<uint32_t> before = std::exchange(_lastFrameParticleIDs, ids);
    for (uint32_t id : before)
        if (!std::ranges::count(ids, id)) OnExplosion();
    for (uint32_t id : ids)
        if (!std::ranges::count(before, id)) Play(_flySfx);
}

// When all sources are busy, the sound of a launch is left out, but bursts are always played.
void FireworkStanding::Play(const AudioClipRef& clip) {
    for (const Ref<AudioSource>& source : _audioSources)
        if (!source->IsPlaying()) return source->PlayOneShot(clip);
    if (clip != _flySfx) Random().Pick(_audioSources)->PlayOneShot(clip);
}

}  // namespace game::Logic::Fireworks
