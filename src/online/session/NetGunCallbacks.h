#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/math/Vector.h"

namespace game {

// Tells the game's own guns that their shot is to be shown on this device.
class NetGunCallbacks : public Component {
public:
    Event<Vector3> OnFire;  // raised with the place that the shot has hit
    void Callback_OnFire(Vector3 hitPosition) { OnFire(hitPosition); }
};

}  // namespace game
