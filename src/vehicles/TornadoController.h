#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace game {

// A tornado that the player steers.
class TornadoController : public Component {
public:
    bool NonRemovableFromClearButton = false;  // it belongs to the map
    Ref<Transform> HorizontalCamera;           // whose directions steer it

    void SetControlledByPlayer(bool on) {
        if (Body* body = GetComponent<Body>()) body->SetKinematic(!on);
    }
    void Remove() { Destroy(gameObject); }
};

}  // namespace game
