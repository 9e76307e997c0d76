#include "weapons/online/Movement.h"

#include "core/Authority.h"
#include "engine/base/Clock.h"
#include "engine/physics/CharacterController.h"

namespace game::OmbrevoCOnline::Kestrune {

void Movement::Move() {
    if (DecidesFor(gameObject)) return Ombrevo::Kestrune::Movement::Move();
    controller->SetEnabled(false);
    pose.Step(transform, Time().RealDelta());
    controller->SetEnabled(true);
}

void Movement::Displace(Vector3 way) {
    if (controller->Enabled()) controller->Move(way);
}

}  // namespace game::OmbrevoCOnline::Kestrune
