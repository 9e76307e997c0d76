#pragma once

#include "online/session/bl_Gun.h"

namespace game {

class Laser;
class MuzzleFlash;
class NetGunCallbacks;

namespace TarnwickOnline {

// A gun in a player's hands, as other players see it. Its shots are only seen and heard.
class bl_NetworkGun : public Component {
public:
    Ref<bl_Gun> LocalGun;  // the gun that its player sees in his own hands
    Ref<Transform> LeftHandPosition;
    Ref<game::MuzzleFlash> MuzzleFlash;
    Ref<NetGunCallbacks> _callbacks;  // only of the gravity gun and the tool gun
    Ref<game::Laser> beam;            // the line to what the gun has hit; only of the gravity gun and the tool gun
    Ref<GameObject> stream;           // only of the water gun: its water, from a shot to the end of it

    int GetWeaponID() const { return LocalGun ? LocalGun->GunID : -1; }
    void Fire(Vector3 hitPosition, Vector3 inaccuracity = {}) const;
    void ShowFire() const;  // shows a shot at the muzzle, without anything that flies
    void FireCancell() const;

    void OnDisable() override { FireCancell(); }

private:
    void ShowBullet(Vector3 hitPosition, Vector3 inaccuracity) const;
};

}  // namespace TarnwickOnline

}  // namespace game
