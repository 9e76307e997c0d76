#pragma once

#include "weapons/Pickup.h"
#include "weapons/WeaponType.h"

namespace game {

// A weapon that lies on the map. Once taken it is gone until the player comes back to life.
class WeaponHolder : public Pickup {
public:
    Ombrevo::Kestrune::WeaponType weaponType = Ombrevo::Kestrune::WeaponType::Handgun;
    Ref<Transform> spritePivot;  // its picture, which turns to who looks at it

    void OnTriggerEnter(Collider& other) override;

protected:
    bool IsInView(const Camera& camera) const override;
    void OnSeen(const Camera& camera) override;

private:
    void Take();
};

}  // namespace game
