#pragma once

#include "online/session/bl_Gun.h"

namespace game {

class Laser;
class MuzzleFlash;

namespace TarnwickOnline {

// A gun of a player as the others see it in his hands. Its shots are only seen and heard.
class bl_NetworkGun : public Component {
public:
    Ref<bl_Gun> LocalGun;  // the same gun as he sees it himself
    Ref<game::MuzzleFlash> MuzzleFlash;
    Ref<game::Laser> beam;   // of the gravity and the tool gun: to what they hit
    Ref<GameObject> stream;  // of the water gun: from a shot to its end

    void Fire(Vector3 hitPosition) const;
    void FireCancell() const;

    void OnDisable() override { FireCancell(); }
};

}  // namespace TarnwickOnline

}  // namespace game
