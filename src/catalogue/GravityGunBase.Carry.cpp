#include "catalogue/GravityGunBase.h"

#include <algorithm>
#include <utility>

#include "actors/CombatActorBase.h"
#include "catalogue/CarryMath.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/Roviro.h"
#include "modes/party/repo/Cart.h"
#include "player/LocalPlayer.h"
#include "scene/RoviroModel.h"
#include "world/BuildingComponent.h"
#include "world/Cell_Building.h"
#include "world/WayOut.h"

namespace game {

// LocalPlayer::Instance() is never null here, as a player holds the gun.
static Vector3 FeetOfPlayer() { return LocalPlayer::Instance()->TargetTransform().Position(); }

void GravityGunBase::ForgetHold() {
    interactableGravyObject = {};
    interactRb = {};
    interactObject = {};
}

namespace {

// Keeps a swung or thrown body from passing through walls between two physics steps: it switches on continuous
// collision where that is needed, and removes itself when the body rests.
class StaysBeforeWalls : public Component {
public:
    void PhysicsStep() override {
        // Gluing a moving thing onto a vehicle takes its body away.
        if (!GetComponent<Body>()) return Destroy(*this);
        Body& body = *GetComponent<Body>();
        const auto* thing = GetComponentInParent<InteractableGravyObject>(true);
        const bool isHeld = thing && thing->holded;
        const bool rests = !isHeld && (body.IsSleeping() || body.IsKinematic());
        // The speed of the throw is known one step later.
        const bool isThrown = std::exchange(wasHeld, isHeld) && !isHeld;
        // The ray starts at the body's middle, so a body that is dragged along the ground still slides over low things.
        body.SetContinuous(!rests && (isThrown || MeetsSomething(body)));
        if (rests) Destroy(*this);
    }

private:
    static bool MeetsSomething(const Body& body) {
        const Vector3 way = body.Velocity() * Time().PhysicsStep();
        if (way == Vector3::Zero) return false;
        const auto hits = Physics().RaycastAll({body.WorldCenterOfMass(), way.Normalized()}, way.Length(), QueryLayers,
                                               Triggers::Ignore);
        return std::ranges::any_of(hits, [&](const RaycastHit& hit) { return hit.body != &body; });
    }

    bool wasHeld = true;
};

}  // namespace

void GravityGunBase::Hold(Body* body, Transform& followed, Vector3 hitPoint) {
    interactRb = Ref<Body>(body);
    interactObject = Ref<Transform>(followed);
    objectHitPoint = hitPoint;
    hitPointDir = objectHitPoint - followed.Position();
    InteractableGravyObject* object = interactableGravyObject.Get();
    if (object && object->HasRagdoll()) {
        object->holdedBone = interactRb;  // on other devices the character hangs by this bone
    } else if (body && !body->GetComponent<StaysBeforeWalls>() && !body->GetComponent<Logic::RepoMazeMod::Cart>()) {
        body->gameObject.AddComponent<StaysBeforeWalls>();  // a cart would stop at the loot inside it
    }
}

// --- Grab ---

namespace {

// Returns what the crosshair points at, or else a thing that the ray just misses.
RaycastHit FindTarget(const Camera& camera, const CanvasRect* crosshair, uint32_t layers) {
    const Vector2 middle = camera.PictureSize() * 0.5f;
    const Ray ray = camera.ScreenPointToRay(crosshair ? Vector2(crosshair->transform.Position()) : middle);
    const RaycastHit hit = Physics().Raycast(ray, INFINITY, layers, Triggers::Ignore);
    return hit ? hit : Physics().SphereCast(ray, 1, INFINITY, layers, Triggers::Ignore);
}

// Returns the thing that a part belongs to, or null. The model of a music figure stands for the figure, which is
// activated first.
InteractableGravyObject* ThingOf(Component& part) {
    if (auto* object = part.GetComponentInParent<InteractableGravyObject>()) return object;
    const RoviroModel* model = part.GetComponent<RoviroModel>();
    if (!model || !model->Roviro) return nullptr;
    model->Roviro->EnableObject();
    InteractableGravyObject* figure = model->Roviro->GravyObject();
    if (figure && IsShared(figure->gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::RoviroEnableObject, figure, {},
                                                         Target::Others.LatestOnly());
    return figure;
}

}  // namespace

Task<> GravityGunBase::Pick(Ref<Camera> camera, Ref<CanvasRect> crosshair, uint32_t layers) {
    LetGo();  // ends an earlier hold: a second finger may have pressed the button, or the key
    _camera = camera;
    if (!camera) co_return;
    const RaycastHit hit = FindTarget(*camera, crosshair.Get(), layers);
    if (!hit) co_return;
    Component& touched = hit.body ? static_cast<Component&>(*hit.body) : *hit.collider;
    InteractableGravyObject* object = ThingOf(touched);
    if (object && !MayHold(*object, touched)) {
        if (!buildingMode) interactableGravyObject = {};
        co_return;
    }
    if (object && object->Tag() == "Buildings" && object->GetComponent<BuildingComponent>()) {
        if (!GrabBuildingPart(*object)) {
            interactableGravyObject = {};
            co_return;
        }
        const SaveObject* saved = object->GetComponent<SaveObject>();
        if (GameObjectManager* registry = GameObjectManager::Instance(); registry && saved)
            co_await registry->SetCurrentGO(saved->gameObjectType, true);
        co_return;
    }
    if (buildingMode) SwitchBuildingMode(false);
    interactableGravyObject = {};
    if (object && MayTakeThing(*object, touched)) Take(*object, touched, hit);
}

static bool HoldsSomebody(const InteractableGravyObject& object) {
    const auto* cell = object.GetComponent<Cell_Building>();
    return cell && (!cell->IsEmpty() || cell->HoldsPlayer());
}

bool GravityGunBase::MayTakeThing(const InteractableGravyObject& object, const Component& touched) const {
    if (object.block) return false;
    if (red && (!object.ropes.empty() || object.rail)) return false;
    const bool lies = object.qelRagdoll && object.qelRagdoll->State() == RagdollState::Ragdolled;
    if (lies && &touched.transform == &object.transform) return false;  // a limp body can only be grabbed by its limbs
    return object.combatActor || !HoldsSomebody(object);
}

void GravityGunBase::Take(InteractableGravyObject& object, Component& touched, const RaycastHit& hit) {
    interactableGravyObject = object;
    TakeFromOthers(object);
    const CombatActorBase* actor = object.combatActor.Get();
    if (object.qelRagdoll && object.qelRagdoll->State() == RagdollState::Animated) {
        Hold(object.Grab(true), object.transform, hit.point);
    } else {
        // Dead characters are dragged by the limb that was hit.
        const bool corpse = actor && actor->dead && (object.Tag() == "Allies" || actor->hasHumanoidSkeleton);
        Body* body = corpse ? hit.body.Get() : object.Grab(true);
        const bool limp = object.qelRagdoll && object.qelRagdoll->IsRagdolled();
        Hold(body && limp ? hit.body.Get() : body, touched.transform, hit.point);
    }
    if (interactMode == InteractMode::Transform && interactRb) interactRb->SetKinematic(true);
    _movingRepoCart = object.GetComponent<Logic::RepoMazeMod::Cart>() != nullptr;
    distToObject = Vector3::Distance(_camera->transform.Position(), objectHitPoint);
    if (_movingRepoCart)  // the cart rolls in front of the player's feet
        distToObject = std::max(2.6f, Vector3::Distance(FeetOfPlayer(), touched.transform.Position()));
}

bool GravityGunBase::GrabBuildingPart(InteractableGravyObject& object) {
    BuildingComponent& part = *object.GetComponent<BuildingComponent>();
    if (red || HoldsSomebody(object) || !ModeRules::Current().TryToBuild(object.transform.Position())) return false;
    if (currentBuildingComponent != &part) ResetBuildingComponent();
    currentBuildingComponent = Ref<BuildingComponent>(part);
    TakeFromOthers(object);
    stoodAt = {};
    if (part.buildingInstalled) stoodAt = {object.transform.Position(), object.transform.Rotation()};
    CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, &part, {false},
                                                     Target::All.LatestOnly());
    HoldGhost(part);
    buildingMode = true;
    return true;
}

void GravityGunBase::TakeFromOthers(InteractableGravyObject& object) {
    takenAt = Time().RealNow();
    controls = object.IsMine();
    if (!controls) object.TakeOver();
}

// Whether another player has taken the object, or the server did not give it to this player.
bool GravityGunBase::HasLostControl() {
    constexpr float patience = 2;  // seconds after which the server has certainly answered
    if (!interactableGravyObject) return false;
    if (interactableGravyObject->IsMine()) {
        controls = true;
        return false;
    }
    return controls || Time().RealNow() > takenAt + patience;
}

// Ends the hold without a throw: another player controls the object now, and it stays as it is.
void GravityGunBase::DropWithoutThrow() {
    if (currentBuildingComponent) {
        currentBuildingComponent = {};
        buildingMode = false;
        stoodAt = {};
    }
    if (interactableGravyObject)
        for (InteractableGravyObject* tied : interactableGravyObject->GetTiedObjects())
            if (tied->holded && tied->IsMine()) tied->Throw();  // the other player has taken only what was in the beam
    ForgetHold();
    drawLaser = false;
    if (gravityLaser) gravityLaser->gameObject.SetActive(false);
    if (lightening) lightening->SetActive(false);
}

// --- Carry ---

void GravityGunBase::GravityGun(bool pressed, Camera& camera) {
    if (HasLostControl()) DropWithoutThrow();
    if (!pressed && !buildingMode) {
        blockCheck = false;
        Throw();
        if (gravyButtonWasPressed && Own().gameObject.ActiveInHierarchy() && !red)
            checkBuildingRoutine = Own().StartRoutine(CheckBuildingMode());
        gravyButtonWasPressed = false;
        return;
    }
    gravyButtonWasPressed = true;
    if (!interactObject) return;
    if (!red && gravityLaser) gravityLaser->gameObject.SetActive(true);
    if (red && !buildingMode && lightening) lightening->SetActive(true);
    const Vector3 forward = camera.transform.Forward();
    const Vector3 target = _movingRepoCart
                               ? FeetOfPlayer() + forward * distToObject
                               : camera.transform.Position() + forward * (red ? distToObjectInRedMode : distToObject);
    drawLaser = true;
    PosObject(target);
}

void GravityGunBase::PosObject(Vector3 target) {
    if (interactMode == InteractMode::Transform) {
        const float part = Math::Clamp01(moveObjectSpeed * 3 * Time().RealDelta());
        interactObject->SetPosition(Vector3::Lerp(interactObject->Position(), target - hitPointDir, part));
    } else if (!buildingMode || !PosBuildingPart(target)) {
        CarryBody(target);
    }
    if (interactObject) objectHitPoint = interactObject->Position() + hitPointDir;
}

void GravityGunBase::CarryBody(Vector3 target) {
    const InteractableGravyObject* object = interactableGravyObject.Get();
    if (object && !object->fixKinematic) {
        if (!interactRb) {
            Throw();
            return;
        }
        interactRb->SetKinematic(false);
    }
    if (!interactRb || interactRb->IsKinematic()) return;
    interactRb->SetUsesGravity(false);
    if (_movingRepoCart) {
        interactRb->SetVelocity(CarryMath::CarryVelocity(target - interactRb->Position(), moveObjectSpeed * 1.8f));
    } else {
        const float gain = red || buildingMode ? 3.0f : 1.0f;
        interactRb->SetAngularVelocity(
            Vector3::Lerp(interactRb->AngularVelocity(), Vector3::Zero, Time().PhysicsStep()));
        Vector3 velocity =
            CarryMath::CarryVelocity(target - hitPointDir - interactRb->Position(), moveObjectSpeed * gain);
        // A faster limb would tear away from the rest of the body.
        if (interactRb->Layer() == Layer::Ragdoll) velocity = Vector3::ClampLength(velocity, 20);
        interactRb->SetVelocity(velocity);
    }
    const float speed = interactRb->Velocity().Length();
    // Characters that are tied to what the gun moves would hold it like posts while they stand.
    if (object && speed > 0.5f)
        for (InteractableGravyObject* tied : object->GetTiedObjects())
            if (!tied->rail && tied->IsMine()) tied->ActivatRagdoll();
    const bool swung = speed > (red ? 0.5f : 10.0f);
    if (swung && object && object->qelRagdoll && interactRb->Layer() != Layer::Ragdoll && !object->rail)
        TryToActivateRagdoll();
}

// Moves the held part along the aim. Returns true if it has snapped to another part and is in its place.
bool GravityGunBase::PosBuildingPart(Vector3& target) {
    BuildingComponent* part = currentBuildingComponent.Get();
    if (!part || !lineStart) return false;
    target = lineStart->Position() + lineStart->Forward() * distToObjectInBuildingMode;
    if (!componentToSnap && !part->componentToSnap) {
        const Vector3 toPlayer = (FeetOfPlayer() - part->transform.Position()).WithY(0);
        part->transform.SetRotation(Quaternion::LookRotation(toPlayer.Normalized()) *
                                    Quaternion::Euler(-part->rotationOffset.x, part->rotationOffset.y, 0));
    }
    RaycastHit hit;
    const bool aims = TryGetHit(hit);
    if (hit && Vector3::Distance(hit.point, lineStart->Position()) < distToObjectInBuildingMode) target = hit.point;
    BuildingComponent* other = aims ? hit.collider->GetComponentInParent<BuildingComponent>() : nullptr;
    // Cells, blocks and other parts that never join others stand on floors as on the ground.
    const bool standsOnIt = part->ableToSnapTo.empty() && hit.normal.y >= 0.8f;
    if (other && other != part && !standsOnIt) {
        componentToSnap = part->componentToSnap = Ref<BuildingComponent>(other);
        const Vector3 place = part->Positioning(other->GetNearestSnapPoint(hit.point), *other, hit);
        if (place != Vector3::Zero) {
            part->transform.SetPosition(place);
            FreezeOnPart();
            return true;
        }
    } else if (aims && other != part && hit.distance < 15) {
        // The part stands where the player looks, 3 cm in the ground so that there is no gap.
        if (Vector3::Distance(hit.point, part->transform.Position()) > 6) part->transform.SetPosition(hit.point);
        target = hit.point - Vector3::Up * 0.03f;
    }
    // Moves the part to its place at once if it is stuck behind the ground or another thing.
    const Vector3 place = part->transform.Position();
    const auto isHidden = [&] {
        const Vector3 eyes = LocalPlayer::Instance()->Eyes()->transform.Position();
        return bool(Physics().Linecast(eyes, place + Vector3::Up * 0.5f, layerMask));
    };
    const auto isCaught = [&] {
        return interactRb && interactableGravyObject && interactRb->Velocity().Length() < 0.5f &&
               !LiesInSomething(*interactableGravyObject, target - place);
    };
    if (Vector3::Distance(place, target) > 1 && (isHidden() || isCaught())) part->transform.SetPosition(target);
    componentToSnap = part->componentToSnap = {};
    return false;
}

void GravityGunBase::FreezeOnPart() {
    if (!interactRb) return;
    interactRb->SetVelocity({});
    interactRb->SetAngularVelocity({});
    interactRb->SetKinematic(true);
    interactRb->SetUsesGravity(false);
}

// Makes a character that is swung go limp, and holds it by the limb nearest to the beam.
void GravityGunBase::TryToActivateRagdoll() {
    const CombatActorBase* actor = interactableGravyObject->combatActor.Get();
    if (actor && actor->freezed) return;
    const uint32_t limbs = Layer::Mask(Layer::Ragdoll);
    const auto near = Physics().OverlapSphere(objectHitPoint, 1.5f, limbs);
    if (near.empty() || !near.front()->transform.IsChildOf(interactRb->transform)) return;
    const RaycastHit hit = Physics().Linecast(objectHitPoint, near.front()->GetBounds().center, limbs);
    if (!hit) return;
    interactRb->SetKinematic(true);
    CustomGameplayTools::InvokeActionForAllGameTypes(&InteractableGravyObject::ActivatRagdoll,
                                                     interactableGravyObject.Get(), {}, Target::All);
    Hold(hit.body.Get(), hit.collider->transform, hit.point);
    if (_camera) distToObject = Vector3::Distance(_camera->transform.Position(), hit.point);
}

// Creatures and limp people would fall all the same as soon as they are released, and levitating things rise.
bool GravityGunBase::HoldsWhatCanFreeze() const {
    const InteractableGravyObject* held = interactableGravyObject.Get();
    if (!held || !held->isKinematicable || held->LevitationActive) return false;
    if (held->HasRagdoll()) return !held->qelRagdoll->IsRagdolled();
    return !held->combatActor || held->GetComponent<Code::Logic::DedevuzMod::Roviro>();
}

// --- Letting go ---

void GravityGunBase::Throw() {
    const Ref<InteractableGravyObject> object = interactableGravyObject;
    if (LetGo() && red && _camera) Fling(*object);
}

// Returns whether the gun held an object that still exists.
bool GravityGunBase::LetGo() {
    _movingRepoCart = false;
    drawLaser = false;
    const Ref<InteractableGravyObject> object = interactableGravyObject;
    if (!object || buildingMode) return false;
    if (gravityLaser) gravityLaser->gameObject.SetActive(false);
    if (lightening) lightening->SetActive(false);
    const Ref<Body> held = interactRb;
    ForgetHold();
    if (!held) return false;
    if (const float haste = CarryMath::Haste(); haste > 1.01f) held->SetVelocity(held->Velocity() / haste);
    object->Throw();
    // Throw() restores the gravity of the object's main body, but not that of a limb that was held.
    if (held && held->Layer() == Layer::Ragdoll) held->SetUsesGravity(!object->LevitationActive);
    return bool(object);
}

void GravityGunBase::Fling(InteractableGravyObject& object) const {
    object.slung = true;
    const auto bodies = object.GetComponentsInChildren<Body>();
    float mass = 0;
    for (const Body* body : bodies) mass += body->Mass();
    const Vector3 impulse =
        _camera->transform.Forward() * (throwForce * CarryMath::ThrowMultiplier(object, mass, minForceMult));
    for (Body* body : bodies) {
        // All limbs get the same speed, as light ones would tear off otherwise.
        const float share = object.HasRagdoll() ? body->Mass() * float(bodies.size()) / mass : 1;
        body->AddForce(impulse * share, ForceMode::Impulse);
    }
    OnFlung(object);
}

void GravityGunBase::ClearDestroyedObject(InteractableGravyObject& object) {
    if (interactableGravyObject != &object) return;
    if (!buildingMode) return Throw();
    if (!Own().gameObject.IsDestroying() && Own().gameObject.ActiveInHierarchy()) Own().StartRoutine(TakeNextPart());
}

// Takes the next part of the same kind when the one in the hand was destroyed, such as a wall that burned.
Routine GravityGunBase::TakeNextPart() {
    co_await NextFrame();
    if (buildingMode && !currentBuildingComponent && !awaitsPart) SwitchBuildingMode(true);
}

void GravityGunBase::Release() {
    _movingRepoCart = drawLaser = false;
    if (!interactableGravyObject) return;
    if (gravityLaser) gravityLaser->gameObject.SetActive(false);
    if (lightening) lightening->SetActive(false);
    ForgetHold();
    if (_camera) GravityGun(false, *_camera);
}

}  // namespace game
