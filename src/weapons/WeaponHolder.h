#pragma once

#include "weapons/Pickup.h"
#include "weapons/WeaponType.h"

namespace game {

// A weapon that lies on the map. Once the player has taken it, it is gone until he respawns.
class WeaponHolder : public Pickup {
public:
    Ombrevo::Kestrune::WeaponType weaponType = Ombrevo::Kestrune::WeaponType::Handgun;
    Ref<Transform> spritePivot;  // picture of the weapon, which always faces the player

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

protected:
    bool IsInView(const Camera& camera) const override;
    void OnSeen(const Camera& camera) override;

private:
    void Take();

    bool flownInto = false;  // by the free camera: the player takes the weapon if he ends the flight there
};

}  // namespace game
