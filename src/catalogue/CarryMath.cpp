#include "catalogue/CarryMath.h"

#include "catalogue/InteractableGravyObject.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game::CarryMath {

float Haste() { return Time().PhysicsStep() / UsualPhysicsStep / std::max(Time().Scale(), 0.001f); }

Vector3 CarryVelocity(Vector3 way, float gain) {
    // The body never overshoots within one step.
    return way * std::min(gain * UsualPhysicsStep * Haste(), 1 / Time().PhysicsStep());
}

float ThrowMultiplier(const InteractableGravyObject& object, float totalMass, float least) {
    struct Rule {
        float divisor, cap;
    };
    const Rule rule = object.Tag() == "Vehicles" ? Rule{10000, 800}
                      : object.Tag() == "Car"    ? Rule{1200, 80}
                      : object.qelRagdoll        ? Rule{200, 1}
                                                 : Rule{200, 15};
    return Math::Lerp(least, rule.cap, totalMass / rule.divisor);
}

std::vector<Vector3> BeamArc(Vector3 start, Vector3 forward, Vector3 end, float spacing) {
    const int count = Math::RoundToInt(Vector3::Distance(start, end) / spacing);
    std::vector<Vector3> points{start};
    for (int i = 1; i < count; ++i)
        points.push_back(Vector3::Lerp(start + forward * (spacing * float(i)), end, float(i) / float(count)));
    return points;
}

}  // namespace game::CarryMath
