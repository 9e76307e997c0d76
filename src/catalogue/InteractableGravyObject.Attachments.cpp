#include <algorithm>
#include <set>

#include "actors/CombatActorBase.h"
#include "actors/EvilVehicleBrain.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Extentions.h"
#include "core/UsualFrame.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/physics/ConstantForce.h"
#include "modes/party/Roviro.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/kit/Trailer.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/Balloon.h"
#include "world/Bomb.h"
#include "world/BuildingComponent.h"

namespace game {

void InteractableGravyObject::AddRail(Rail& newRail) {
    if (!HasRail(newRail)) AllRails.emplace_back(newRail);
}

bool InteractableGravyObject::HasRail(const Rail& wanted) const {
    return std::any_of(AllRails.begin(), AllRails.end(), [&](const Ref<Rail>& each) { return each == &wanted; });
}

void InteractableGravyObject::RemoveRail(Rail& oldRail) {
    std::erase_if(AllRails, [&](const Ref<Rail>& each) { return each == &oldRail; });
    if (rail == &oldRail) rail = AllRails.empty() ? Ref<Rail>() : AllRails.back();
    if (combatActor) combatActor->SetRoped(false);
    LetWalkAgain();
}

void InteractableGravyObject::LetWalkAgain() {
    if (combatActor && AllRails.empty() && ropes.empty() && !Floats()) combatActor->roped = false;
}

std::vector<InteractableGravyObject*> InteractableGravyObject::GetTiedObjects() const {
    std::vector<InteractableGravyObject*> found;
    std::set<const InteractableGravyObject*> known{this};
    const auto add = [&](const std::vector<Ref<InteractableGravyObject>>& objects) {
        for (const Ref<InteractableGravyObject>& other : objects)
            if (other && known.insert(other.Get()).second) found.push_back(other.Get());
    };
    const auto visit = [&](const InteractableGravyObject& object) {
        for (const Ref<MyRope>& rope : object.ropes)
            if (rope) add(rope->interactableGravyObjects);
        for (const Ref<Rail>& rail : object.AllRails)
            if (rail) add(rail->gravyObjects);
        add(object.connectedObjects);
        // A hitch exists only on the device that controls the trailer.
        const auto* trailer = object.GetComponent<Trundor::Trailer>();
        if (!trailer && object.MyCarController) trailer = object.MyCarController->ConnectedTrailer.Get();
        if (trailer && trailer->ConnectedToCar && trailer->IsSimulatedHere())
            add({trailer->GetComponent<InteractableGravyObject>(),
                 trailer->ConnectedToCar->GetComponent<InteractableGravyObject>()});
    };
    visit(*this);
    for (size_t i = 0; i < found.size(); ++i) visit(*found[i]);
    return found;
}

void InteractableGravyObject::DragTiedObjects() const {
    // An evil car may be chained to a wall or to something frozen.
    const auto* brain = GetComponent<EvilVehicleBrain>();
    const bool onlyPeople = brain && brain->evilMode;
    for (InteractableGravyObject* object : GetTiedObjects()) {
        // Another player has had it in his hands since it was tied. His copy would hold the vehicle fast.
        if (!object->IsMine() && !object->holded && !object->IsJustTaken()) object->TakeOver(false);
        // A fan or a long bomb may have settled on the ground before it was joined.
        const bool settles = object->setRbKinematicOnCollision || object->GetComponent<Bomb>();
        if (settles && object->IsJoined() && !object->fixKinematic && object->IsMine()) object->SetRbKinematic(false);
        const bool comesByItself =
            !object->combatActor && (onlyPeople || object->vehicleMotion || object->ropes.empty());
        if (comesByItself || !object->IsMine()) continue;
        object->Attach(true);
        if (!object->rail) object->ActivatRagdoll();  // a rail holds characters by the body that they have upright
    }
}

void InteractableGravyObject::Attach(bool fromCar) {
    blockNormalize = true;
    if (fromCar) SetRbKinematic(false);
    if (rb) rb->SetFrozenAxes(Freeze::RotationX | Freeze::RotationZ);
}

// Allies and enemies take balloons.
bool InteractableGravyObject::TakesBalloons() const {
    return combatActor && !manikin && (rootBone || rb) &&
           (combatActor->typeOfActor == TypeOfActor::Allias || combatActor->typeOfActor == TypeOfActor::Enemies);
}

void InteractableGravyObject::ConnectBalloon(Balloon& balloon) {
    if (std::none_of(baloons.begin(), baloons.end(), [&](auto& each) { return each == &balloon; }))
        baloons.emplace_back(balloon);
    if (!Floats()) return;
    ActivatRagdoll();
    Grab(false);
}

void InteractableGravyObject::DisconectBallon(Balloon& balloon) {
    std::erase_if(baloons, [&](const Ref<Balloon>& each) { return each == &balloon; });
}

bool InteractableGravyObject::Floats() const { return !baloons.empty() && height <= float(baloons.size()); }

void InteractableGravyObject::RemoveAllBaloons() {
    const auto all = baloons;
    for (auto balloon = all.rbegin(); balloon != all.rend(); ++balloon)
        if (*balloon) (*balloon)->Pop();
    baloons.clear();
}

void InteractableGravyObject::ApplyLevitation(Vector3 direction) {
    if (combatActor && (combatActor->manikin || IsVorlim())) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ActivateRagdollLevitation, this,
                                                     {direction}, Target::All.LatestOnly());
}

void InteractableGravyObject::ActivateRagdollLevitation(Vector3 direction) {
    if (combatActor && (combatActor->posses || combatActor->freezed)) return;
    const bool corpseTakesOff = IsDead() && !LevitationActive;
    LevitationActive = true;
    if (combatActor) combatActor->SetLevitationActive(true);
    if (animator) animator->SetEnabled(false);
    if (HasRagdoll()) {
        if (!qelRagdoll->LevitationActivated) qelRagdoll->RagdollInLevitation();
        for (Collider* collider : GetComponents<Collider>()) collider->SetEnabled(false);
    } else if (GORigidbody) {
        LiftOff(direction, corpseTakesOff);
    } else {
        return;
    }
    StopRoutine(_levitationCoroutine);
    _levitationCoroutine = StartRoutine(LevitationRoutine());
}

void InteractableGravyObject::LiftOff(Vector3 direction, bool corpseTakesOff) {
    if (_colliders.empty())
        for (Collider* collider : Logic::Helpers::TransfomUtils::GetNonTriggerColliders(gameObject))
            _colliders.emplace_back(collider);
    // A dead body first passes through everything, so that it does not get stuck in the thing that it lies on.
    if (corpseTakesOff)
        for (const Ref<Collider>& collider : _colliders)
            if (collider) collider->SetTrigger(true);
    GORigidbody->SetKinematic(false);
    GORigidbody->SetUsesGravity(false);
    if (buildingComponent)
        for (const BuildingComponent::Door& door : buildingComponent->doors)
            if (door.doorRb) door.doorRb->SetUsesGravity(false);
    GORigidbody->SetFrozenAxes(corpseTakesOff ? Freeze::Rotation : Freeze::None);
    constexpr float farthestShot = 1000;  // metres
    constexpr float fastest = 4;          // metres a second; a light object would shoot out of sight
    const Vector3 push = (Vector3::ClampLength(direction, farthestShot) * 0.5f).WithY(200);
    GORigidbody->AddForce(Vector3::ClampLength(push, fastest * GORigidbody->Mass()), ForceMode::Impulse);
    auto* lift = GetComponent<ConstantForce>();
    if (!lift) lift = &gameObject.AddComponent<ConstantForce>();
    GORigidbody->SetDrag(0.04f);
    GORigidbody->SetAngularDrag(0);
    lift->force = {0, GORigidbody->Mass() * 0.05f, 0};
}

Routine InteractableGravyObject::LevitationRoutine() {
    Vector3 force{0, 0.3f, 0};
    const auto draw = [] { return Random().Range(-12.0f, 12.0f); };
    const Vector3 torque(draw(), draw(), draw());
    float due = 1;
    for (int pushes = 100; pushes > 0; due += Time().Delta() / UsualFrame) {
        for (; due > 0.99f && pushes > 0; --due, --pushes) {
            if (HasRagdoll()) {
                qelRagdoll->Push(force, ForceMode::VelocityChange);
            } else if (GORigidbody) {
                GORigidbody->SetKinematic(false);
                GORigidbody->AddForce(force * 0.4f);
                GORigidbody->AddTorque(torque);
            }
            if (force.y > 0.05f) force.y -= 0.01f;
        }
        co_await NextFrame();
    }
    if (HasRagdoll()) co_return;
    BecomeSolidAgain();
    if (!GORigidbody) co_return;
    const bool wasFrozen = GORigidbody->FrozenAxes() == Freeze::Rotation;
    GORigidbody->SetFrozenAxes(Freeze::None);
    if (wasFrozen) GORigidbody->AddTorque(torque * 100);
}

void InteractableGravyObject::BecomeSolidAgain() {
    for (const Ref<Collider>& collider : _colliders)
        if (collider && !collider->GetComponent<CarEnterTrigger>()) collider->SetTrigger(false);
}

// An object that is switched off while it takes off must be solid when it returns.
void InteractableGravyObject::OnDisable() {
    if (_levitationCoroutine.IsRunning()) BecomeSolidAgain();
}

void InteractableGravyObject::TeleportTo(const Transform& target, Vector3 direction) {
    Deactivate();
    if (HasRagdoll() && qelRagdoll->IsRagdolled() && rootRb) {  // the character is where its limbs are
        const float speed = rootRb->Velocity().Length();
        transform.SetPosition(transform.Position() + target.Position() - rootRb->transform.Position());
        for (const Ref<Body>& limb : qelRagdoll->rigidBodies)
            if (limb) limb->SetVelocity(direction.Normalized() * speed);
        Throw();
        return;
    }
    if (!rb) return;
    const float speed = rb->Velocity().Length();
    rb->transform.SetPosition(target.Position());
    if (!fixKinematic) SetRbKinematic(false);
    rb->SetUsesGravity(true);
    SetRbVelocity(direction.Normalized() * speed);
    Throw();
}

void InteractableGravyObject::ChangeScale(bool increase) {
    if (combatActor) return combatActor->ChangeScale(increase);
    const float scale = transform.LocalScale().x;
    if (increase ? scale >= 10 : scale <= 0.1f) return;
    transform.SetLocalScale(transform.LocalScale() * (increase ? 1.1f : 0.9f));
    UpdateCurrentHeight();
}

void InteractableGravyObject::Rotating(Vector3 direction, float speed) {
    const Vector3 turn = direction * (speed * Time().RealDelta());
    if (buildingComponent) {
        buildingComponent->rotationOffset += turn;
        return;
    }
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !rb) return;
    rb->Turn(Quaternion::Euler(player->TargetTransform().TransformDirection(turn)));
}

void InteractableGravyObject::RoviroEnableObject() {
    if (auto* figure = GetComponent<Code::Logic::DedevuzMod::Roviro>()) figure->EnableObject();
}

}  // namespace game
