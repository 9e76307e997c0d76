#include "weapons/hands/LightningBallProjectile.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"
#include "world/MapBarrier.h"

namespace game {

void LightningBallProjectile::Activate(Vector3 forward) {
    startTime = Time().RealNow();
    Tweens::Kill(transform);
    transform.SetForward(forward);
    if (!fx) return;
    fx->gameObject.SetActive(true);
    fx->Play();
}

void LightningBallProjectile::Start() {
    rb = GetComponent<Body>();
    if (rb) {
        rb->SetKinematic(!usePhysics);
        rb->SetUsesGravity(false);
        rb->SetFrozenAxes(Freeze::Rotation);
    }
    targetRotation = transform.Rotation();
    changeDirectionInterval = Random().Range(changeDirectionMinInterval, changeDirectionMaxInterval);
    avoidDir = Random().Range(0.0f, 1.0f) > 0.5f ? 1.0f : -1.0f;
    defaultYPos = transform.Position().y;
}

bool LightningBallProjectile::IsStarting() const { return Time().RealNow() - startTime <= scaleTime; }

bool LightningBallProjectile::IsWayClear() const {
    const Vector3 here = transform.Position();
    return !FindWall(here, here + transform.Forward() * avoidanceCheckDistance);
}

void LightningBallProjectile::Wander() {
    timer += Time().Delta();
    if (timer < changeDirectionInterval) return;
    timer = 0;
    changeDirectionInterval = Random().Range(changeDirectionMinInterval, changeDirectionMaxInterval);
    const float turn = Random().Range(-maxAngleOffset, maxAngleOffset);
    targetRotation = Quaternion::Euler(0, transform.EulerAngles().y + turn, 0);
}

void LightningBallProjectile::TurnBy(float degrees) {
    transform.SetRotation(Quaternion::RotateTowards(transform.Rotation(), targetRotation, degrees));
}

void LightningBallProjectile::Update() {
    if (Time().RealNow() - startTime > lifeTime) Remove();
    Wander();
    const float step = rotationSpeed * Time().Delta();
    const bool clear = IsWayClear();
    if (!clear) {
        targetRotation = Quaternion::Euler(0, transform.EulerAngles().y + avoidDir * avoidanceAngle, 0);
        TurnBy(5 * step);
    }
    if (!usePhysics && (clear || IsStarting()))
        transform.SetPosition(transform.Position() + transform.Forward().WithY(0) * (speed * Time().Delta()));
    TurnBy(step);
    Zap();
}

void LightningBallProjectile::PhysicsStep() {
    if (!usePhysics || !rb) return;
    const float drive = speedPhysics * (IsStarting() ? 2 : 1);
    rb->SetVelocity(Vector3::Zero);
    rb->AddForce(transform.Forward().WithY(0) * (drive * UsualPhysicsStep), ForceMode::Impulse);
    transform.SetPosition(transform.Position().WithY(defaultYPos));
}

void LightningBallProjectile::Zap() {
    if (Time().RealNow() - waitAttackStart <= waitAttack) return;
    waitAttackStart = Time().RealNow();
    const uint32_t layers = Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Ragdoll);
    Hit shock{.amount = float(damage), .with = gameObject};
    if (LocalPlayer* player = LocalPlayer::Instance()) shock.by = player->TargetTransform();
    std::vector<CombatActorBase*> targets;
    for (const Collider* reached : Physics().OverlapSphere(transform.Position(), 2.2f, layers, Triggers::Ignore)) {
        const bool limb = reached->Layer() == Layer::Ragdoll;
        if (!limb && reached->Tag() == "Buildings") continue;
        auto* actor =
            limb ? reached->GetComponentInParent<CombatActorBase>() : reached->GetComponent<CombatActorBase>();
        if (!actor || !actor->health || std::ranges::count(targets, actor)) continue;
        targets.push_back(actor);
        const Vector3 place = reached->ClosestPoint(transform.Position());
        actor->health->TakeHit(shock);
        if (hitFx) Instantiate(*hitFx, place, Quaternion::Identity).SetActive(true);
        if (hitSound) hitSound->PlayOneShot(hitSound->clip);
    }
}

}  // namespace game
