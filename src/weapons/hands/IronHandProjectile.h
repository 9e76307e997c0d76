#pragma once

#include "engine/base/Component.h"
#include "engine/render/ParticleSystem.h"

namespace game {

// A shot of the iron hands. It flies to a point and pushes over the things there, or the first thing that it hits on
// its way.
class IronHandProjectile : public Component {
public:
    Ref<ParticleSystem> explodeFX, projectileFX;
    Ref<AudioSource> sound;
    float moveSpeed = 20;  // metres a second

    void Activate(Vector3 target);

    void Update() override;
    void OnTriggerEnter(Collider& other) override;

private:
    void Collide();
    void PushAway() const;
    Routine Vanish();

    Vector3 targetPosition, previousPosition;
    bool isActive = false;
};

}  // namespace game
