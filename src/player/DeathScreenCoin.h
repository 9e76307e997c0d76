#pragma once

// No scene of the game has this component.

#include <stdexcept>

#include "weapons/IPoolObject.h"
#include "weapons/Pool.h"

namespace game {

// A coin that flies over the death screen. It does no damage and hits nothing.
class DeathScreenCoin : public Component, public IPoolObject {
public:
    void SetPool(Pool& pool, const std::vector<Ref<Collider>>&) override { _pool = Ref<Pool>(pool); }
    void OnDie() override {
        if (_pool) _pool->BackToPool(gameObject);
    }
    void SetDamage(float, Transform*) override { throw std::logic_error("a coin does no damage"); }
    void SetCallback(std::function<void(Vector3)>) override { throw std::logic_error("a coin hits nothing"); }

private:
    Ref<Pool> _pool;
};

}  // namespace game
