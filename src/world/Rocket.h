#pragma once

#include "weapons/IPoolObject.h"
#include "world/Bomb.h"

namespace game {

// A bomb that flies straight ahead until it hits something. It doesn't hurt the player or actor who shot it.
class Rocket : public Bomb, public IPoolObject {
public:
    float speed = 40;  // metres a second
    float fuel = 30;   // seconds until the rocket explodes if it hits nothing, such as in the sky

    void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) override;
    void OnDie() override;
    void SetDamage(float newDamage, Transform* source) override;
    void SetCallback(std::function<void(Vector3)>) override {}

    void OnEnable() override;
    void PhysicsStep() override;

private:
    Routine BurnOut();

    Ref<Pool> _pool;
};

}  // namespace game
