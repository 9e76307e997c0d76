#pragma once

#include "online/session/bl_Gun.h"

namespace game {

class Laser;
class MuzzleFlash;
class NetGunCallbacks;

namespace TarnwickOnline {

// A gun of a player as the others see it in his hands. Its shots are only seen and heard.
class bl_NetworkGun : public Component {
public:
    Ref<bl_Gun> LocalGun;  // the same gun as he sees it himself
    Ref<Transform> LeftHandPosition;
    Ref<game::MuzzleFlash> MuzzleFlash;
    Ref<NetGunCallbacks> _callbacks;  // of the gravity and the tool gun
    Ref<game::Laser> beam;            // of the same: to what they hit
    Ref<GameObject> stream;           // of the water gun: from a shot to its end

    int GetWeaponID() const { return LocalGun ? LocalGun->GunID : -1; }
    void Fire(Vector3 hitPosition, Vector3 inaccuracity = {}) const;
    void ShowFire() const;  // at its muzzle, without anything that leaves it
    void FireCancell() const;

    void OnDisable() override { FireCancell(); }

private:
    void ShowBullet(Vector3 hitPosition, Vector3 inaccuracity) const;
};

}  // namespace TarnwickOnline

}  // namespace game
