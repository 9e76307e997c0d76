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

// A car that the player drives from afar, until he sets off the bomb in it. Meanwhile he stands where he was, and there
// he is again when he gets out.
class CarKamikadze : public Component {
public:
    Ref<GameObject> cameraManModel;  // stands in for him
    Ref<Bomb> bomb;

    void Explode();  // once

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

// The figure that stands at the place of the player who drives, in what he wears. A blast throws it about.
class CameraMan : public Component {
public:
    Ref<TarnwickOnline::VehicleSeats> seats;  // of the car, which show it
    Vector3 impulseForce;                     // metres a second, when it is shown

    void ApplyImpulse();

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace game
