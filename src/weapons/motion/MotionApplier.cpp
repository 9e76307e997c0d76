/*
 * Adds up the subscribed motions, each scaled by its alpha, and writes the sum to the object's
 * local pose. Tick must come before the getters, which read the targets it sets.
 */
#include "weapons/motion/MotionApplier.h"

#include "engine/base/Routine.h"
#include "weapons/motion/Motion.h"

namespace game::Ombrevo::Kestrune {

void MotionApplier::Subscribe(Motion& motion) { motions.push_back(motion); }

void MotionApplier::Start() {
    if (block) StartRoutine(Unblock());
}

Routine MotionApplier::Unblock() {
    co_await EndOfFrame();
    block = false;
}

void MotionApplier::LateUpdate() {
    if (block) return;
    Vector3 location, rotation;
    for (const auto& motion : motions) {
        if (!motion) continue;
        motion->Tick();
        location += motion->GetLocation() * motion->alpha;
        rotation += motion->GetEulerAngles() * motion->alpha;
    }
    // Add builds on the present pose, so something else must set that pose each frame, or the
    // offsets pile up: 0.1 a frame makes 0.3 after three.
    if (applyMode == ApplyMode::Add) {
        location += transform.LocalPosition();
        rotation += transform.LocalEulerAngles();
    }
    transform.SetLocalPose(location, Quaternion::Euler(rotation));
}

}  // namespace game::Ombrevo::Kestrune
