#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"

namespace game {

class MuzzleFlash;
class TitanTvManSuperPower;

// Shows the effects of a skin's powers on a player's avatar, on all devices of the room.
class OnlineSkinsSuperPowersManager : public Component {
public:
    Ref<GameObject> speedLines;
    Ref<GameObject> speedSound;       // only for others: he hears his own without it
    Ref<GameObject> roviroFx;         // only others see and hear it: it would stand before his own eyes
    Ref<TitanTvManSuperPower> blast;  // strikes on his own device
    Ref<MuzzleFlash> muzzleFlash;     // where a blast met something

    // Called by name, by the player who has the power.
    void ActivateSpeedLines(bool on);
    void ActivateRoviroFx(bool on);
    void EmitMuzzleFlash(Vector3 position);
    static MethodTable Methods();

    static void EmitAt(MuzzleFlash& flash, Vector3 position);

    void Start() override;
};

}  // namespace game
