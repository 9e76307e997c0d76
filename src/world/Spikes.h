#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"

namespace game {

// A bed of spikes. It kills players and actors who touch it, and blows up cars.
class Spikes : public Component {
public:
    void OnCollisionEnter(const Collision& collision) override;
    void OnTriggerEnter(Collider& other) override;

private:
    void Kill(const Collider& body);
    Hit HitOf(float amount);
};

}  // namespace game
