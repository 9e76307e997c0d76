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
    Ref<GameObject> speedSound;       // for other players only: the player hears his own power without it
    Ref<GameObject> roviroFx;         // for other players only: it would stand before the player's own eyes
    Ref<TitanTvManSuperPower> blast;  // does harm only on the player's own device
    Ref<MuzzleFlash> muzzleFlash;     // shown where a blast has met something

    // Called by name, from the device of the player who has the power.
    void ActivateSpeedLines(bool on);
    void ActivateRoviroFx(bool on);
    void EmitMuzzleFlash(Vector3 position);
    static MethodTable Methods();

    static void EmitAt(MuzzleFlash& flash, Vector3 position);

    void Start() override;
};

}  // namespace game
