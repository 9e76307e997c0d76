#pragma once

#include <functional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game {

class Pool;

// An object that a pool can hold, mostly a projectile. Functions that make no sense for an object do nothing.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    // Called by the pool after it has made the object. The object must never touch these colliders.
    virtual void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) = 0;
    virtual void OnDie() = 0;  // returns the object to its pool
    virtual void SetDamage(float damage, Transform* source) = 0;
    virtual void SetCallback(std::function<void(Vector3)> callback) = 0;
};

}  // namespace game
