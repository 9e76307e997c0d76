#pragma once

#include "engine/base/Transform.h"
#include "engine/math/Vector.h"
#include "engine/render/LineRenderer.h"

namespace game {

// The beam of another player's gravity gun.
class NetLaserBeam : public Component {
public:
    Ref<Transform> _startPoint;  // the muzzle of the gun in the player's hand
    Ref<LineRenderer> _laserRenderer;
    Vector3 EndPoint;
    Vector3 lastEndPoint;  // where the beam ends now, on its way to EndPoint

    bool Active() const { return gameObject.ActiveSelf(); }
    // A beam that is switched on begins at its end point, without a sweep.
    void SetActive(bool on) {
        if (on && !Active()) lastEndPoint = EndPoint;
        gameObject.SetActive(on);
    }

    void LateUpdate() override;
};

}  // namespace game
