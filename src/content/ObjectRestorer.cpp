#include "content/ObjectRestorer.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/kinds/CompositeCharacter.h"
#include "actors/kinds/FlyingEnemy.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "core/LoggerHelper.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavAgent.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/RoviroSpotsContainer.h"
#include "vehicles/IVehicle.h"
#include "weapons/BalloonGun.h"
#include "weapons/StickyRocket.h"
#include "weapons/Weld.h"
#include "world/Balloon.h"
#include "world/BuildingBlock.h"
#include "world/HouseFurnishing.h"

namespace game {

namespace {

bool IsSound(const Quaternion& turn) {
    const float length = turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w;
    return std::isfinite(length) && length > 0.5f;
}

// Whether the values of a record make sense, as files also come from other players. A thing that is glued onto a small
// vehicle has a larger scale relative to it.
bool IsSound(const AbstractSavedObject& record, const Ref<Transform>& frame) {
    constexpr float farthest = 1e5f, largest = 30;  // metres, times
    const Vector3 scale = frame ? Vector3::Scale(record.scale, frame->LossyScale()) : record.scale;
    return record.position.IsFinite() && record.position.Length() < farthest && IsSound(record.rotation) &&
           scale.IsFinite() && std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}) < largest;
}

bool IsSound(const BallonsPositions& hanging) {
    constexpr float farthest = 1000;  // metres from the part that it hangs on
    return hanging.position.IsFinite() && hanging.position.Length() < farthest;
}

bool IsSound(const SavedStickyRocket& rocket) {
    constexpr float most = 300;  // per cent or seconds, as much as the panel for these values allows
    const float settings[] = {rocket.PowerMultiplyer, rocket.StartDelay, rocket.WorkingTimer,
                              rocket.VerticalMultiplyer};
    return IsSound(rocket.PositionAndParent) && rocket.eulerAngles.IsFinite() &&
           std::ranges::all_of(settings, [](float setting) { return setting >= 0 && setting <= most; });
}

// Whether the object stays where it was put. Building parts always do; the records of plots don't say so.
bool IsFixed(const GameObject& object, const AbstractSavedObject& record) {
    return record.fixKinemtic || object.GetComponent<BuildingComponent>();
}

Vector3 ScaleOf(const AbstractSavedObject& record) {
    return record.scale == Vector3::Zero ? Vector3::One : record.scale;
}

// Whether an object at this point stands on the floor, or on a thing that stands there. `saved` is the object's place
// when the map was saved: an object on the ceiling of a lift's shaft is above the lift, but not on it.
bool IsAbove(const MovingFloor& floor, Vector3 point, Vector3 saved) {
    return std::ranges::any_of(floor.GetComponentsInChildren<Collider>(), [&](const Collider* part) {
        constexpr float high = 2.5f, beside = 0.05f;  // metres
        const Bounds bounds = part->GetBounds();
        if (part->IsTrigger() || point.y < bounds.Min().y || point.y > bounds.Max().y + high) return false;
        const Vector3 below = point.WithY(std::min(point.y, bounds.Max().y));
        if ((part->ClosestPoint(below) - below).WithY(0).Length() >= beside) return false;
        const RaycastHit between = Physics().Raycast({saved + Vector3::Up * 0.1f, Vector3::Down}, point.y - below.y,
                                                     Layer::Mask(Layer::Default), Triggers::Ignore);
        return !between || between.collider->GetComponentInParent<MovingFloor>();
    });
}

// Stands unseen in the place of an object that this game lacks, and saves it as it was read.
class KeptRecord : public SaveObject {
public:
    AbstractSavedObject record;

    std::optional<AbstractSavedObject> SaveData() const override { return record; }
};

}  // namespace

Pose ObjectRestorer::PlaceNow(const Pose& saved) const {
    const auto now = FindComponents<MovingFloor>(true);
    if (now.size() != floors.size()) return saved;
    for (size_t i = 0; i < now.size(); ++i) {
        if (!IsSound(floors[i].rotation)) continue;
        const Transform& floor = now[i]->transform;
        const Quaternion turn = floor.Rotation() * floors[i].rotation.Normalized().Inverse();
        const Vector3 place = floor.Position() + turn * (saved.position - floors[i].position);
        if (place.IsFinite() && IsAbove(*now[i], place, saved.position)) return {place, turn * saved.rotation};
    }
    return saved;
}

// Keeps the record of an object that this game lacks. Does nothing in rooms, where records belong to plots, which are
// stored in another way.
void ObjectRestorer::KeepRecord(const AbstractSavedObject& record, const Ref<Transform>& frame) {
    if (!wholeMap || GameStatus::IsOnline() || record.gameObjectType == GameObjectType::None) return;
    lacksSome = true;
    if (frame && frame->GetComponent<IVehicle>()) {
        GameObject::Create("Kept record", frame.Get()).AddComponent<GluedPart>().record = record;
        return;
    }
    GameObject& place = GameObject::Create("Kept record");
    place.GetTransform().SetPose(frame ? frame->TransformPoint(record.position) : record.position,
                                 frame ? frame->Rotation() * record.rotation : record.rotation);
    auto& kept = place.AddComponent<KeptRecord>();
    kept.record = record;
    kept.record.Number = 0;  // other objects are not tied to the missing one
    kept.record.Welds.clear();
    SaveManager::objectsToSave->emplace_back(kept);
    GameObjectManager::Instance()->placed.emplace_back(place);  // goes when the player clears the map
}

Task<GameObject*> ObjectRestorer::Spawn(const AbstractSavedObject& record, Ref<Transform> frame) {
    const std::string name(NameOf(record.gameObjectType));
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !IsSound(record, frame)) co_return nullptr;
    const std::string bundle = wholeMap ? record.Id : std::string();
    GameObject* original = nullptr;
    try {
        original = co_await registry->ConvertEnumToPrefab(record.gameObjectType, bundle);
    } catch (const std::exception& error) {
        LoggerHelper::LogError("[Spawner] " + std::string(error.what()));
    }
    if (!original) {
        LoggerHelper::LogError("[Spawner] Object you want spawn " + name + " is null");
        KeepRecord(record, frame);
        co_return nullptr;
    }
    Pose place{record.position, record.rotation.Normalized()};
    if (frame)
        place = {frame->TransformPoint(place.position), frame->Rotation() * place.rotation};
    else if (!record.fixKinemtic)  // frozen things hang where they are
        place = PlaceNow(place);
    const Placeable item{.gameObjectType = record.gameObjectType, .Id = bundle};
    co_return co_await registry->SpawnNewObject(Ref<GameObject>(original), place.position, place.rotation, false, false,
                                                item);
}

Task<GameObject*> ObjectRestorer::Restore(const AbstractSavedObject& record, Ref<Transform> frame) {
    try {
        Task<> state;
        const Ref<GameObject> object(co_await RestoreOne(record, frame, state));
        if (!state.IsDone()) states.push_back(state);
        if (object) co_await RestoreNested(object, record);  // only things directly on the vehicle can be glued on
        if (object && record.Number != 0) tied[record.Number] = {object, &record};
        auto* thing = object ? object->GetComponent<InteractableGravyObject>() : nullptr;
        if (wholeMap && thing && record.Levitates) levitating.emplace_back(thing);
        co_return object.Get();
    } catch (const std::exception& error) {  // a damaged record leaves out only its own object
        LoggerHelper::LogError(std::string("[Spawner] ") + error.what());
    }
    co_return nullptr;
}

Task<> ObjectRestorer::Finish() {
    for (const auto& [number, each] : tied)
        if (each.first) RestoreWelds(*each.first, each.second->Welds);
    for (const Task<>& state : states) {
        try {
            co_await state;
        } catch (const std::exception& error) {
            LoggerHelper::LogError(std::string("[Spawner] ") + error.what());
        }
    }
    states.clear();
    for (auto* house : FindComponents<HouseFurnishing>()) house->Look();  // things may stand on its furniture
}

Task<GameObject*> ObjectRestorer::RestoreOne(const AbstractSavedObject& record, Ref<Transform> frame, Task<>& state) {
    const Ref<GameObject> object(co_await Spawn(record, frame));
    if (!object) co_return nullptr;
    // The agent must begin its paths where the object is now, not where it was made.
    if (auto* agent = object->GetComponent<NavAgent>(); agent && frame) {
        agent->SetEnabled(false);
        agent->SetEnabled(true);
    }
    // Flyers stay at their height. In a composition, those that ice or death had brought down are well again and rise.
    if (auto* flyer = object->GetComponent<FlyingEnemy>())
        flyer->flyUpOnStart = !wholeMap && (record.dead || record.freezed);
    auto* thing = object->GetComponent<InteractableGravyObject>();
    if (thing && !thing->combatActor) {
        // A thing that had fallen over stays as it is: it has settled already.
        if (!thing->setRbKinematicOnCollision) thing->waitKinematic = true;
        thing->fixKinematic = IsFixed(*object, record);
        for (Body* body : object->GetComponentsInChildren<Body>())
            if (!body->IsKinematic()) {
                body->SetKinematic(true);
                if (!thing->fixKinematic || thing->rb != body) resting.emplace_back(body);
            }
    }
    SetUpBlock(*object, record);
    RestoreLook(*object, record);
    co_await RestoreAttachments(object, record);
    if (!object) co_return nullptr;
    auto* actor = object->GetComponent<CombatActorBase>();
    if (wholeMap && actor)
        actor->size.SetScale(ScaleOf(record));
    else if (wholeMap)
        object->GetTransform().SetLocalScale(ScaleOf(record));
    SaveObject::RestoreSavedActorType(actor, record);
    if (wholeMap) state = RestoreState(object, record, frame);
    co_return object.Get();
}

bool ObjectRestorer::RestoreVehicle(InteractableGravyObject& vehicle, const MovedCar& record) {
    if (!IsSound(record, {})) return false;
    const auto [position, rotation] = PlaceNow({record.position, record.rotation.Normalized()});
    vehicle.transform.SetLocalPose(position, rotation);
    // Files of earlier versions don't contain the size.
    if (record.scale != Vector3::Zero) vehicle.transform.SetLocalScale(record.scale);
    // The vehicle has landed where it began, and would go on turning upright as it stood there.
    Tweens::Kill(vehicle.transform);
    vehicle.waitKinematic = true;
    if (record.fixKinemtic) vehicle.Freeze(true);
    if (record.Levitates) levitating.emplace_back(vehicle);
    states.push_back(RestoreParts(vehicle.gameObject, record));
    return true;
}

Task<> ObjectRestorer::RestoreParts(Ref<GameObject> vehicle, const AbstractSavedObject& record) {
    co_await RestoreAttachments(vehicle, record);
    if (vehicle) co_await RestoreNested(vehicle, record);
}

// Whether this is an actor that hung on a rope, rail or weld when the map was saved. It is on its feet now, and would
// stay in the air even if nothing held it any more.
static bool StandsInAir(const InteractableGravyObject& thing) {
    const CombatActorBase* actor = thing.combatActor.Get();
    if (!actor || actor->dead || actor->Flies() || thing.fixKinematic || !thing.rb || !thing.rb->IsKinematic())
        return false;
    if (thing.HasRagdoll() && (thing.qelRagdoll->IsRagdolled() || actor->freezed)) return false;
    constexpr float near = 0.5f;  // metres
    return !FindGround({thing.transform.Position() + Vector3::Up * 0.1f, Vector3::Down}, near, &thing.transform);
}

Task<> ObjectRestorer::LetGo() {
    for (const auto& [number, each] : tied) {
        auto* thing = each.first ? each.first->GetComponent<InteractableGravyObject>() : nullptr;
        if (!wholeMap || !thing || each.second->Levitates || !StandsInAir(*thing)) continue;
        if (!thing->rail) thing->ActivatRagdoll();  // a rail holds characters by the body that they have upright
        thing->Throw();
    }
    for (const auto& thing : levitating)
        if (thing) thing->ApplyLevitation({});
    std::vector<std::pair<Ref<Body>, Pose>> places;
    for (const Ref<Body>& body : std::exchange(resting, {})) {
        if (!body) continue;
        const Pose place = body->transform.GetPose();
        const auto* thing = body->GetComponentInParent<InteractableGravyObject>();
        if (thing && thing->LevitationActive) continue;  // ApplyLevitation has set the body free
        const bool isTied = thing && !thing->ropes.empty();
        // A tied thing with nothing below it hangs on its rope, and may swing.
        if (wholeMap && (!isTied || Physics().Raycast({place.position + Vector3::Up * 0.02f, Vector3::Down}, 0.1f)))
            places.emplace_back(body, place);
        body->SetKinematic(false);
    }
    if (places.empty()) co_return;
    // Things that hang in the air fall 8 cm meanwhile, and things that lean on nothing begin to fall over. All others
    // only tremble, as towers do until their weight rests on all corners.
    for (int step = 0; step < 6; ++step) co_await NextPhysicsStep();
    std::erase_if(places, [](const auto& each) {
        constexpr float far = 0.03f, fast = 0.2f;  // metres, metres a second
        const auto& [body, place] = each;
        return !body || Vector3::Distance(body->transform.Position(), place.position) > far ||
               body->Velocity().Length() > fast;
    });
    for (const auto& [body, place] : places) body->transform.SetPose(place.position, place.rotation);
    for (const auto& [body, place] : places) body->Sleep();
}

// --- Looks ---

void ObjectRestorer::SetUpBlock(GameObject& object, const AbstractSavedObject& record) const {
    if (auto* block = object.GetComponent<BuildingBlock>()) {
        const auto& [material, color, scale, turn] = record.savedBuildingBlock;
        object.GetTransform().SetLocalScale(ScaleOf(record));
        CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingBlock::RestoreBlock, block,
                                                         {material, color.r, color.g, color.b, color.a, scale});
    } else if (auto* part = object.GetComponent<BuildingComponent>()) {
        CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, part, {true});
    }
}

void ObjectRestorer::RestoreLook(GameObject& object, const AbstractSavedObject& record) const {
    if (auto* actor = object.GetComponent<CombatActorBase>(); actor && !record.Bones.empty()) {
        BonesAdjustmentSet set;
        set.Bones = record.Bones;
        actor->size.SetProportions(set);
    }
    if (!SaveObject::IsCompositeObject(record.gameObjectType)) return;
    if (auto* actor = object.GetComponent<CombatActorBase>())
        CompositeCharacter::Build(*actor, record.savedCharacter);
    else if (auto* parts = object.GetTransform().GetComponentInChildren<CompositeCharacter>(true))
        parts->BuildCharacter(record.savedCharacter);
}

// --- Things that hung on the object ---

Task<> ObjectRestorer::RestoreAttachments(Ref<GameObject> object, const AbstractSavedObject& record) const {
    // Balloons make people limp, except frozen ones. The ice itself comes later, see RestoreState.
    auto* actor = object->GetComponent<CombatActorBase>();
    const bool isStiff = actor && record.freezed && !record.ragdolled;
    if (isStiff) actor->freezed = true;
    if (wholeMap)
        for (const BallonsPositions& saved : record.ballonsPositions) {
            Transform* part = IsSound(saved) ? object->GetTransform().FindChildByName(saved.parentName) : nullptr;
            if (!part) continue;
            const Vector3 knot = part->TransformPoint(saved.position);
            Balloon* balloon = BalloonGun::SetUpBallon(*part, knot, saved.position, true);
            if (balloon) balloon->Paint(saved.Color);
        }
    if (isStiff) actor->freezed = false;
    co_await AddRockets(object, record.rocketsPositions);
}

Task<> ObjectRestorer::AddRockets(Ref<GameObject> object, const std::vector<SavedStickyRocket>& rockets) {
    if (rockets.empty()) co_return;
    GameObject* original = co_await GameObjectManager::Instance()->ConvertEnumToPrefab(GameObjectType::StickyRocket);
    if (!original || !object) co_return;
    for (const SavedStickyRocket& saved : rockets)
        if (Transform* part =
                IsSound(saved) ? object->GetTransform().FindChildByName(saved.PositionAndParent.parentName) : nullptr) {
            auto* rocket = Instantiate(*original, part).GetComponent<StickyRocket>();
            rocket->block = true;
            rocket->SetUpRocketFromSave(saved);
        }
}

Task<> ObjectRestorer::RestoreNested(Ref<GameObject> vehicle, const AbstractSavedObject& record) {
    for (const AbstractSavedObject& nested : record.abstractNestedObjects) {
        const Ref<Transform> frame(vehicle->GetTransform());
        Task<> state;
        const Ref<GameObject> prop(co_await RestoreOne(nested, frame, state));
        if (!state.IsDone()) co_await state;
        if (!vehicle) co_return;
        if (!prop) continue;
        if (wholeMap) {  // the vehicle's scale applies as well
            Transform& place = prop->GetTransform();
            place.SetLocalScale(Vector3::Scale(place.LocalScale(), vehicle->GetTransform().LossyScale()));
        }
        const auto* thing = prop->GetComponent<InteractableGravyObject>();
        const bool limp = thing && thing->HasRagdoll() && thing->qelRagdoll->IsRagdolled() && thing->rootBone;
        if (auto* platform = vehicle->GetComponent<IVehicle>())
            GameObjectManager::ConnectPropsToPlatform(*platform, limp ? thing->rootBone->gameObject : *prop);
    }
}

GameObject* ObjectRestorer::Find(int number) const {
    const auto found = tied.find(number);
    return found == tied.end() ? nullptr : found->second.first.Get();
}

// Returns the body of the map to which this one was welded. Null if the map begins with that body elsewhere.
static Body* FindOnMap(const Body& welded, const SavedWeld& weld) {
    constexpr float near = 0.3f;  // metres; a weld may have bent
    if (!IsSound(weld.rotation)) return nullptr;
    const Quaternion turn = welded.transform.Rotation() * weld.rotation.Normalized().Inverse();
    const Vector3 place = welded.transform.Position() - turn * weld.position;
    HouseFurnishing::ShowAt(place);
    for (Body* body : FindComponents<Body>())
        if (body->Name() == weld.otherPart && Vector3::Distance(body->transform.Position(), place) < near &&
            !body->GetComponentInParent<SaveObject>())
            return body;
    return nullptr;
}

void ObjectRestorer::RestoreWelds(const GameObject& object, const std::vector<SavedWeld>& welds) const {
    if (GameStatus::IsOnline()) return;  // the tool gun welds nothing there, either
    const auto find = [](const GameObject* from, const std::string& part) -> Body* {
        const Transform* place = from ? from->GetTransform().FindChildByName(part) : nullptr;
        return place ? place->GetComponent<Body>() : nullptr;
    };
    for (const SavedWeld& weld : welds) {
        Body* first = find(&object, weld.part);
        if (!first) continue;
        Body* second = weld.other == 0 ? FindOnMap(*first, weld) : find(Find(weld.other), weld.otherPart);
        if (!second) continue;
        const Weld& made = Weld::Join(*first, *second);
        if (auto* joint = made.DirectJoint()) SetRest(*joint, weld.position, weld.rotation, weld.other == 0);
    }
}

void ObjectRestorer::SetRest(Joint& joint, Vector3 position, Quaternion rotation, bool onMap) {
    const float farthest = onMap ? 1 : 10;  // metres; only a damaged file would pull the bodies farther
    const Pose found = joint.Rest();
    if (!IsSound(rotation) || !(Vector3::Distance(found.position, position) < farthest)) return;
    constexpr float bent = 20;  // degrees
    if (onMap && Quaternion::Angle(found.rotation, rotation) > bent) return;
    joint.SetRest({position, rotation.Normalized()});
}

// --- Its state ---

// Puts a music figure back onto its spot, where it goes on singing.
static void PutOnSpot(GameObject& object, const RoviroData& place) {
    namespace Music = Code::Logic::DedevuzMod;
    auto* figure = object.GetComponent<Music::Roviro>();
    const auto* spots = Music::RoviroSpotsContainer::Instance();
    const auto kind = Music::RoviroType(place.RoviroType);
    if (!figure || !spots || place.SpotNumber == -1 || kind == Music::RoviroType::None || kind != figure->Type())
        return;
    if (auto* spot = spots->GetRoviroSpot(place.SpotNumber, kind)) spot->Restore(*figure);
}

// Gives a dead creature the pose in which it was saved, so that it doesn't fall over again.
static void LayDown(CombatActorBase& actor, InteractableGravyObject& thing, bool wasKnockedOver) {
    if (wasKnockedOver) {
        thing.waitKinematic = true;  // otherwise it would be turned upright when it touches the ground
    } else if (actor.anim) {
        actor.anim->Play("mixamo_com_dead", -1, 1);
        actor.anim->Advance(0);
    }
    actor.SetAnimatorEnabled(false);
}

// Puts the limbs of a limp character where they were. `hips`: their saved place as it is now, see PlaceNow. Files of
// earlier versions don't contain limbs.
static void LayLimbs(const QelRagdoll& ragdoll, const AbstractSavedObject& record, const Pose& hips) {
    const std::vector<Ref<Body>>& limbs = ragdoll.rigidBodies;
    const auto isSound = [&](const SavedLimb& limb) {
        constexpr float largest = 100;  // metres from the hips, for a giant
        return IsSound(limb.rotation) && Vector3::Distance(limb.position, record.rootBonePos) < largest;
    };
    if (record.Limbs.size() != limbs.size() || !std::ranges::all_of(record.Limbs, isSound)) return;
    for (size_t i = 0; i < limbs.size(); ++i) {
        const auto& [position, rotation] = record.Limbs[i];
        if (limbs[i])
            limbs[i]->transform.SetPose(hips.position + hips.rotation * (position - record.rootBonePos),
                                        hips.rotation * rotation.Normalized());
    }
}

Task<> ObjectRestorer::RestoreState(Ref<GameObject> object, const AbstractSavedObject& record, Ref<Transform> frame) {
    const Ref<InteractableGravyObject> thing(object->GetComponent<InteractableGravyObject>());
    const Ref<CombatActorBase> actor(object->GetComponent<CombatActorBase>());
    if (!actor) co_return;
    if (!NameOf(record.Behaviour).empty()) actor->SelectedBehaviorType = record.Behaviour;
    const double end = Time().RealNow() + 3;  // real time; one object with a fault must not hold up all others
    while (actor && !actor->interactableGravyObject && Time().RealNow() < end) co_await NextFrame();
    const auto isReady = [&] { return !thing || !thing->qelRagdoll || thing->qelRagdoll->inited; };
    while (actor && !isReady() && Time().RealNow() < end) co_await NextFrame();
    if (!actor || !object) co_return;
    const bool lies = record.ragdolled && thing && thing->HasRagdoll() && record.rootBonePos.IsFinite();
    const bool isGlued = frame && frame->GetComponent<IVehicle>();
    if (!frame && (lies || (record.dead && record.rootBonePos.IsFinite() && record.rootBonePos != Vector3::Zero))) {
        // A dead or lying actor may be away from the place where he stood, perhaps on another floor.
        Vector3 place = PlaceNow({record.rootBonePos, {}}).position;
        const float stood = object->GetTransform().Position().y;
        if (std::abs(place.y - stood) < 2 * record.scale.y) place.y = stood;
        object->GetTransform().SetPosition(place);
    }
    if (thing && record.fixKinemtic) thing->Freeze(true);
    if (record.dead && thing && !thing->HasRagdoll()) LayDown(*actor, *thing, record.ragdolled);
    if (record.dead)
        actor->Die(false, false, true);
    else if (lies)
        thing->ActivatRagdoll();
    // A dead creature rests already, and falls by itself if it isn't on the ground. If all fell at once, heaps of them
    // would be flung apart.
    if (record.dead && thing && !thing->HasRagdoll()) thing->SetRbKinematic(true);
    if (lies && thing->qelRagdoll->IsRagdolled()) {
        // In a composition, the limbs of those who aren't glued to a vehicle refer to the room where it was built.
        if (isGlued)
            LayLimbs(*thing->qelRagdoll, record,
                     {frame->Position() + frame->Rotation() * record.rootBonePos, frame->Rotation()});
        else if (!frame)
            LayLimbs(*thing->qelRagdoll, record, PlaceNow({record.rootBonePos, {}}));
        for (const Ref<Body>& limb : thing->qelRagdoll->rigidBodies) {
            if (!limb) continue;
            limb->SetKinematic(true);
            resting.push_back(limb);
        }
        // The joints of a ragdoll are loose at first. Those of somebody who becomes part of a vehicle are firm at once.
        if (!isGlued) co_await Seconds(0.5f);
        if (!actor || !object) co_return;
    }
    if (record.virus) actor->Virus(false);
    if (record.immortal) actor->Immortal();
    PutOnSpot(*object, record.roviroData);
    if (!record.freezed || isGlued) co_return;  // parts of vehicles are no actors any more
    co_await actor->StartRoutine(actor->DelayFreeze(record.freezeType));
    if (thing && thing->GORigidbody && !thing->GORigidbody->IsKinematic()) resting.push_back(thing->GORigidbody);
}

}  // namespace game
