#pragma once

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"
#include "weapons/IPoolObject.h"

namespace game {

// Water on the ground. It spreads, stays for a while and dries up. Until then no fire can start there.
class Puddle : public Component, public IPoolObject, public ErasedWithMap {
public:
    float lifeTime = 15;  // seconds until the puddle begins to dry up
    float growSpeed = 2;  // part of the remaining way to its full size that it grows in a second

    void SetPool(Pool& newPool, const std::vector<Ref<Collider>>&) override { pool = newPool; }
    void OnDie() override;
    void SetDamage(float, Transform*) override {}
    void SetCallback(std::function<void(Vector3)>) override {}

    void SetAge(float seconds) { t = seconds; }
    // True in a room: there ToolMarks removes the puddles of a player for all.
    bool StaysOnErase() const override;

    void OnEnable() override;
    void Update() override;

private:
    Ref<Pool> pool;
    float t = 0;  // age in seconds
    bool dying = false;
};

}  // namespace game
