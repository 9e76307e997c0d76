#pragma once

#include "engine/math/Vector.h"

namespace game {

// A thing that shots and blows can break.
class IDamagable {
public:
    virtual ~IDamagable() = default;
    virtual void TakeDamage(float damage) = 0;
    virtual void TakeDamageAtPoint(float damage, Vector3 point) = 0;
};

}  // namespace game
