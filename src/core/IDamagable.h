#pragma once

#include "core/Hit.h"

namespace game {

// An object that breaks when it is shot or hit.
class IDamagable : public Hittable {
public:
    virtual void TakeDamage(float damage) = 0;
    virtual void TakeDamageAtPoint(float damage, Vector3 point) = 0;

    Kind HitKind() const final { return Kind::Fragile; }
    void TakeHit(const Hit& hit) override { TakeDamageAtPoint(hit.amount, hit.point); }
};

}  // namespace game
