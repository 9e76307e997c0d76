#include "online/session/bl_WeaponBob.h"

#include <cmath>

#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

static const bl_FirstPersonControllerBase* LegsOf(const Component& weapon) {
    const auto* player = weapon.GetComponentInParent<bl_PlayerReferences>(true);
    return player ? player->firstPersonController.Get() : nullptr;
}

void bl_WeaponBob::Start() {
    midpoint = transform.LocalPosition();
    restAngles = transform.LocalEulerAngles();
}

void bl_WeaponBob::Update() { ChooseMotion(); }

void bl_WeaponBob::PhysicsStep() { Swing(); }

// While the player is in the air or on a seat, the weapon goes on as before.
void bl_WeaponBob::ChooseMotion() {
    const auto* legs = LegsOf(*this);
    if (!legs || legs->State == PlayerState::Jumping || legs->State == PlayerState::InVehicle) return;
    const float speed = legs->Velocity.Length();
    const bool resting = settings.idleBobbingSpeed == 0;
    if (legs->State == PlayerState::Running) {
        bobbingSpeed = resting ? 0 : speed * 0.03f * settings.RunSpeedMultiplier;
        BobbingAmount = settings.RunOscillationAmount;
        lerp = settings.RunLerpSpeed;
        eulerZ = settings.RunEulerZAmount;
        eulerX = settings.RunEulerXAmount;
        return;
    }
    if (speed == 0.1f) return;
    const bool walking = speed > 0.1f;
    bobbingSpeed = resting ? 0 : walking ? speed * 0.06f * settings.WalkSpeedMultiplier : settings.idleBobbingSpeed;
    BobbingAmount = settings.WalkOscillationAmount * (walking ? 1 : 0.1f);
    lerp = settings.WalkLerpSpeed;
    eulerZ = settings.EulerZAmount;
    eulerX = settings.EulerXAmount;
}

void bl_WeaponBob::Swing() {
    const auto* legs = LegsOf(*this);
    if (!legs) return;
    const auto shaped = [](float wave, const Curve& curve) { return 2 * Math::Clamp01(curve((wave + 1) / 2)) - 1; };
    waveslice = shaped(std::sin(2 * timer), settings.pitchCurve);
    waveslice2 = shaped(std::sin(timer), settings.rollCurve);
    timer += bobbingSpeed * (Time().Delta() / UsualPhysicsStep);
    if (timer > 2 * Pi) timer -= 2 * Pi;

    const float time = Time().Delta(), reach = Intensitity * BobbingAmount;
    const float rise = waveslice * reach * (settings.pitchTowardUp ? 1 : -1);
    Vector3 target = midpoint;
    Quaternion turn = Quaternion::Identity;
    float follow = 12 * time;
    if (waveslice != 0 && legs->isGrounded && legs->State != PlayerState::InVehicle) {
        const bool steps = legs->Velocity.Length() > 0.1f && legs->State != PlayerState::Idle;
        target += Vector3(steps ? reach * waveslice2 : 0, rise, 0);
        follow = steps ? time * lerp : 10 * time;
        if (steps)
            turn =
                Quaternion::Euler(restAngles + Vector3(waveslice * eulerX, 0, waveslice2 * eulerZ) * rotationIntensity);
    }
    transform.SetLocalRotation(Quaternion::Slerp(transform.LocalRotation(), turn, follow));
    transform.SetLocalPosition(Vector3::Lerp(transform.LocalPosition(), target, Math::Clamp01(time * lerp)));
}

}  // namespace game::TarnwickOnline
