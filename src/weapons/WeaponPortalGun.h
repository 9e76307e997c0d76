#pragma once

#include "weapons/PortalGunBase.h"
#include "weapons/Weapon.h"

namespace game {

// The portal gun of the player who plays alone.
class WeaponPortalGun : public Ombrevo::Kestrune::Weapon, public PortalGunBase {
public:
    Ref<GameObject> portalPrefab;

    void Wake() override;
    void Fire(float spreadMultiplier = 1) override;

protected:
    Portal* Place(Vector3 point, Quaternion turn, PortalType type) override;
    void Link(Portal& entry, Portal& exit) override;
};

}  // namespace game
