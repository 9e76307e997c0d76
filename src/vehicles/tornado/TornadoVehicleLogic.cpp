#include "vehicles/tornado/TornadoVehicleLogic.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/tornado/TornadoActivator.h"
#include "world/BuildingComponent.h"

namespace game {

bool TornadoVehicleLogic::Blows() const { return _tornadoActivator && _tornadoActivator->Activated; }

bool TornadoVehicleLogic::IsMovable(const Collider& collider) {
    return Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Ragdoll, Layer::Character) >> collider.Layer() & 1;
}

// Returns the body to carry; null if another device of the room moves it. An actor without a ragdoll is carried as a
// whole.
Body* TornadoVehicleLogic::BodyOf(Collider& collider) {
    auto* body = collider.GetComponentInParent<Body>(true);
    const auto* actor = body ? body->GetComponentInParent<CombatActorBase>(true) : nullptr;
    if (actor && !actor->Ragdoll()) body = actor->GetComponent<Body>();
    return body && MovesHere(body->gameObject) ? body : nullptr;
}

void TornadoVehicleLogic::Take(Body& body) {
    if (targetHeights.try_emplace(Ref<Body>(body), Random().Range(lowest, highest)).second) PassThrough(body, true);
    targetsReachedMinDistance.try_emplace(Ref<Body>(body), false);
}

void TornadoVehicleLogic::PassThrough(Body& body, bool on) const {
    const auto* own = GetComponentInParent<Body>(true);
    if (!own || own == &body) return;
    for (Collider* ours : own->GetComponentsInChildren<Collider>())
        for (Collider* theirs : body.GetComponentsInChildren<Collider>())
            if (!ours->IsTrigger()) Physics().IgnoreCollision(*ours, *theirs, on);
}

void TornadoVehicleLogic::OnTriggerEnter(Collider& other) {
    if (!Blows() || !IsMovable(other) || !other.GetComponentInParent<InteractableGravyObject>(true)) return;
    Body* body = BodyOf(other);
    if (!body) return;
    if (auto* actor = body->GetComponentInParent<CombatActorBase>(true)) OnGrabbedActor(*actor);
    Take(*body);
}

void TornadoVehicleLogic::OnTriggerStay(Collider& other) {
    if (!Blows() || !IsMovable(other) || !other.GetComponentInParent<InteractableGravyObject>(true)) return;
    Body* body = BodyOf(other);
    if (!body) return;
    Take(*body);
    ApplyForce(*body);
}

// Tears loose what has come near the axis.
void TornadoVehicleLogic::PhysicsStep() {
    pulled.clear();
    for (const auto& [body, near] : std::unordered_map(targetsReachedMinDistance)) {
        if (!body || near || (body->transform.Position() - transform.Position()).WithY(0).Length() > minDistance)
            continue;
        targetsReachedMinDistance[body] = true;
        auto* thing = body->GetComponentInParent<InteractableGravyObject>(true);
        if (thing && thing->fanable && !thing->buildingComponent && thing->HasRagdoll()) {
            thing->Grab(false);
            thing->ActivatRagdoll();
        }
        if (auto* target = body->GetComponentInParent<ITornadoTarget>(true)) {
            target->SetControlledByTornado(true);
            body->SetKinematic(false);
        }
    }
}

void TornadoVehicleLogic::ApplyForce(Body& body) {
    const Ref<Body> key(body);
    if (!targetsReachedMinDistance[key] || !pulled.insert(key).second) return;
    const float height = targetHeights.try_emplace(key, Random().Range(lowest, highest)).first->second;
    if (auto* target = body.GetComponentInParent<ITornadoTarget>(true)) target->SetControlledByTornado(true);
    body.SetKinematic(false);
    const Vector3 inwards = (transform.Position() - body.Position()).WithY(0).Normalized();
    body.AddForce(inwards * centerPull + Vector3::Cross(Vector3::Up, inwards) * spinSpeed +
                      Vector3::Up * ((height - body.Position().y) * verticalStrength),
                  ForceMode::Acceleration);
    body.SetFrozenAxes(body.FrozenAxes() & ~Freeze::Rotation);
    if (body.gameObject.Layer() == Layer::Ragdoll) return;
    const auto part = [] { return Random().Range(-1.0f, 1.0f); };
    body.AddTorque(Vector3(part(), part(), part()) * _torqueStrength);
}

// --- Letting go ---

void TornadoVehicleLogic::OnTriggerExit(Collider& other) {
    if (Blows()) FinishInteraction(other);
}

void TornadoVehicleLogic::FinishInteraction(Collider& collider) {
    auto* body = collider.GetComponentInParent<Body>(true);
    if (!body) return;
    body->SetUsesGravity(true);
    if (auto* actor = body->GetComponentInParent<CombatActorBase>(true)) {
        if (!actor->Ragdoll()) {
            if (collider.Layer() == Layer::Ragdoll) return;
            body = actor->GetComponent<Body>();
        }
        OnReleasedActor(*actor);
    }
    if (!body) return;
    if (auto* target = body->GetComponentInParent<ITornadoTarget>(true)) target->SetControlledByTornado(false);
    PassThrough(*body, false);
    targetHeights.erase(Ref<Body>(body));
    targetsReachedMinDistance.erase(Ref<Body>(body));
}

void TornadoVehicleLogic::OnTornadoDeactivated() {
    std::vector<ITornadoTarget*> released;  // things of several bodies are released only once
    for (const auto& [body, height] : std::exchange(targetHeights, {})) {
        if (body) PassThrough(*body, false);
        auto* target = body ? body->GetComponentInParent<ITornadoTarget>(true) : nullptr;
        if (!target || std::ranges::count(released, target)) continue;
        released.push_back(target);
        target->SetControlledByTornado(false);
        if (auto* actor = dynamic_cast<CombatActorBase*>(target)) OnReleasedActor(*actor);
    }
}

}  // namespace game
