#pragma once

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace game {

// The beam of another player's gravity gun.
class NetLaserBeam : public Component {
public:
    Vector3 EndPoint;
    Vector3 lastEndPoint;  // the beam sweeps from here

    bool Active() const { return active; }
    // It begins where it points, without a sweep.
    void SetActive(bool on) {
        if (on && !active) lastEndPoint = EndPoint;
        active = on;
        gameObject.SetActive(on);
    }

private:
    bool active = false;
};

}  // namespace game
