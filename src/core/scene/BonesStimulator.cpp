/*
 * Makes loose parts such as tails and hair swing behind the animation. In each frame LateUpdate
 * takes the animated pose as the rest, lets two spring-driven points near the joint, one ahead and
 * one above, follow it, and turns the bone towards them. The last joint, rest and shown rotation
 * carry over to the next frame. AddBonesStimulators puts the component on bones by the beginning
 * of their names.
 */
#include "core/scene/BonesStimulator.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"

namespace game {

namespace {
constexpr float arm = 0.4f;  // metres from the joint to the points that swing
constexpr float longestStep = 1.0f / 60;
}  // namespace

void BonesStimulator::Weight::Follow(Vector3 rest, float rapidity, float damping, float reach, float time) {
    const float stiffness = Math::Lerp(40, 600, rapidity);
    const float drag = Math::Lerp(2, 40, damping);
    // Short steps keep the stiff spring from overshooting at low frame rates: 0.04 s is split into
    // two steps of 1/60 and a remainder of about 0.0067.
    while (time > 0) {
        const float step = std::min(time, longestStep);
        speed += ((rest - position) * stiffness - speed * drag) * step;
        position += speed * step;
        time -= step;
    }
    position = rest + Vector3::ClampLength(position - rest, reach);
}

void BonesStimulator::LateUpdate() {
    // What the animation has written since the last frame is where the bone belongs.
    if (resting || (!settings.EnsureRotation && transform.LocalRotation() != shown))
        animated = transform.LocalRotation();
    const Quaternion before = transform.Parent() ? transform.Parent()->Rotation() * shown : shown;
    // Undoes last frame's swing, so joint and rest are measured from the animated pose and the
    // swing does not build upon itself.
    transform.SetLocalRotation(animated);
    const Vector3 joint = transform.Position();
    const Quaternion rest = transform.Rotation();
    const Vector3 way = joint - lastJoint;
    // One that was just switched on, or whose body was put elsewhere, hangs still.
    const bool still = std::exchange(resting, false) || way.Length() > 2;
    const Quaternion turn =
        Quaternion::Slerp(rest * lastRest.Inverse(), Quaternion::Identity, settings.RotationSpaceMuscles);
    // MildRotation from 0 to 1 gives a reach of 0.24 down to 0.04. That stays below arm, so a
    // point cannot come to lie on the joint and leave no direction.
    const float reach = arm * Math::Lerp(0.6f, 0.1f, settings.MildRotation);
    const float time = std::min(Time().Delta() * settings.MusclesSimulationSpeed, 0.1f);
    const auto swing = [&](Weight& weight, Vector3 direction, float rapidity, float damping) {
        const Vector3 place = joint + rest * direction * arm;
        if (still) weight = {place, {}};
        const Vector3 carried = joint + turn * (weight.position - lastJoint);
        // At 0 the point moves along with the joint; at 1 it stays where it was in the world and
        // lags behind.
        weight.position = Vector3::Lerp(carried, weight.position, settings.MotionInfluence);
        weight.Follow(place, rapidity, damping, reach, time);
        return weight.position - joint;
    };
    const Vector3 forward = swing(ahead, Vector3::Forward, settings.MusclesRapidity, settings.Damping);
    const Vector3 up = swing(above, Vector3::Up, settings.RotationsRapidity,
                             settings.RotationsDamping * (1 - settings.RotationsSwinginess));
    lastJoint = joint;
    lastRest = rest;
    const Quaternion swung = Quaternion::LookRotation(forward, settings.UseEulerRotation ? rest * Vector3::Up : up);
    const float amount =
        settings.MusclesBlend.Keys().empty() ? StimulatorAmount : settings.MusclesBlend(StimulatorAmount);
    const Quaternion wanted = Quaternion::Slerp(rest, swung, amount * settings.MovementMuscles);
    transform.SetRotation(still ? wanted : Quaternion::Slerp(wanted, before, settings.Smoothing * 0.9f));
    // The next frame compares with this to tell whether the animation has written the bone.
    shown = transform.LocalRotation();
}

void AddBonesStimulators(GameObject& person) {
    for (Transform* bone : person.GetComponentsInChildren<Transform>(true)) {
        const std::string_view name = bone->gameObject.name;
        for (std::string_view loose : {"Tail", "Cape", "Scarf", "Ear", "Hair"})
            if (name.starts_with(loose)) {
                bone->gameObject.AddComponent<BonesStimulator>();
                break;
            }
    }
}

}  // namespace game
