#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/base/Routine.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/IFirework.h"

namespace game::Logic::Fireworks {

// A rocket: it flies up with the one particle of its launch effect and bursts where that ends. Nothing solid stays.
class FireworkParticleFollower : public Component, public IFireworkActivator {
public:
    Ref<Transform> _model;
    Ref<ParticleSystem> _targetFx;                // the launch
    std::vector<Ref<AudioSource>> _audioSources;  // for the burst, for the flight
    AudioClipRef _explosionSfx, _flySfx;

    void ActivateWithDelay(float delay) override;
    void Activate() override;
    void Deactivate();

    void Wake() override;
    void Update() override;

private:
    Routine ActivateLater(float delay);
    void Rest();

    bool _activated = false, _firstParticleSpawned = false;
};

}  // namespace game::Logic::Fireworks
