#include "scene/BonesStimulator.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

namespace {
constexpr float arm = 0.4f;  // metres from the joint to the points that swing
constexpr float longestStep = 1.0f / 60;
}  // namespace

void BonesStimulator::Weight::Follow(Vector3 rest, float rapidity, float damping, float reach, float time) {
    const float stiffness = Math::Lerp(40, 600, rapidity);
    const float drag = Math::Lerp(2, 40, damping);
    while (time > 0) {
        const float step = std::min(time, longestStep);
        speed += ((rest - position) * stiffness - speed * drag) * step;
        position += speed * step;
        time -= step;
    }
    position = rest + Vector3::ClampLength(position - rest, reach);
}

void BonesStimulator::OnDisable() {
    if (!resting && transform.LocalRotation() == shown) transform.SetLocalRotation(animated);
}

void BonesStimulator::LateUpdate() {
    // If the rotation is not the one that this class left, the animation has written a new one.
    if (resting || (!settings.EnsureRotation && transform.LocalRotation() != shown))
        animated = transform.LocalRotation();
    const Quaternion before = transform.Parent() ? transform.Parent()->Rotation() * shown : shown;
    transform.SetLocalRotation(animated);
    const Vector3 joint = transform.Position();
    // A rotation that looks along the swinging part.
    const Quaternion frame =
        Quaternion::LookRotation(hangs, std::abs(hangs.y) > std::abs(hangs.z) ? Vector3::Forward : Vector3::Up);
    const Quaternion rest = transform.Rotation() * frame;
    const Vector3 way = joint - lastJoint;
    // Starts without swinging if the component was just switched on or the body was moved to another place.
    const bool still = std::exchange(resting, false) || way.Length() > 2;
    const Quaternion turn =
        Quaternion::Slerp(rest * lastRest.Inverse(), Quaternion::Identity, settings.RotationSpaceMuscles);
    const float reach = arm * Math::Lerp(0.6f, 0.1f, settings.MildRotation);
    const float time = std::min(Time().Delta() * settings.MusclesSimulationSpeed, 0.1f);
    const auto swing = [&](Weight& weight, Vector3 direction, float rapidity, float damping) {
        const Vector3 place = joint + rest * direction * arm;
        if (still) weight = {place, {}};
        const Vector3 carried = joint + turn * (weight.position - lastJoint);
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
    const Quaternion wanted = Quaternion::Slerp(rest, swung, amount * settings.MovementMuscles) * frame.Inverse();
    transform.SetRotation(still ? wanted : Quaternion::Slerp(wanted, before, settings.Smoothing * 0.9f));
    shown = transform.LocalRotation();
}

namespace {

// Returns the way from the joint of a bone to the middle of the vertices that it moves.
Vector3 MiddleOf(const Transform& bone, const SkinnedMeshRenderer& body) {
    const auto found = std::ranges::find(body.bones, Ref<Transform>(const_cast<Transform&>(bone)));
    const size_t number = size_t(found - body.bones.begin());
    if (found == body.bones.end() || !body.mesh || number >= body.mesh->bindPoses.size()) return Vector3::Zero;
    Vector3 sum;
    float weight = 0;
    for (size_t v = 0; v < body.mesh->weights.size(); ++v)
        for (int i = 0; i < 4; ++i)
            if (size_t(body.mesh->weights[v].bone[i]) == number) {
                sum += body.mesh->vertices[v] * body.mesh->weights[v].weight[i];
                weight += body.mesh->weights[v].weight[i];
            }
    return weight > 0 ? body.mesh->bindPoses[number].Point(sum / weight) : Vector3::Zero;
}

}  // namespace

void AddBonesStimulators(GameObject& person) {
    const auto* body = person.GetComponentInChildren<SkinnedMeshRenderer>(true);
    for (Transform* bone : person.GetComponentsInChildren<Transform>(true)) {
        const std::string_view name = bone->gameObject.name;
        for (std::string_view loose : {"Tail", "Cape", "Scarf", "Ear", "Hair"}) {
            if (!name.starts_with(loose)) continue;
            auto& stimulator = bone->gameObject.AddComponent<BonesStimulator>();
            const Vector3 middle = body ? MiddleOf(*bone, *body) : Vector3::Zero;
            if (middle.Length() > 0.01f) stimulator.hangs = middle.Normalized();
            break;
        }
    }
}

}  // namespace game
