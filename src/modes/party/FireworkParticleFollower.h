#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/IFirework.h"

namespace game::Logic::Fireworks {

// A rocket. Its model follows the single particle of the launch effect and bursts where that ends. No solid object
// remains.
class FireworkParticleFollower : public Component, public IFireworkActivator {
public:
    Ref<Transform> _model;
    Ref<ParticleSystem> _targetFx;                // the launch effect
    std::vector<Ref<AudioSource>> _audioSources;  // the first for the burst, the second for the flight
    AudioClipRef _explosionSfx, _flySfx;

    void ActivateWithDelay(float delay) override;
    void Activate() override;
    void BurnOut() override;
    void Deactivate();

    void Wake() override;
    void Update() override;

private:
    Routine ActivateLater(float delay);
    void LeaveGround();

    bool _activated = false, _firstParticleSpawned = false;
};

}  // namespace game::Logic::Fireworks
