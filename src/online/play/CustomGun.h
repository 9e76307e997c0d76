#pragma once

#include <optional>

#include "engine/math/Geometry.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// A hand tool of a player in a room. He alone uses it; what it does to things it does for all.
class CustomGun : public bl_CustomGunBase {
public:
    void Initialitate(bl_Gun& gun) override { _myGun = gun; }
    void OnFire() override {}
    void OnFireUp() override { pressed = false; }
    void TPFire(bl_NetworkGun&, const ValueTable&) override {}

protected:
    enum class Trigger { OncePerPress, WhileHeld };
    // Whether it goes off now, as OnFireDown comes in each frame. At most as often as its line in
    // assets/weapons/Inventory.json says, or after a pause of its own (seconds).
    bool IsShotDue(Trigger trigger, std::optional<double> pause = {});

    static Ray View();  // along his eyes; straight down from nowhere while he has none
    // He and the others see and hear it go off.
    void ShowShot(GunType type, Vector3 target) const;

    // The others see something leave it from now on, or no longer.
    static void ShowStream(bool on);

    Ref<bl_Gun> _myGun;

private:
    bool pressed = false;
    double nextShot = 0;  // game time
};

}  // namespace game::TarnwickOnline
