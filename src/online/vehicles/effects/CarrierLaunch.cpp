#include "online/vehicles/effects/CarrierLaunch.h"

#include "engine/base/Clock.h"

namespace game::TarnwickOnline {

void CarrierLaunch::Wake() {
    for (const Ref<Collider>& solid : carrierColliders)
        if (solid) solid->SetEnabled(false);
}

void CarrierLaunch::Start() {
    if (launchOnStart && startingLaunchVehicle) Launch(*startingLaunchVehicle);
}

void CarrierLaunch::Launch(Body& vehicle) {
    if (launched || !launchStart || !launchEnd) return;
    launched = vehicle;
    startTime = Time().Now();
    lastPosition = launchStart->Position();
    vehicle.SetVelocity({});
    vehicle.SetAngularVelocity({});
    vehicle.transform.SetPose(lastPosition, Quaternion::LookRotation(launchEnd->Position() - lastPosition));
    vehicle.SetKinematic(true);
    onLaunching(vehicle);
    onThrottle(0);
    if (launchAudio) launchAudio->PlayDelayed(launchAudioDelay);
}

void CarrierLaunch::PhysicsStep() {
    if (!launched) return;
    const float part = float(Time().Now() - startTime) / launchTime;
    const Vector3 place = Vector3::Lerp(launchStart->Position(), launchEnd->Position(), launchCurve(part));
    launched->MoveTo(place);
    onThrottle(throttleCurve(part));
    if (part > 1) return Release();
    speed = Vector3::Distance(place, lastPosition) / Time().Delta();
    lastPosition = place;
}

// Lets the ship fly on with the speed that it has reached.
void CarrierLaunch::Release() {
    const Ref<Body> vehicle = std::exchange(launched, {});
    vehicle->SetKinematic(false);
    vehicle->SetVelocity(vehicle->transform.Forward() * speed);
    onThrottle(1);
    for (const Ref<Collider>& solid : carrierColliders)
        if (solid) solid->SetEnabled(true);
    onLaunched(*vehicle);
}

}  // namespace game::TarnwickOnline
