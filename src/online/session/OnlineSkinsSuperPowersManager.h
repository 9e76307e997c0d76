#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"

namespace game {

// Shows the effects of a skin's powers on a player's avatar, on all devices of the room.
class OnlineSkinsSuperPowersManager : public Component {
public:
    Ref<GameObject> speedLines;
    Ref<GameObject> roviroFx;  // only others see it: it would stand before his own eyes

    // Called by name, by the player who has the power.
    void ActivateSpeedLines(bool on);
    void ActivateRoviroFx(bool on);
    static MethodTable Methods();

    void Start() override;
};

}  // namespace game
