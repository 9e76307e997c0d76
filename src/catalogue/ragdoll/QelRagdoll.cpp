#include "catalogue/ragdoll/QelRagdoll.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ConstantForce.h"
#include "scene/BonesStimulatorHandler.h"

namespace game::Tessiq::Flomerant::Scripts::Charachter {

MethodTable QelRagdoll::Methods() { return Component::Methods().With({{"GetUp", &QelRagdoll::GetUp}}); }

void QelRagdoll::Start() {
    _started = true;
    StartRoutine(SetUp());
}

// Sets up a character that was switched off in its first frames.
void QelRagdoll::OnEnable() {
    if (_started) StartRoutine(SetUp());
}

Routine QelRagdoll::SetUp() {
    if (inited) co_return;
    const Ref<CombatActorBase> actor(GetComponentInParent<CombatActorBase>(true));
    if (!actor) co_return;
    co_await NextFrame();
    co_await NextFrame();
    while (actor && actor->_compositeCharacter && !actor->_compositeCharacter->Initialized) co_await NextFrame();
    if (!inited) Init();
}

void QelRagdoll::Init() {
    actorBase = Ref<CombatActorBase>(GetComponent<CombatActorBase>());
    _anim = Ref<Animator>(GetComponentInChildren<Animator>(true));
    if (!_hipsTransform) _hipsTransform = Ref<engine::Transform>(Bone(HumanBone::Hips));
    if (_hipsTransform) _hipsTransformRigid = Ref<Body>(_hipsTransform->GetComponent<Body>());
    _qelRagdollCharacter = Ref<IQelRagdollCharacter>(GetComponent<IQelRagdollCharacter>());
    if (!_qelRagdollCharacter) Log::Error(" _qelRagdollCharacter character not found");
    FindParts();
    for (const RigidComponent& part : _rigids)
        if (part.RigidBody->Name().find("Character EnterTrigger") == std::string::npos)
            rigidBodies.push_back(part.RigidBody);
    const auto heaviest = std::max_element(rigidBodies.begin(), rigidBodies.end(),
                                           [](auto& a, auto& b) { return a->Mass() < b->Mass(); });
    if (heaviest != rigidBodies.end()) root = *heaviest;
    if (actorBase && actorBase->interactableGravyObject && root)
        actorBase->interactableGravyObject->rootBone = Ref<engine::Transform>(root->transform);
    // In a room, the call that makes the character fall may have arrived before this component started.
    const bool lies = IsRagdolled();
    ActivateRagdollParts(lies);
    if (_anim && lies) _anim->SetEnabled(false);
    if (!lies) EnableBonesStimulator();
    FindBones();
    inited = true;
}

engine::Transform* QelRagdoll::Bone(HumanBone bone) const {
    const Ref<engine::Transform>* chosen = bone == HumanBone::Head            ? &_headTransform
                                           : bone == HumanBone::LeftUpperLeg  ? &_leftUpperLeg
                                           : bone == HumanBone::RightUpperLeg ? &_rightUpperLeg
                                                                              : nullptr;
    return chosen && *chosen ? chosen->Get() : RagdollFigure::Bone(bone);
}

void QelRagdoll::SetState(RagdollState state) {
    _state = state;
    if (state == RagdollState::Animated) EnableBonesStimulator();
}

void QelRagdoll::ActivateRagdollParts(bool activate) {
    if (_qelRagdollCharacter) _qelRagdollCharacter->CharacterEnable(!activate);
    DisableBonesStimulator();
    SetPartsDynamic(activate);
    if (actorBase && !actorBase->dead) UseLimbColliders(activate);
    if (!activate || !LevitationActivated) return;
    for (const RigidComponent& part : _rigids) {
        if (!part.RigidBody) continue;
        auto* lift = part.RigidBody->GetComponent<ConstantForce>();
        if (!lift) lift = &part.RigidBody->gameObject.AddComponent<ConstantForce>();
        lift->force = {0, 15, 0};
        part.RigidBody->SetUsesGravity(false);
        part.RigidBody->SetDrag(0.04f);
        part.RigidBody->SetAngularDrag(0);
    }
}

// While the character lies, the colliders of its limbs replace that of its standing body, which is kept in place as it
// has nothing to stand on.
void QelRagdoll::UseLimbColliders(bool use) {
    if (actorBase->interactableCollider) actorBase->interactableCollider->SetEnabled(!use);
    InteractableGravyObject* igo = actorBase->interactableGravyObject.Get();
    if (!igo) return;
    igo->fixKinematic = false;  // fallen actors no longer hang in the air
    if (use) igo->SetRbKinematic(true);
}

void QelRagdoll::RagdollIn() {
    if (actorBase) SpecialAttacks::FinishPlaying(*actorBase);
    // Read before the standing body is stopped.
    const Vector3 velocity = _qelRagdollCharacter ? _qelRagdollCharacter->CharacterVelocity() : Vector3::Zero;
    ActivateRagdollParts(true);
    if (_anim) _anim->SetEnabled(false);
    _state = RagdollState::Ragdolled;
    if (_qelRagdollCharacter) ApplyVelocity(velocity);
}

void QelRagdoll::RagdollInBomb() {
    RagdollIn();
    if (_getUpOnRessurectInstant) CallLater(&QelRagdoll::GetUp, 2);
}

void QelRagdoll::RagdollInLevitation() {
    LevitationActivated = true;
    ActivateRagdollParts(true);
    if (_anim) _anim->SetEnabled(false);
    _state = RagdollState::Ragdolled;
}

void QelRagdoll::RagdollOut() {
    if (_getUpOnRessurectInstant) GetUp();
    if (_state == RagdollState::Ragdolled) _state = RagdollState::WaitStablePosition;
}

// A frozen character waits until it thaws.
void QelRagdoll::GetUp() {
    if (actorBase && actorBase->freezed) {
        if (IsRagdolled()) _state = RagdollState::WaitStablePosition;
        return;
    }
    if (actorBase) actorBase->ResetAllTriggers();
    BeginGetUp();
    ActivateRagdollParts(false);
    _wasGettingUp = true;
}

void QelRagdoll::Push(Vector3 force, ForceMode mode) {
    for (const RigidComponent& part : _rigids)
        if (part.RigidBody) part.RigidBody->AddForce(force, mode);
}

void QelRagdoll::PushInChest(Vector3 direction, float power) {
    constexpr size_t hips = 0, chest = 5, arms[] = {6, 7, 9, 10};  // indexes of the parts, see RagdollParts.cpp
    const auto push = [&](size_t part, Vector3 force) {
        if (part < _rigids.size() && _rigids[part].RigidBody)
            _rigids[part].RigidBody->AddForce(force, ForceMode::VelocityChange);
    };
    push(hips, (direction * (power * 1.8f)).WithY(power / 30));
    push(chest, (direction * (power * 1.2f)).WithY(power / 30));
    for (const size_t arm : arms) push(arm, {0, power / 10, 0});
}

std::vector<Collider*> QelRagdoll::GetColliders() const {
    std::vector<Collider*> colliders;
    for (const Ref<Body>& body : rigidBodies)
        if (body)
            for (Collider* collider : body->GetComponents<Collider>()) colliders.push_back(collider);
    return colliders;
}

void QelRagdoll::PhysicsStep() {
    if (LevitationActivated || !inited) return;
    // A character that dies while it waits to get up stays down until it is revived.
    const bool staysDown = actorBase && actorBase->dead && actorBase->checkDeathGetUp;
    if (_state == RagdollState::WaitStablePosition && actorBase && !staysDown && HipsSpeed() < 0.1f) GetUp();
    if (_state != RagdollState::Animated) return;
    // A frozen character falls in its standing pose, and a mount lands on its feet with its rider. A copy goes limp
    // when the controller says so, as a portal may have moved it down.
    const auto staysUpright = [&] { return actorBase->freezed || actorBase->posses || !actorBase->IsMine(); };
    if (FallsLong() && !(actorBase && staysUpright())) {
        RagdollIn();
        RagdollOut();
        if (actorBase)
            CustomGameplayTools::InvokeActionForAllGameTypes(
                &InteractableGravyObject::ActivatRagdoll, actorBase->interactableGravyObject.Get(), {}, Target::Others);
    } else if (_wasGettingUp) {
        if (actorBase && !(actorBase->interactableGravyObject && actorBase->interactableGravyObject->holded))
            actorBase->mind.RemoveStatusEffect(StatusEffectType::Fall);
        _wasGettingUp = false;
    }
}

// The object itself stays where the character fell, until it gets up.
void QelRagdoll::LateUpdate() {
    RagdollFigure::LateUpdate();
    const Ref<engine::Transform> signs = actorBase ? actorBase->signs : Ref<engine::Transform>();
    if (!signs) return;
    if (IsRagdolled() && root)
        signs->SetPosition(root->transform.Position());
    else if (signs->LocalPosition() != Vector3::Zero)
        signs->SetLocalPosition({});
}

void QelRagdoll::EnableBonesStimulator() {
    if (auto* handler = GetComponent<BonesStimulatorHandler>()) handler->OnRagdollDeactivated();
}

void QelRagdoll::DisableBonesStimulator() {
    if (auto* handler = GetComponent<BonesStimulatorHandler>()) handler->OnRagdollActivated();
}

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter
