#pragma once

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"
#include "weapons/IPoolObject.h"

namespace game {

// Water on the ground. It spreads, lies for a while and dries up; meanwhile no fire can be laid there.
class Puddle : public Component, public IPoolObject, public ErasedWithMap {
public:
    float lifeTime = 15;  // seconds until it begins to dry up
    float growSpeed = 2;  // part of what is missing, a second

    void SetPool(Pool& newPool, const std::vector<Ref<Collider>>&) override { pool = newPool; }
    void OnDie() override;
    void SetDamage(float, Transform*) override {}
    void SetCallback(std::function<void(Vector3)>) override {}

    void SetAge(float seconds) { t = seconds; }
    // In a room it goes for all, with whoever sprayed it.
    bool StaysOnErase() const override;

    void OnEnable() override;
    void Update() override;

private:
    Ref<Pool> pool;
    float t = 0;  // its age in seconds
    bool dying = false;
};

}  // namespace game
