#include "vehicles/tank/TankKit.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"

namespace game::TankKit {

// --- Driving ---

void Tank::Wake() { rb = Ref<Body>(GetComponent<Body>()); }

void Tank::Start() {
    if (rb) rb->SetCenterOfMass(centerOfMass);
}

void Tank::Update() {
    Roll(rightTracksMat, rightTrack);
    Roll(leftTracksMat, leftTrack);
    if (engineSound) engineSound->pitch = currentSpeed / topSpeed * 2 + 1;
}

void Tank::Roll(const MaterialRef& material, const Track& track) {
    if (material && track.wheelsCollider.size() >= 2 && track.wheelsCollider[1])
        material->textureOffset = {1, track.wheelsCollider[1]->Rpm() * Time().Delta()};
}

// The copy of another player's tank is only moved, and its wheels don't touch the ground: its speed is taken from its
// places.
void Tank::RollCopy() {
    const Vector3 place = transform.Position();
    if (rb && rb->IsKinematic()) {
        const float now = Vector3::Distance(place, lastPlace) / Time().Delta() * 3.6f;
        currentSpeed = Math::Lerp(currentSpeed, std::min(now, topSpeed), 0.1f);
    }
    rolled = rb && rb->IsKinematic() ? rolled + Vector3::Dot(place - lastPlace, transform.Forward()) : 0;
    lastPlace = place;
}

void Tank::PhysicsStep() {
    RollCopy();
    for (const Track* track : {&leftTrack, &rightTrack})
        for (size_t i = 0; i < track->wheelsCollider.size(); ++i) {
            if (!track->wheelsCollider[i]) continue;
            const Pose pose = track->wheelsCollider[i]->GetPose();
            if (i < track->wheelsTransform.size() && track->wheelsTransform[i])
                track->wheelsTransform[i]->SetPose(
                    pose.position,
                    pose.rotation * Quaternion::AngleAxis(rolled / track->wheelsCollider[i]->radius * RadiansToDegrees,
                                                          Vector3::Right));
            if (i < track->wheelsBones.size() && track->wheelsBones[i])
                track->wheelsBones[i]->SetPosition(pose.position);
        }
    m_horizontalInput = m_verticalInput = 0;
    if (controlVehicle) ReadInput();
    if (!rb || rb->IsKinematic()) return;

    currentSpeed = rb->Velocity().Length() * 3.6f;
    const bool driven = IsDriven();
    // The tank tilts as the ground does, and turns as the driver wants.
    constexpr float pull = 0.4f;  // radians a second by which the tank turns to the side of a broken track
    const float aside = pull * m_verticalInput * float(leftTrack.enable - rightTrack.enable);
    if (driven) rb->SetAngularVelocity(rb->AngularVelocity().WithY(m_horizontalInput + aside));
    for (const Track* track : {&leftTrack, &rightTrack})
        Drive(*track, driven ? motorForce * m_verticalInput : 0, driven ? 0 : maxBrakeTorque);
}

void Tank::Drive(const Track& track, float torque, float brake) const {
    for (const Ref<engine::Wheel>& wheel : track.wheelsCollider) {
        if (!wheel) continue;
        wheel->motorTorque = track.enable && currentSpeed < topSpeed ? torque : 0;
        // A broken track holds less than the other one pulls, so that the tank still gets along.
        wheel->brakeTorque = track.enable ? brake : std::max(brake, motorForce * 0.75f);
    }
}

// --- The gun ---

void Gun::Start() {
    currentBullets = maxBulletsPerMag;
    fireTimer = fireRate;
    rb = Ref<Body>(GetComponentInParent<Body>(true));
    if (recoilBarrelTransform) barrelRest = recoilBarrelTransform->LocalPosition();
}

void Gun::Update() {
    if (gunsActive && fireTimer < fireRate) fireTimer += Time().Delta();
}

void Gun::PhysicsStep() {
    if (!recoilBarrelTransform) return;
    const float seconds = Time().Delta();
    positionRecoil = Vector3::Lerp(positionRecoil, {}, barrelReturnSpeed * seconds);
    recoilBarrelTransform->SetLocalPosition(
        Vector3::Lerp(recoilBarrelTransform->LocalPosition(), barrelRest - positionRecoil, kickBackSpeed * seconds));
}

GameObject* Gun::FireShell(bool recoils) {
    positionRecoil += kickBackRecoilBarrel;
    GameObject* made = nullptr;
    if (ShellPrefab && ejectPoint) {
        const auto spread = [](float most) { return Random().Range(-most, most); };
        ejectPoint->SetLocalEulerAngles({spread(randomRotation.x), spread(randomRotation.y), spread(randomRotation.z)});
        made = &Instantiate(*ShellPrefab, ejectPoint->Position(), ejectPoint->Rotation());
        if (auto* shell = made->GetComponent<Shell>()) {
            shell->hitDestroyTime = 10;
            shell->hitPrefab = hitPrefab;
        }
        if (auto* body = made->GetComponent<Body>())
            body->AddForce(ejectPoint->Forward() * shellVelocity, ForceMode::Impulse);
    } else {
        Log::Warning("Please attribute a shell prefab !");
    }
    if (muzzleFlash) muzzleFlash->Play();
    if (barrelSource) {
        barrelSource->pitch = Random().Range(minPitch, maxPitch);
        barrelSource->PlayOneShot(shotSound);
    }
    if (recoils && rb && recoilPosition)
        rb->AddForceAt(recoilPosition->Forward() * recoilForce, recoilPosition->Position(), ForceMode::Impulse);
    return made;
}

void Shell::OnCollisionEnter(const Collision&) {
    if (std::exchange(landed, true)) return;
    if (hitPrefab) {
        GameObject& blast =
            Instantiate(*hitPrefab, transform.Position(), Quaternion::FromToRotation(Vector3::Up, transform.Forward()));
        Destroy(blast, float(hitDestroyTime));
    }
    Destroy(gameObject);
}

// --- The turret ---

void Turret::Start() { lookPosTransform = GameObject::Create("LookPos").GetTransform(); }

void Turret::PhysicsStep() {
    if (!turretActive || !cam) return;
    LookPos();
    RotateBase();
    if (tiltsBarrel) RotateBarrel();
}

void Turret::LookPos() {
    lookPos = cam->Position() + cam->Forward() * float(lookPosMaxDistance);
    if (lookPosTransform) lookPosTransform->SetPosition(lookPos);
}

// Returns the rotation from straight ahead towards a direction, by `limit` degrees at most.
static Quaternion Towards(Vector3 direction, float limit) {
    const Quaternion wanted = Quaternion::LookRotation(direction);
    return direction.SqrLength() > 0 ? Quaternion::RotateTowards({}, wanted, limit) : Quaternion();
}

void Turret::Turn(Transform& part, Quaternion target) const {
    part.SetLocalRotation(Quaternion::RotateTowards(part.LocalRotation(), target, turnRate * Time().Delta()));
}

void Turret::RotateBase() {
    if (!baseTurret) return;
    const Vector3 way = transform.InverseTransformPoint(lookPos).WithY(0);
    const float limit = !limitRotation ? 180 : way.x >= 0 ? rightLimit : leftLimit;
    Turn(*baseTurret, turretActive ? Towards(way, limit) : Quaternion::Euler(initialBaseRotation));
}

void Turret::RotateBarrel() {
    if (!baseTurret || !barrelTurret) return;
    const Vector3 point = baseTurret->InverseTransformPoint(lookPos);
    const Quaternion target = Towards({0, point.y, std::max(point.z, 0.01f)}, point.y > 0 ? upLimit : downLimit);
    Turn(*barrelTurret, turretActive ? target : Quaternion::Euler(initialBarrelRotation));
}

// --- Wheels and tracks ---

void AntiStuck::Wake() {
    _wheelCollider = Ref<engine::Wheel>(GetComponent<engine::Wheel>());
    if (_wheelCollider) orgRadius = _wheelCollider->radius;
    vehicle = Ref<Body>(GetComponentInParent<Body>(true));
}

// Returns by how many metres something reaches into the wheel, as if it had its usual size. A wheel that was measured
// as it has grown would grow without end beside a tree, and throw the tank into the air.
float AntiStuck::Penetration() const {
    const Vector3 up = transform.Up(), right = transform.Right(), aside = wheelModel->Right() * (wheelWidth / 2);
    const Quaternion steer = Quaternion::AngleAxis(_wheelCollider->steerAngle, up);
    float deepest = 0;
    for (int i = 0; i <= raysNumber; ++i) {
        const float angle = (180 - raysMaxAngle) / 2 + raysMaxAngle / float(raysNumber) * float(i);
        const Vector3 way = steer * (Quaternion::AngleAxis(angle, right) * up);
        for (const Vector3 from : {Vector3(), aside, -aside}) {
            const RaycastHit hit =
                Physics().Raycast({wheelModel->Position() + from, way}, orgRadius, QueryLayers, Triggers::Ignore);
            if (hit && !(vehicle && hit.Object().GetTransform().IsChildOf(vehicle->transform)))
                deepest = std::max(deepest, orgRadius - hit.distance);
        }
    }
    return deepest;
}

void AntiStuck::Update() {
    if (!enable || !_wheelCollider || !wheelModel) return;
    float& radius = _wheelCollider->radius;
    radius += (Penetration() + orgRadius - radius) * Math::Clamp01(Time().Delta() * correctionSpeed);
}

GameObject* TrackBreaker::damage(Tracks track, Vector3 position, Quaternion rotation, float explosionForce,
                                 Vector3 explosionPosition) {
    const bool left = track == Tracks::leftTrack;
    if (const auto& looks = left ? leftTrack : rightTrack) looks->SetActive(false);
    if (controller) (left ? controller->leftTrack : controller->rightTrack).enable = false;
    if (rb) rb->AddForceAt(Vector3::One * explosionForce, explosionPosition, ForceMode::Impulse);
    return destroyTrack ? &Instantiate(*destroyTrack, position, rotation) : nullptr;
}

}  // namespace game::TankKit
