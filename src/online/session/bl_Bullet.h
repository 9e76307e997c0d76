#pragma once

#include "engine/physics/RaycastHit.h"
#include "online/session/bl_ProjectileBase.h"

namespace game::TarnwickOnline {

// A bullet of a player in a room. It flies, falls, and leaves blood or a hole where it strikes. The copies on other
// devices do no harm.
class bl_Bullet : public bl_ProjectileBase {
public:
    Ref<GameObject> Trail;  // the part that is seen in flight

    void InitProjectile(const BulletData& data) override;

    void PhysicsStep() override;

protected:
    virtual void OnHit(const RaycastHit& hit);
    void Disable();

    BulletData bulletData;

private:
    RaycastHit FirstHit() const;
    void Push(const RaycastHit& hit) const;
    void Strike(const RaycastHit& hit) const;

    uint32_t bulletMask = 0;
    Vector3 velocity, gravity;        // metres a second; metres a second squared
    Vector3 newPos, oldPos;           // place now; place up to which its way was tested
    float totalTraveledDistance = 0;  // metres
    int fixedFrame = 0;
};

}  // namespace game::TarnwickOnline
