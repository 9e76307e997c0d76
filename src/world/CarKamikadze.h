#pragma once

#include "engine/base/Component.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"

namespace game {

class Bomb;
class CarEnterTrigger;
namespace TarnwickOnline {
class VehicleSeats;
}
namespace Trundor {
class CarController;
}

// A car that the player drives by remote control, until he sets off the bomb in it. Meanwhile a figure stands where he
// was, and he is there again when he gets out.
class CarKamikadze : public Component {
public:
    Ref<GameObject> cameraManModel;  // the figure that stands in for the player
    Ref<Bomb> bomb;

    void Explode();  // only the first call counts
    bool Explodes() const { return explodes; }

    void Wake() override;
    void Update() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    void StandAt(Vector3 place, const CallInfo& info);
    Routine GetOutAndExplode();

    Ref<Trundor::CarController> carController;
    Ref<CarEnterTrigger> carEnterTrigger;
    Ref<Transform> exit;
    bool playerIn = false, explodes = false;
};

// The figure in the place of the player who drives, with his skin. A blast throws it about.
class CameraMan : public Component {
public:
    Ref<TarnwickOnline::VehicleSeats> seats;  // seats of the car; they show and hide the figure
    Vector3 impulseForce;                     // metres a second that push the figure when it appears

    void ApplyImpulse();

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace game
