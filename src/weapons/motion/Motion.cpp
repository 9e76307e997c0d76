/*
 * Connects a motion to its MotionApplier and turns targets into smooth movement with two springs.
 * A subclass sets targets and settings in Tick; the getters then advance the springs.
 */
#include "weapons/motion/Motion.h"

#include "engine/base/Routine.h"
#include "weapons/motion/MotionApplier.h"

namespace game::Ombrevo::Kestrune {

void Motion::Wake() {
    if (!motionApplier) motionApplier = GetComponent<MotionApplier>();
}

void Motion::Start() {
    if (motionApplier) StartRoutine(SubscribeWhenReady());
}

// The applier is checked again after each wait, as the reference may have become empty by then.
Routine Motion::SubscribeWhenReady() {
    while (motionApplier && motionApplier->block) co_await NextFrame();
    if (motionApplier) motionApplier->Subscribe(*this);
}

Vector3 Motion::GetLocation() { return settings ? springLocation.Evaluate(settings->location) : Vector3::Zero; }

Vector3 Motion::GetEulerAngles() { return settings ? springRotation.Evaluate(settings->rotation) : Vector3::Zero; }

void Motion::SetTargets(Vector3 location, Vector3 rotation) {
    springLocation.UpdateEndValue(location);
    springRotation.UpdateEndValue(rotation);
}

// The curves' own multipliers are not applied here; a caller that wants them passes them in the
// factors.
void Motion::Play(const ACurves& curves, float time, float locationFactor, float rotationFactor) {
    settings = {curves.locationSpring, curves.rotationSpring};
    SetTargets(AnimationCurveUtilities::EvaluateCurves(curves.locationCurves, time) * locationFactor,
               AnimationCurveUtilities::EvaluateCurves(curves.rotationCurves, time) * rotationFactor);
}

}  // namespace game::Ombrevo::Kestrune
