#include "weapons/hands/IronHandProjectile.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/Character.h"

namespace game {

void IronHandProjectile::Activate(Vector3 target) {
    targetPosition = target;
    previousPosition = transform.Position();
    isActive = true;
    if (projectileFX) projectileFX->Play();
}

void IronHandProjectile::Update() {
    if (!isActive) return;
    const Vector3 from = transform.Position();
    transform.SetPosition(Vector3::MoveTowards(from, targetPosition, moveSpeed * Time().Delta()));
    if (Vector3::Distance(transform.Position(), targetPosition) < 0.1f) Collide();
    previousPosition = transform.Position() - (targetPosition - from).Normalized() * (moveSpeed * UsualFrame);
}

void IronHandProjectile::OnTriggerEnter(Collider& other) {
    if (!isActive || other.IsTrigger() || other.Tag() == "Player" ||
        other.GetComponentInParent<Ombrevo::Kestrune::Character>(true))
        return;
    Collide();
}

void IronHandProjectile::Collide() {
    isActive = false;
    if (explodeFX) {
        explodeFX->gameObject.SetActive(true);
        explodeFX->Play();
    }
    if (sound) sound->PlayOneShot(sound->clip);
    if (projectileFX) projectileFX->gameObject.SetActive(false);
    PushAway();
    StartRoutine(Vanish());
}

Routine IronHandProjectile::Vanish() {
    co_await RealSeconds(2);
    Destroy(gameObject);
}

void IronHandProjectile::PushAway() const {
    const uint32_t layers = Layer::Mask(Layer::Ragdoll, Layer::Enemy, Layer::Allies, Layer::GravyGunObject);
    std::vector<InteractableGravyObject*> pushed;
    for (const Collider* collider : Physics().OverlapSphere(transform.Position(), 0.8f, layers, Triggers::Ignore)) {
        auto* thing = collider->GetComponentInParent<InteractableGravyObject>(true);
        if (!thing || std::ranges::count(pushed, thing)) continue;
        pushed.push_back(thing);
        const Vector3 way = (collider->transform.Position() - previousPosition).Normalized();
        thing->Push(way.WithY(0.5f), 600);
    }
}

}  // namespace game
