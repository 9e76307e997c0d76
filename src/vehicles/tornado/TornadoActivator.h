#pragma once

#include <vector>

#include "core/Layers.h"
#include "engine/base/Component.h"
#include "engine/physics/CapsuleCollider.h"

namespace engine {
class AudioSource;
class ParticleSystem;
}  // namespace engine

namespace game {

class TornadoVehicleLogic;

// Lets the dust, the noise and the pull of a tornado come up and die down.
class TornadoActivator : public Component {
public:
    float _speedUp = 2, _speedDown = 2;  // part of the full strength that is gained or lost in a second
    bool _stopOnStart = true;
    std::vector<Ref<AudioSource>> _audioSources;
    Ref<TornadoVehicleLogic> _tornadoVehicleLogic;
    bool Activated = false;

    void Activate();
    void Deactivate();
    void ActivateInstant();
    void DeactivateInstant();

    void Start() override;
    void Update() override;

private:
    void SetSounds(float volume);
    void FindParticles();

    std::vector<Ref<ParticleSystem>> _particleSystems;
    float _value = 0, _targetValue = 0;  // strength, 0 to 1
    float _soundValue = 0, _soundTargetValue = 0;
    float _speed = 2;
};

// Gives a tornado its zone of this kind of TornadoVehicleLogic, and the activator that lets it pull.
template <class Pull> Pull& AddPull(GameObject& tornado) {
    GameObject& zone = tornado.AddChild("Pull");
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& reach = zone.AddComponent<CapsuleCollider>();
    reach.SetTrigger(true);
    reach.SetRadius(8);
    reach.SetHeight(34);
    auto& pull = zone.template AddComponent<Pull>();
    pull._tornadoActivator = tornado.AddComponent<TornadoActivator>();
    pull._tornadoActivator->_tornadoVehicleLogic = pull;
    return pull;
}

}  // namespace game
