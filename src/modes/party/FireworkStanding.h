#pragma once

#include <cstdint>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/IFirework.h"

namespace game::Logic::Fireworks {

// A firework that stays in its place and throws out shells. Each shell makes a sound at its launch and at its burst.
class FireworkStanding : public Component, public IFireworkActivator {
public:
    Ref<ParticleSystem> _fx, _explosionSubFx;  // the shells, and the stars into which they burst
    std::vector<Ref<AudioSource>> _audioSources;
    AudioClipRef _explosionSfx, _flySfx;

    void ActivateWithDelay(float delay) override;
    void Activate() override;
    void OnExplosion() { Play(_explosionSfx); }

    void Update() override;

private:
    Routine ActivateLater(float delay);
    void Play(const AudioClipRef& clip);

    bool _activated = false;
    int _skippedLastActiveFrame = 0;  // frames without any particle, counted over its whole life
    std::vector<uint32_t> _lastFrameParticleIDs;
};

}  // namespace game::Logic::Fireworks
