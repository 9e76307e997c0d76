#pragma once

#include <functional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game {

class Pool;

// What a pool holds: mostly projectiles. An operation that makes no sense for one does nothing.
class IPoolObject {
public:
    virtual ~IPoolObject() = default;
    // The pool introduces itself, and the colliders that the object must never touch.
    virtual void SetPool(Pool& pool, const std::vector<Ref<Collider>>& ignoreCollisionWith) = 0;
    virtual void OnDie() = 0;  // it is spent and goes back
    virtual void SetDamage(float damage, Transform* source) = 0;
    virtual void SetCallback(std::function<void(Vector3)> callback) = 0;
};

}  // namespace game
