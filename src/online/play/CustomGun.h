#pragma once

#include <optional>

#include "engine/math/Geometry.h"
#include "online/session/bl_Gun.h"

namespace game::TarnwickOnline {

// A hand tool of a player in a room. Only his own device runs it, but its effects on objects reach all devices.
class CustomGun : public bl_CustomGunBase {
public:
    void Initialitate(bl_Gun& gun) override { _myGun = gun; }
    void OnFire() override {}
    void OnFireUp() override { pressed = false; }
    void TPFire(bl_NetworkGun&, const ValueTable&) override {}

protected:
    enum class Trigger { OncePerPress, WhileHeld };
    // Whether the tool goes off now. Ask it in OnFireDown, which is called in each frame while the trigger is held. The
    // answer is true at most as often as assets/weapons/Inventory.json says for this tool, or once in `pause` seconds.
    bool IsShotDue(Trigger trigger, std::optional<double> pause = {});

    static Ray View();  // along the player's view; straight down from the origin while he has no camera
    // Shows the shot, with its sound, to the player and to the others.
    void ShowShot(GunType type, Vector3 target) const;

    // Lets the others see something stream out of the tool from now on, or no longer.
    static void ShowStream(bool on);

    Ref<bl_Gun> _myGun;

private:
    bool pressed = false;
    double nextShot = 0;  // game time
};

}  // namespace game::TarnwickOnline
