#pragma once

#include "online/play/CustomGun.h"
#include "weapons/PortalGunBase.h"

namespace game::TarnwickOnline {

// The portal gun of a player in a room: one portal for each press. All players can use the portals, also after he has
// left.
class WeaponPortalGun : public CustomGun, public PortalGunBase {
public:
    float _fireCooldown = 0.2f;  // seconds

    void OnFireDown() override;

    void Wake() override;

protected:
    Portal* Place(Vector3 point, Quaternion turn, PortalType type) override;
    void Link(Portal& entry, Portal& exit) override;
};

}  // namespace game::TarnwickOnline
