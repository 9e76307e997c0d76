#include "catalogue/InteractableGravyObject.h"

#include <algorithm>
#include <utility>

#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/attacks/SpecialAttack.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "core/Extentions.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/anim/Animator.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleSystem.h"
#include "modes/party/Roviro.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "vehicles/TornadoController.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/craft/FlyController.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/BuildingComponent.h"

namespace game {

MethodTable InteractableGravyObject::Methods() {
    using Igo = InteractableGravyObject;
    return Component::Methods().With({{"ActivatRagdoll", &Igo::ActivatRagdoll, Caller::Anybody},
                                      {"ActivateRagdollLevitation", &Igo::ActivateRagdollLevitation, Caller::Anybody},
                                      {"GettingUp", &Igo::GettingUp, Caller::OwnerOrHost},
                                      {"ChangeScale", &Igo::ChangeScale, Caller::Anybody},
                                      {"RoviroEnableObject", &Igo::RoviroEnableObject, Caller::Anybody},
                                      {"SetLyingDownFalse", &Igo::SetLyingDownFalse},
                                      {"SetFanable", &Igo::SetFanable}});
}

bool InteractableGravyObject::HasRagdoll() const { return bool(qelRagdoll); }
bool InteractableGravyObject::IsVorlim() const {
    return combatActor && combatActor->typeOfActor == TypeOfActor::Vorlims;
}
bool InteractableGravyObject::IsDead() const { return combatActor && combatActor->dead; }

std::vector<Collider*> InteractableGravyObject::OwnColliders() const {
    auto colliders = GetComponents<Collider>();
    // An actor has one collider for its living body and another for its dead one.
    const Collider* other = !combatActor ? nullptr
                            : IsDead()   ? combatActor->interactableCollider.Get()
                                         : combatActor->deathCollider.Get();
    std::erase_if(colliders, [=](Collider* collider) { return collider->IsTrigger() || collider == other; });
    return colliders;
}

// --- Set-up ---

void InteractableGravyObject::Wake() {
    GORigidbody = Ref<Body>(GetComponent<Body>());
    if (!rb) rb = GORigidbody;
    view = {};  // an object that was copied from another has its own view
    _netPosition = transform.LocalPosition();
    _netRotation = transform.LocalRotation();
    _netScale = transform.LocalScale();
    if (!animator) animator = Ref<Animator>(GetComponentInChildren<Animator>());
    if (!qelRagdoll) qelRagdoll = Ref<QelRagdoll>(GetComponent<QelRagdoll>());
    if (Tag() == "Buildings") buildingComponent = Ref<BuildingComponent>(GetComponent<BuildingComponent>());
    meshCollider = Ref<MeshCollider>(GetComponentInChildren<MeshCollider>());
    if (cm && rb) rb->SetCenterOfMass(transform.InverseTransformPoint(cm->Position()));
    combatActor = Ref<CombatActorBase>(GetComponent<CombatActorBase>());
    if (rootBone) rootRb = Ref<Body>(rootBone->GetComponent<Body>());
    MyCarController = Ref<Trundor::CarController>(GetComponent<Trundor::CarController>());
    MyFlyController = Ref<FlyController>(GetComponent<FlyController>());
    isVehicle = bool(MyCarController);
    const bool drives = GetComponent<IVehicle>() || GetComponent<Trundor::VehicleController>();  // drives or is pulled
    if ((drives || GetComponent<TornadoController>()) && !combatActor)
        vehicleMotion = gameObject.AddComponent<VehicleRemoteTransformInterpolator>();
    if (rb) defaultmass = rb->Mass();
    if (combatActor) combatActor->interactableGravyObject = Ref<InteractableGravyObject>(this);
    if (combatActor && !IsVorlim() && combatActor->interactableCollider)
        for (Collider* collider : GetComponentsInChildren<Collider>())
            if (collider != combatActor->interactableCollider.Get())
                Physics().IgnoreCollision(*collider, *combatActor->interactableCollider);
    UpdateCurrentHeight();
}

void InteractableGravyObject::Start() { CallLater(&InteractableGravyObject::SetFanable, 0.5f); }

void InteractableGravyObject::UpdateCurrentHeight() {
    height = size = 0;
    bool first = true;
    for (const Renderer* renderer : GetComponentsInChildren<Renderer>()) {
        if (renderer->GetComponent<ParticleSystem>()) continue;  // smoke and sparks drift far away
        const Vector3 top = renderer->GetBounds().Max() - transform.Position();
        height = first ? top.y : std::max(height, top.y);
        size = first ? top.z : std::max(size, top.z);
        first = false;
    }
}

// --- Grabbing and releasing ---

Body* InteractableGravyObject::Grab(bool fromGravyGun) {
    if (block || holded) return nullptr;
    StopGetUpNonHumanoidAfterThrowCoroutine();
    if (!characterController) characterController = Ref<Component>(GetComponent<CharacterController>());
    if (characterController) characterController->SetEnabled(false);
    if (combatActor) {
        if (combatActor->isActive) activateAgentOnCollision = true;
        combatActor->Deactivate();
        combatActor->ActorNavMeshAgent->DisableAgent();
    }
    BecomeHeld(fromGravyGun);
    if (rb && rail && !ropes.empty()) {
        if (!fromGravyGun) rb->SetUsesGravity(false);
        rb->SetFrozenAxes(rb->FrozenAxes() & ~Freeze::Rotation);
    }
    if (rb) ownMass = rb->Mass();
    const auto takeAlong = [this](InteractableGravyObject& other) {
        // The gun could not lift the other thing by a lighter one.
        if (rb && other.rb) rb->SetMass(std::max(rb->Mass(), other.rb->Mass()));
        other.Grab(false);
    };
    for (const Ref<Rail>& each : AllRails)
        if (each)
            for (const Ref<InteractableGravyObject>& other : each->gravyObjects)
                if (other) takeAlong(*other);
    for (const Ref<MyRope>& rope : ropes)
        if (rope)
            for (const Ref<InteractableGravyObject>& other : rope->interactableGravyObjects)
                if (other && !other->fixKinematic) takeAlong(*other);  // things frozen in the air stay
    for (const Ref<InteractableGravyObject>& other : connectedObjects)
        if (other && !other->holded) other->Grab(true);
    return rb.Get();
}

void InteractableGravyObject::BecomeHeld(bool fromGravyGun) {
    // A dead ally or person that another tool grabs keeps its pose.
    const bool staysKinematic = !fromGravyGun && IsDead() &&
                                (combatActor->typeOfActor == TypeOfActor::Allias || combatActor->hasHumanoidSkeleton);
    if (!staysKinematic) Freeze(false);
    SetHolded(true);
    if (fromGravyGun && rb) rb->SetUsesGravity(false);
}

// Lets a dead body that is grabbed hit living actors again. Those that ran over it pass through it, see
// OnCollisionEnter.
static void HitTheLivingAgain(const InteractableGravyObject& dead) {
    const auto* list = ActorsController::Instance();
    if (!list) return;
    for (Collider* part : dead.GetComponentsInChildren<Collider>())
        for (const auto& actor : list->CombatActors)
            if (actor && actor->interactableCollider)
                Physics().IgnoreCollision(*part, *actor->interactableCollider, false);
}

// Puts the weight of a held thing at its feet, so that it lands on them, until it rests again or somebody drives it.
static Routine KeepUpright(Ref<Body> body, Ref<InteractableGravyObject> thing) {
    struct Weight {
        Ref<Body> body;
        Vector3 center = body->CenterOfMass();
        ~Weight() {  // also runs when the thing is switched off meanwhile
            if (body) body->SetCenterOfMass(center);
        }
    };
    const Weight weight{body};
    body->SetCenterOfMass(Vector3::Zero);
    if (weight.center == Vector3::Zero) co_return;  // an earlier hold still keeps the thing upright
    const auto* vehicle = thing->GetComponent<IVehicle>();
    const auto lands = [&] { return !body->IsSleeping() && !body->IsKinematic() && !(vehicle && vehicle->playerIn); };
    while (body && (thing->holded || lands())) co_await NextFrame();
}

void InteractableGravyObject::SetHolded(bool value) {
    holded = value;
    if (value) slung = false;  // a thing that is caught no longer flies: swung about, it knocks nobody over
    NavObstacle::SwitchAll(gameObject, !value);
    if (value && combatActor) SpecialAttacks::FinishPlaying(*combatActor);
    if (value && IsDead()) HitTheLivingAgain(*this);
    OnHoldChanged(value);
    // Gives the body its own mass back. A car weighs even less if somebody has got in meanwhile.
    const float most = value ? INFINITY : std::exchange(ownMass, INFINITY);
    if (rb && rb->Mass() > most) rb->SetMass(most);
    if (value && rb) StartRoutine(KeepUpright(rb, Ref<InteractableGravyObject>(this)));
}

void InteractableGravyObject::Throw() {
    if (rb) LoggerHelper::Log(Format("1 Throw() {0}", CustomGameplayTools::ToText(rb->CenterOfMass())));
    StopGetUpNonHumanoidAfterThrowCoroutine();
    std::vector<Ref<InteractableGravyObject>> group{Ref<InteractableGravyObject>(this)};
    if (rail) group = rail->gravyObjects;
    for (const auto& each : group)
        if (each) LetGo(*each);
    for (InteractableGravyObject* other : GetTiedObjects())
        if (other->holded && other->IsMine()) other->Throw();
    if (LevitationActive) {
        ApplyLevitation({});
        return;
    }
    if (!combatActor) return;
    if (IsVorlim()) SetLyingDown(true);
    if (!HasRagdoll() && animator) {
        if (GetComponent<Code::Logic::DedevuzMod::Roviro>()) return;  // music figures never fall over
        TumbleDown();
    }
    if (GORigidbody) GORigidbody->SetDrag(IsVorlim() ? 1 : IsDead() ? 0.9f : 0.1f);
}

void InteractableGravyObject::LetGo(InteractableGravyObject& of) {
    if (!of.fixKinematic && !of.IsDead()) of.SetRbKinematic(false);
    SetLyingDown(true);
    of.SetHolded(false);
    if (of.rb) {
        if (of.setUseGravityOnTHrow || IsDead())
            of.rb->SetUsesGravity(true);
        else
            Tweens::Value(*of.rb, &Body::Velocity, &Body::SetVelocity, Vector3::Zero, 0.5f).Ease(Ease::Linear);
    }
    if (of.HasRagdoll() && of.qelRagdoll->State() == RagdollState::Animated && of.combatActor && of.combatActor->anim)
        of.combatActor->anim->SetTrigger("Idle");
}

void InteractableGravyObject::TumbleDown() {
    SetLyingDown(true);
    levelOutOnKinematic = true;
    if (!IsDead()) animator->SetEnabled(false);  // a dying creature goes on falling over
    if (!GORigidbody) return;
    const float speed = GORigidbody->Velocity().Length();
    Freeze(false);  // creatures fall, even if the player has tried to fix them in the air
    GORigidbody->SetUsesGravity(true);
    GORigidbody->SetFrozenAxes(Freeze::None);
    GORigidbody->ResetCenterOfMass();
    const Vector3 spin(Random().Range(-1000.0f, 1000.0f), Random().Range(-1000.0f, 1000.0f),
                       Random().Range(-1000.0f, 1000.0f));
    GORigidbody->AddTorque(spin * std::min(speed / 70, 1.0f), ForceMode::Acceleration);
}

void InteractableGravyObject::Push(Vector3 direction, float forceMultiplier) {
    if (combatActor) SpecialAttacks::FinishPlaying(*combatActor);
    StopGetUpNonHumanoidAfterThrowCoroutine();
    _pushedTime = Time().RealNow();
    _waitPushedTimer = true;
    if ((combatActor && combatActor->posses) || holded) return;
    if (buildingComponent && buildingComponent->buildingInstalled) return;  // installed building parts can't be pushed
    if (combatActor) {
        combatActor->mind.AddStatusEffect(StatusEffectType::Fall);
        if (!IsDead()) combatActor->SetAnimatorEnabled(false);
        combatActor->DeactivateActor();
        combatActor->Deactivate();
    }
    const float force = forceMultiplier * (HasRagdoll() ? 4 : 2);
    const float lift = std::max(direction.y, 0.5f) * force;
    // A character that was frozen on its feet falls over stiffly; one that was lying is moved by its limbs.
    const bool stiff = combatActor && combatActor->freezed && !(HasRagdoll() && qelRagdoll->IsRagdolled());
    if (HasRagdoll() && combatActor && !stiff) {
        if (!qelRagdoll->LevitationActivated) qelRagdoll->RagdollIn();
        qelRagdoll->Push((direction * force).WithY(lift) * (_pushForceMultiplier / 10), ForceMode::Impulse);
        return;
    }
    const float multiplier = HasRagdoll() && stiff ? _pushForceMultiplier / 100 : _pushForceMultiplier;
    if (!GORigidbody) return;
    GORigidbody->SetKinematic(false);
    GORigidbody->SetUsesGravity(true);
    GORigidbody->SetFrozenAxes(Freeze::None);
    if (force != 0) {
        const bool vorlim = IsVorlim() || (combatActor && combatActor->DefaultTypeOfActor == TypeOfActor::Vorlims);
        Collider* own = combatActor ? combatActor->GetComponent<Collider>() : nullptr;
        // A character with colliders on its parts tumbles better without the one round its whole body. Without such
        // parts it would fall through the ground.
        const auto bodies = GetComponentsInChildren<Collider>();
        const bool hasParts = std::ranges::any_of(bodies, [&](const Collider* part) {
            return &part->gameObject != &gameObject && part->Enabled() && !part->IsTrigger() &&
                   part->GetBody() == GORigidbody.Get();
        });
        if (own && !vorlim && hasParts && !own->IsTrigger()) own->SetEnabled(false);
        const auto spin = [] { return Random().Range(-400.0f, 400.0f); };
        GORigidbody->AddForce((direction * force).WithY(lift) * multiplier, ForceMode::Impulse);
        // Limits the spin, as small objects would roll out of sight.
        const float reach = std::max({height, size, 0.1f}), fastest = 30;  // metres; radians a second
        const Vector3 turn = Vector3(spin(), spin(), spin()) * (2 * _pushForceMultiplier);
        GORigidbody->AddTorque(Vector3::ClampLength(turn, fastest * GORigidbody->Mass() * reach * reach / 6),
                               ForceMode::Impulse);
    }
    if (isVehicle && _modelCenter) GORigidbody->SetCenterOfMass(_modelCenter->LocalPosition());
    Throw();
}

void InteractableGravyObject::Deactivate() {
    StopRoutine(setKinematicRoutine);
    Grab(true);
    if (!fixKinematic) SetRbKinematic(false);
}

// --- Ragdolls ---

void InteractableGravyObject::ActivatRagdoll() {
    if (combatActor && (combatActor->posses || combatActor->freezed)) return;
    if (!HasRagdoll() || qelRagdoll->IsRagdolled()) return;
    if (combatActor) combatActor->SetAnimatorEnabled(false);
    qelRagdoll->RagdollIn();
}

void InteractableGravyObject::ActivatRagdollFromBomb() {
    if (combatActor && (combatActor->posses || combatActor->freezed)) return;
    if (!HasRagdoll() || qelRagdoll->IsRagdolled()) return;
    if (combatActor) {
        combatActor->SetAnimatorEnabled(false);
        combatActor->mind.AddStatusEffect(StatusEffectType::Fall);
    }
    qelRagdoll->RagdollInBomb();
}

void InteractableGravyObject::CalmDawnRagdoll() {
    if (!HasRagdoll()) return;
    for (Body* body : GetComponentsInChildren<Body>()) {
        body->SetVelocity({});
        body->SetAngularVelocity({});
    }
}

void InteractableGravyObject::GettingUp() {
    slung = false;
    SetRbKinematic(true);
    if (combatActor) combatActor->GetUp();
    if (HasRagdoll()) qelRagdoll->RagdollOut();
}

void InteractableGravyObject::TryRestoreActorAfterRagdoll() {
    if (!combatActor || !HasRagdoll() || qelRagdoll->State() != RagdollState::Animated || holded) return;
    if (combatActor->freezed || combatActor->posses || combatActor->dead) return;
    if (!combatActor->WasActive || combatActor->isActive) return;
    combatActor->SetIsActiveFlag(true);
    combatActor->TryToChangeTarget();
}

// --- Contacts ---

void InteractableGravyObject::OnCollisionEnter(const Collision& collision) {
    GameObject& other = collision.Object();
    const auto* thing = combatActor ? other.GetComponentInParent<InteractableGravyObject>() : nullptr;
    if (!thing || other.GetTransform().IsChildOf(transform)) return;
    // A thrown thing knocks people over only while it flies. People who run into it on the ground are slower than
    // `fast`. Vehicles knock people over in another way, see VehicleBrain.cpp.
    constexpr float fast = 6.5f, fastest = 30;  // metres a second
    const bool flies = thing->slung && !thing->vehicleMotion && collision.relativeVelocity.Length() > fast;
    // An actor that runs over a dead one must not press it into the ground.
    const bool runs = other.Layer() == Layer::Ragdoll || (GORigidbody && GORigidbody->IsKinematic());
    if (thing->IsDead() && runs && !flies && !thing->holded && combatActor->interactableCollider)
        Physics().IgnoreCollision(*collision.collider, *combatActor->interactableCollider);
    if (!flies || !HasRagdoll() || qelRagdoll->State() == RagdollState::Ragdolled || combatActor->isFighting) return;
    if (!ModeRules::Current().KeepsThingsApart()) TakeStruckActor();
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ActivatRagdoll, this, {}, Target::All);
    if (rootRb) rootRb->SetVelocity(Vector3::ClampLength(collision.relativeVelocity * 2, fastest));
}

void InteractableGravyObject::OnCollisionStay(const Collision& collision) {
    if (IsVorlim() && combatActor->walk.IsGrounded() && !holded && GORigidbody && !GORigidbody->IsKinematic() &&
        !waitKinematic && !LyingDown)
        StartRoutine(SetKinematicVorlim());
    const bool hangs = combatActor && combatActor->roped && !HasRagdoll() && Floats();
    const bool isOff = !Enabled();  // an aircraft with a pilot, which may still be on the ground, or loot far away
    const bool kinematic = GORigidbody && GORigidbody->IsKinematic();
    // Keeps the object awake until it may land: a body that sleeps isn't told about its contacts.
    const bool landsLater = holded || hangs || blockNormalize || _waitPushedTimer;
    if (landsLater && GORigidbody && !kinematic) GORigidbody->WakeUp();
    if (holded || hangs || isOff) return;
    const bool frozen = combatActor && combatActor->freezed;
    if (kinematic || blockNormalize || frozen) {
        if (blockNormalize && (contactTime += Time().Delta()) >= 1) blockNormalize = false;
        return;
    }
    const int layer = collision.Object().Layer();
    const bool onActor = layer == Layer::Character || layer == Layer::Enemy;
    const auto* below = onActor ? collision.Object().GetComponentInParent<InteractableGravyObject>() : nullptr;
    if (onActor && !(below && below->IsDead())) return;  // the living move away soon
    const bool isBelow = !collision.contacts.empty() && collision.contacts.front().normal.y > 0.6f;
    if (!HasRagdoll() && combatActor && !combatActor->posses && !combatActor->dead) {
        EnableTempDisabledChildColliders();
        // A character that hangs on a rail or weld stays as it is when something touches it from the side.
        const bool hangsOnTie = !isBelow && (!AllRails.empty() || !connectedObjects.empty());
        if (!_getUpNonHumanoidAfterThrowRoutine.IsRunning() && !_waitPushedTimer && !hangsOnTie) {
            SetLyingDown(true);
            StartGetUpNonHumanoidAfterThrowCoroutine(layer == Layer::Default, 0.5f);
        }
    }
    if (isBelow) Land(collision.body.Get());
}

void InteractableGravyObject::Land(Body* ground) {
    if (activateAgentOnCollision) {
        if (!HasRagdoll() || qelRagdoll->State() == RagdollState::Animated)
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate, combatActor.Get());
        activateAgentOnCollision = false;
    }
    if (setVelocityZero && !_waitPushedTimer) SetRbVelocity({});
    if (!waitKinematic && !_waitPushedTimer) setKinematicRoutine = StartRoutine(SetKinematic(Ref<Body>(ground)));
    slung = false;
}

static Quaternion Upright(const Transform& transform) { return Quaternion::Euler(0, transform.EulerAngles().y, 0); }

// Turns the body, not the transform: a new rotation of the transform also sets the body back to the place where it was
// last drawn, and a truck would drive off under a pig or a crate.
static TweenSetup TurnUpright(InteractableGravyObject& object, float seconds) {
    const auto turn = [body = object.GORigidbody](Transform& own, Quaternion to) {
        body && !body->IsKinematic() ? body->TurnTo(to) : own.SetRotation(to);
    };
    return Tweens::Value(object.transform, &Transform::Rotation, turn, Upright(object.transform), seconds);
}

// Whether a car drives this creature along, before it or on its bonnet.
static bool IsPushedAlong(const InteractableGravyObject& object) {
    if (!object.combatActor || !object.GORigidbody) return false;
    const Vector3 place = object.transform.Position();
    const RaycastHit floor = FindGround({place + Vector3::Up * 0.3f, Vector3::Down}, 1, &object.transform);
    const bool onTrain = floor.body && floor.collider->GetComponentInParent<MovingFloor>();
    const Vector3 carried = onTrain ? floor.body->VelocityAt(place) : Vector3::Zero;
    constexpr float walking = 4;  // metres a second
    return Vector3::Distance(object.GORigidbody->Velocity(), carried) > walking;
}

Routine InteractableGravyObject::SetKinematic(Ref<Body> ground) {
    waitKinematic = true;
    // A vehicle that stands on its wheels isn't turned upright, as the ground may be a ramp.
    const bool stands = MyCarController && MyCarController->VehicleIsGrounded();
    // A rope or joint would pull against the turn, harder and harder, and then fling the thing away. Only a trailer on
    // a hitch turns along.
    const bool hasTies = !ropes.empty() || !AllRails.empty() || !connectedObjects.empty();
    const bool isTied = !combatActor && hasTies && !GetTiedObjects().empty();
    // On ground that stands still, turning the transform has its use: what slides there comes to rest sooner.
    const bool drives = ground && ground->VelocityAt(transform.Position()).Length() > 0.5f;
    // Turning the transform would set a pushed creature back into the car, and fling the car into the air.
    if (levelOutOnKinematic && !stands && !isTied)
        (drives || IsPushedAlong(*this) ? TurnUpright(*this, 0.5f)
                                        : Tweens::Rotate(transform, Upright(transform), 0.5f))
            .Ease(Ease::Linear)
            .RealTime()
            .BindTo(*this)
            .OnUpdate([this] {  // gravity would build up a spin meanwhile, and tip the object over afterwards
                if (GORigidbody) GORigidbody->SetAngularVelocity({});
            });
    while (rb && rb->AngularVelocity().Length() > 0.01f) co_await NextFrame();
    co_await Seconds(0.1f);
    if (rb && setRbKinematicOnCollision && MaySettleOn(ground.Get())) SetRbKinematic(true);
    if (setConvex && meshCollider && meshCollider->IsConvex() && !staticConvex) meshCollider->SetConvex(false);
    fixKinematic = false;
}

Routine InteractableGravyObject::SetKinematicVorlim() {
    waitKinematic = true;
    co_await Seconds(0.2f);
    if (rb) SetRbKinematic(true);
    fixKinematic = false;
}

Routine InteractableGravyObject::BlockNormalizeFor(int seconds) {
    blockNormalize = true;
    co_await Seconds(float(seconds));
    blockNormalize = false;
}

// --- Characters without a ragdoll ---

void InteractableGravyObject::StartGetUpNonHumanoidAfterThrowCoroutine(bool collidedWithGround, float delay) {
    StopGetUpNonHumanoidAfterThrowCoroutine();
    _getUpNonHumanoidAfterThrowRoutine = StartRoutine(GetUpNonHumanoidAfterThrow(collidedWithGround, delay));
}

void InteractableGravyObject::StopGetUpNonHumanoidAfterThrowCoroutine() {
    _getUpNonHumanoidAfterThrowRoutine.Stop();
    _getUpNonHumanoidAfterThrowRoutine = {};
    // Its end would count as the end of the next fall, and the character would never get up.
    rise.Kill();
    CancelCalls(&InteractableGravyObject::SetLyingDownFalse);
}

Routine InteractableGravyObject::GetUpNonHumanoidAfterThrow(bool collidedWithGround, float delay) {
    LoggerHelper::Log(Format("IEnumerator  GetUpNonHumanoidAfterThrow, isDead {0} 1", IsDead()));
    if (delay > 0) co_await Seconds(delay);
    if (!combatActor || combatActor->dead) co_return;
    LoggerHelper::Log("IEnumerator  GetUpNonHumanoidAfterThrow, isDead False 2");
    while (IsVorlim() && !collidedWithGround && !combatActor->walk.IsGrounded()) co_await NextFrame();
    co_await Seconds(0.5f);
    while (combatActor && combatActor->freezed) co_await NextFrame();
    if (!combatActor) co_return;
    if (!holded && !combatActor->posses) TryToGetUpNonHumanoid(true, false);
    co_await Seconds(0.6f);
    if (!GORigidbody || !combatActor) co_return;
    GORigidbody->SetUsesGravity(true);
    GORigidbody->SetFrozenAxes(Freeze::Rotation);
    GORigidbody->SetKinematic(false);
    co_await Seconds(1.5f);
    if (combatActor && combatActor->WasActive) combatActor->SetIsActiveFlag(true);
    // A car would stop at a creature that stands up right before it.
    while (combatActor && (!combatActor->walk.IsGrounded() || IsPushedAlong(*this))) {
        combatActor->walk.CheckGrounded();
        co_await NextFrame();
    }
    if (!combatActor || combatActor->posses || !GORigidbody) co_return;
    GORigidbody->SetKinematic(true);
    SetLyingDown(false);
    GORigidbody->SetUsesGravity(false);
}

void InteractableGravyObject::TryToGetUpNonHumanoid(bool useGravity, bool clearLyingAtOnce) {
    if (HasRagdoll() || !LyingDown) return;
    if (clearLyingAtOnce) SetLyingDown(false);
    Tweens::Kill(transform);
    if (combatActor) {
        combatActor->SetAnimatorEnabled(true);
        if (!combatActor->isActive) combatActor->PlayAnimation("Idle");
    }
    rise = TurnUpright(*this, 0.9f).BindTo(*this).OnComplete([this, clearLyingAtOnce] {
        if (!clearLyingAtOnce) CallLater(&InteractableGravyObject::SetLyingDownFalse, 0.1f);
    });
    if (!GORigidbody) return;
    GORigidbody->SetKinematic(!useGravity);
    GORigidbody->SetUsesGravity(useGravity);
    GORigidbody->SetFrozenAxes(Freeze::Rotation);
}

bool InteractableGravyObject::IsGettingUp() const {
    if (HasRagdoll()) return qelRagdoll->State() == RagdollState::BlendToAnim;
    // A vehicle may begin to drag the character meanwhile, or ice may stop it.
    return LyingDown && _getUpNonHumanoidAfterThrowRoutine.IsRunning() && !blockNormalize && !combatActor->freezed;
}

void InteractableGravyObject::SetLyingDown(bool value) {
    if (HasRagdoll()) return;
    LyingDown = value;
    OnLyingDownChanged(value);
}

// --- Every frame ---

void InteractableGravyObject::Update() {
    const bool mine = IsMine();
    if (_waitPushedTimer || _disabledChildCollidersTime > 0) UpdatePush();
    if (LevitationActive && !HasRagdoll()) SetRbKinematic(false);
    if (mine)
        UpdateOwner();
    else
        FollowOwner();
}

void InteractableGravyObject::UpdatePush() {
    if (_waitPushedTimer) {
        if (Time().RealNow() - _pushedTime <= _pushedStabilizeTime) return;
        _waitPushedTimer = false;
        _disabledChildCollidersTime = _disabledChildCollidersTimer;
        if (HasRagdoll()) return;
        const std::vector<Collider*> own = OwnColliders();
        for (Collider* collider : own) collider->SetEnabled(true);
        // Without a collider of its own the object would fall through the ground.
        if (!own.empty()) TempDisableChildColliders();
        _enableCollidersDelayed = true;
    } else if (_enableCollidersDelayed) {
        _enableCollidersDelayed = false;
    } else if ((_disabledChildCollidersTime -= Time().Delta()) <= 0) {
        if (HasRagdoll())
            _disabledChildColliders.clear();
        else
            EnableTempDisabledChildColliders();
    }
}

void InteractableGravyObject::UpdateOwner() {
    if (GameStatus::IsOnline()) {
        TakeWhatIsInTheWay();
        // Lets the object continue from this pose when another device takes control.
        ApplyOwnershipTransferSnapshotState(0);
    }
    GoOnFalling();
    heldByOwner.reset();
    if (combatActor) TryRestoreActorAfterRagdoll();
    // Saves time for thousands of objects at rest.
    if (!(setConvex || holded || automaticFreezeRotation) || !rb) return;
    if (setConvex && !staticConvex && meshCollider && meshCollider->IsConvex() == rb->IsKinematic())
        meshCollider->SetConvex(!rb->IsKinematic());
    if (holded && !rail && !blockNormalize && setRbKinematicOnCollision) {
        rb->SetFrozenAxes(rb->FrozenAxes() | Freeze::Rotation);
        if (waitKinematic) {
            StopAllRoutines();
            waitKinematic = false;
        }
    }
    if (automaticFreezeRotation)
        rb->SetFrozenAxes(GetFreezeRotation() ? rb->FrozenAxes() | Freeze::Rotation
                                              : rb->FrozenAxes() & ~Freeze::Rotation);
}

bool InteractableGravyObject::GetFreezeRotation() const {
    if (rail) return false;
    return (!isVehicle && ropes.empty()) || (combatActor && combatActor->typeOfActor == TypeOfActor::Allias);
}

void InteractableGravyObject::TempDisableChildColliders() {
    for (Collider* collider : GetComponentsInChildren<Collider>()) {
        if (&collider->gameObject == &gameObject || collider->IsTrigger() || !collider->Enabled()) continue;
        collider->SetEnabled(false);
        _disabledChildColliders.emplace_back(collider);
    }
}

void InteractableGravyObject::EnableTempDisabledChildColliders() {
    if (_disabledChildColliders.empty()) return;
    for (const Ref<Collider>& collider : _disabledChildColliders)
        if (collider) collider->SetEnabled(true);
    _disabledChildColliders.clear();
    for (Collider* collider : OwnColliders()) {
        collider->SetEnabled(false);
        collider->SetEnabled(true);
    }
}

void InteractableGravyObject::SetRbKinematic(bool on) {
    // The limbs of a ragdoll move instead, see QelRagdoll::UseLimbColliders.
    if (!on && HasRagdoll() && qelRagdoll->IsRagdolled()) return;
    if (GORigidbody && GORigidbody->IsKinematic() != on) GORigidbody->SetKinematic(on);
}

void InteractableGravyObject::Freeze(bool on) {
    if (on) StopRoutine(setKinematicRoutine);  // the routine clears `fixKinematic` at its end
    SetRbKinematic(on);
    fixKinematic = on;
}

bool InteractableGravyObject::IsFrozen() const { return fixKinematic && GORigidbody && GORigidbody->IsKinematic(); }

bool InteractableGravyObject::IsJoined() const {
    return rail || std::ranges::any_of(connectedObjects, [](const auto& other) { return bool(other); });
}

bool InteractableGravyObject::MaySettleOn(const Body* ground) const {
    const auto* below = ground ? ground->GetComponentInParent<InteractableGravyObject>(true) : nullptr;
    return !IsJoined() && !(below && below->vehicleMotion);
}

void InteractableGravyObject::SetRbGravity(bool on) {
    if (GORigidbody) GORigidbody->SetUsesGravity(on);
}

void InteractableGravyObject::SetRbVelocity(Vector3 velocity) {
    if (GORigidbody) GORigidbody->SetVelocity(velocity);
}

void InteractableGravyObject::AddForceToRigidbody(Vector3 force, ForceMode mode) {
    if (GORigidbody) GORigidbody->AddForce(force, mode);
}

void InteractableGravyObject::OnDestroy() {
    const LocalPlayer* player = LocalPlayer::Instance();
    IGravityGun* gun = player ? player->GravityGun() : nullptr;
    if (gun) gun->ClearDestroyedObject(*this);
    // Lets go of the objects tied to this one, too, unless the player carries one of them.
    if (holded && !(gun && std::ranges::count(GetTiedObjects(), gun->interactableGravyObject.Get()))) Throw();
    if (IsMine()) LeaveSpawned();
}

}  // namespace game
