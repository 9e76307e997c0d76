#include <algorithm>
#include <cfloat>

#include "actors/ActorBehaviorUI.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "catalogue/ragdoll/QelThirdPersonChCtrler.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/data/Preferences.h"
#include "engine/nav/NavObstacle.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "online/play/ResourcesManager.h"
#include "online/session/DamageData.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/TransferOwnershipManager.h"
#include "online/vehicles/RoomVehicles.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "services/AnalticsManager.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/MyRope.h"
#include "weapons/Rail.h"
#include "world/BurnableObject.h"
#include "world/WayOut.h"

namespace game {

namespace {

constexpr const char* shellTemplate = "RealtimeAssetBundleHandler";

const CombatActorBase* ActorOf(const GameObject& original) { return original.GetComponent<CombatActorBase>(); }

GameObject* MakeShell(Vector3 position, Quaternion rotation, bool roomObject) {
    GameObject* shell = roomObject ? Realtime().InstantiateForRoom(shellTemplate, position, rotation)
                                   : Realtime().Instantiate(shellTemplate, position, rotation);
    auto* ownership = TransferOwnershipManager::Instance();
    if (shell && ownership) ownership->RegisterTrackedView(ViewOf(*shell));
    return shell;
}

bool HasActorTag(const GameObject& original) { return original.Tag() == "Allies" || original.Tag() == "Enemy"; }

// The body of the player who places things; null if there is none.
const Transform* PlacingPlayer() {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? &player->TargetTransform() : nullptr;
}

void RemoveNow(std::initializer_list<Component*> parts) {
    for (Component* part : parts)
        if (part) DestroyNow(*part);
}

// Ties a limp character to a vehicle by the limb that was hit by the glue, and makes its body a part of the vehicle.
void TieLimb(GameObject& vehicle, const char* tag, GameObject& limb, const QelRagdoll& ragdoll) {
    vehicle.AddComponent<FixedJoint>([&](FixedJoint& joint) {
        // A limb is held firmly only if the joint is where the limb is.
        joint.anchor = vehicle.GetTransform().InverseTransformPoint(limb.GetTransform().Position());
        joint.Connect(limb.GetComponent<Body>());
    });
    for (const Ref<Body>& part : ragdoll.rigidBodies) {
        if (!part) continue;
        part->gameObject.SetLayer(Layer::GravyGunObject);
        part->gameObject.SetTag(tag);
    }
}

// Lets the vehicle pull what its new part was tied to.
void HandOverTies(InteractableGravyObject& part, InteractableGravyObject& vehicle) {
    for (const Ref<MyRope>& rope : std::vector(part.ropes))
        if (rope) rope->Move(part, vehicle);
    for (const Ref<Rail>& rail : std::vector(part.AllRails))
        if (rail) rail->Move(part, vehicle);
}

// Keeps in the record of a new part how its character lies. Positions and rotations become relative to the vehicle.
void SavePose(AbstractSavedObject& record, const AbstractSavedObject& lying, const Transform& vehicle) {
    const Quaternion turn = vehicle.Rotation().Inverse();
    const auto relative = [&](Vector3 position) { return turn * (position - vehicle.Position()); };
    record.dead = lying.dead;
    record.ragdolled = lying.ragdolled;
    record.rootBonePos = relative(lying.rootBonePos);
    for (const auto& [position, rotation] : lying.Limbs) record.Limbs.push_back({relative(position), turn * rotation});
}

// Removes the components that move a character or a prop by itself.
void MakeLifelessPart(GameObject& object, CombatActorBase* actor) {
    if (!actor) {
        for (NavObstacle* obstacle : object.GetComponents<NavObstacle>()) DestroyNow(*obstacle);
        // From now on flames that touch the prop light the vehicle.
        auto* wood = object.GetComponent<BurnableObject>();
        if (wood) wood->SyncFire(false);
        RemoveNow({wood, object.GetComponent<Body>(), object.GetComponent<InteractableGravyObject>()});
        return;
    }
    for (CarEnterTrigger* zone : object.GetComponentsInChildren<CarEnterTrigger>(true)) DestroyNow(*zone);
    RemoveNow({object.GetComponent<NavAgent>(), object.GetComponent<CombatActorHealth>(),
               object.GetComponent<QelRagdoll>(),
               object.GetComponent<Tessiq::Flomerant::Scripts::Charachter::QelThirdPersonBase>(),
               object.GetComponent<CharacterController>(), object.GetComponent<InteractableGravyObject>(),
               object.GetComponent<Body>(), actor});
}

}  // namespace

GameObject* GameObjectManager::SpawnRoomVehicle(Vector3 position, Quaternion rotation) {
    const RoomVehicle* vehicle = RoomVehicle::Find(currentItem.roomVehicle);
    GameObject* made =
        vehicle ? TarnwickOnline::ResourcesManager::Instantiate(vehicle->Template(), position, rotation) : nullptr;
    if (made) placed.emplace_back(*made);
    return made;
}

// --- Position and rotation ---

bool GameObjectManager::IsActorPrefab(const GameObject& original) { return ActorOf(original) || HasActorTag(original); }

Vector3 GameObjectManager::TryAddPlayerSpawnPositionOffset(const GameObject& original, Vector3 position,
                                                           bool fromPlayer) {
    const Transform* player = PlacingPlayer();
    const CombatActorBase* actor = ActorOf(original);
    if (!fromPlayer || !player || !actor) return position;
    const float size = actor->_customSize == 0 ? actor->currentSize : actor->_customSize;
    float minimum = size * 0.5f + 2;
    if (minimum > 25) minimum += 2;
    const Vector3 away = position - player->Position();
    if (away.Length() >= minimum) return position;
    const Vector3 step = away.Normalized().WithY(0) * (minimum - away.Length());
    // Behind a wall, the player would not see the actor, beyond the edge of a roof it would stand in the air, and a
    // chair or car would throw it up. In these cases it stands where the player aims, unless it is so thick that it
    // would push the player through a wall. A thick one may stand on a car, as it would fling the car away from inside.
    constexpr float playerRadius = 0.4f;
    const bool isThick = away.WithY(0).Length() <= size + playerRadius;
    constexpr uint32_t solid = GroundLayers | Layer::Mask(Layer::IgnoreRaycast);  // also the border of the map
    const Vector3 chest = position + Vector3::Up;
    const RaycastHit inTheWay = Physics().Linecast(chest, chest + step, solid, Triggers::Ignore);
    const RaycastHit ground = inTheWay ? inTheWay : FindGround({chest + step, Vector3::Down}, 1 + step.Length());
    const bool isOnThing = ground.body && ground.point.y > position.y + 0.3f;
    constexpr float carMass = 500;
    const bool mayStand = !isOnThing || (isThick && ground.body->Mass() > carMass);
    if (ground && ground.normal.y > 0.5f && mayStand) return ground.point;
    return isThick ? position + step : position;
}

Quaternion GameObjectManager::ApplyPlayerSpawnRotationOffset(const GameObject& original, Quaternion rotation,
                                                             bool fromPlayer) {
    const SaveObject* save = original.GetComponent<SaveObject>();
    return fromPlayer && save ? rotation * Quaternion::Euler(save->spawnRotationOffset) : rotation;
}

Vector3 GameObjectManager::GetSpawnPositionAllowedByPlots(const GameObject& original, Vector3 position) {
    if (IsActorPrefab(original)) PlotArea::TryMovePositionOutsidePlot(position, position);
    return position;
}

float GameObjectManager::CheckMaxHeightHere(Vector3 position) {
    const RaycastHit hit =
        Physics().Raycast({position, Vector3::Up}, INFINITY, Layer::Mask(Layer::Default), Triggers::Ignore);
    return hit ? hit.distance : FLT_MAX;
}

static void TellOfNoSpace() {
    if (auto* message = MessageOnTheScreen::Instance()) message->ShowMesage("Not enough space here.");
}

bool GameObjectManager::FitsHere(const GameObject& original, Vector3 position) const {
    const CombatActorBase* actor = ActorOf(original);
    if (!actor || !HasActorTag(original) || actor->currentHeight <= CheckMaxHeightHere(position)) return true;
    TellOfNoSpace();
    return false;
}

// --- Spawning ---

Task<GameObject*> GameObjectManager::SpawnNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation,
                                                    bool fromPlayer, bool roomObject) {
    return SpawnNewObject(original, position, rotation, fromPlayer, roomObject, fromPlayer ? currentItem : Placeable());
}

Task<GameObject*> GameObjectManager::SpawnNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation,
                                                    bool fromPlayer, bool roomObject, Placeable item) {
    if (!original) co_return nullptr;
    LoggerHelper::Log(Format("SpawnNewObject {0} fromPlayer: {1}", original->name, fromPlayer));
    position = TryAddPlayerSpawnPositionOffset(*original, position, fromPlayer);
    position = GetSpawnPositionAllowedByPlots(*original, position);
    rotation = ApplyPlayerSpawnRotationOffset(*original, rotation, fromPlayer);
    if (fromPlayer && !FitsHere(*original, position)) co_return nullptr;

    Ref<GameObject> made;
    if (GameStatus::IsOnline()) {
        const auto [type, bundleId] = NetworkType(*original, item);
        const Ref<RealtimeAssetBundleHandler> shell(
            SpawnNewObjectInRealtimeNetwork(type, position, rotation, fromPlayer, roomObject, bundleId));
        made = Ref<GameObject>(co_await WaitForRealtimeSpawnedObject(shell));
    } else {
        item.gameObjectType = EnumFromName<game::GameObjectType>(original->name).value_or(item.gameObjectType);
        if (item.gameObjectType != game::GameObjectType::LoadedBundle) item.Id.clear();
        made = Ref<GameObject>(Instantiate(*original, position, rotation));
        auto* actor = fromPlayer ? made->GetComponent<CombatActorBase>() : nullptr;
        if (const ActorBehaviorUI* behaviors = actor ? ActorBehaviorUI::Instance() : nullptr)
            actor->SelectedBehaviorType = behaviors->GetSelectedBehaviorType(item.gameObjectType);
        co_await AfterSpawnObject(made, fromPlayer, std::move(item));
    }
    if (!made || made->IsDestroying()) co_return nullptr;  // there was no place for it
    CloudAnalyticManager::TryTriggerEvent("items_spawned");
    // A building part that is only planned counts once it stands.
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    const bool counts = fromPlayer && !(gun && gun->awaitsPart);
    if (GamePlayStatsTracker* stats = GamePlayStatsTracker::Instance(); stats && counts) stats->AddSpawnedItem(1);
    co_return made.Get();
}

Task<GameObject*> GameObjectManager::GetNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation,
                                                  bool fromPlayer, bool roomObject) {
    if (!original) co_return nullptr;
    LoggerHelper::Log(Format("GetNewObject {0} fromPlayer: {1}", original->name, fromPlayer));
    position = GetSpawnPositionAllowedByPlots(*original, position);
    rotation = ApplyPlayerSpawnRotationOffset(*original, rotation, fromPlayer);
    if (fromPlayer && !FitsHere(*original, position)) co_return nullptr;
    const auto type = EnumFromName<game::GameObjectType>(original->name);
    if (GameStatus::IsOnline()) {
        if (!type) throw std::invalid_argument(original->name + " is no type of object");
        co_return GetNewObjectInRealtimeNetwork(*type, position, rotation, fromPlayer, roomObject);
    }
    const Ref<GameObject> made(Instantiate(*original, position, rotation));
    const Placeable item{.gameObjectType = type.value_or(game::GameObjectType::None)};
    co_await AfterSpawnObject(made, fromPlayer, item);
    co_return made.Get();
}

// Gives a new object the speed of the floor on which it is placed. A moving train would drive off under it.
static void TakeAlong(GameObject& object) {
    const Vector3 place = object.GetTransform().Position();
    const RaycastHit floor = FindGround({place + Vector3::Up * 0.5f, Vector3::Down}, 2, &object.GetTransform());
    Body* body = object.GetComponent<Body>();
    if (body && floor.body) body->SetVelocity(floor.body->VelocityAt(place));
}

Task<> GameObjectManager::AfterSpawnObject(Ref<GameObject> object, bool fromPlayer, Placeable item) {
    if (!object) co_return;
    if (KelvaryBuilder* builder = object->GetComponent<KelvaryBuilder>()) {
        co_await builder->Build(std::move(item.kelvarySaver));
        if (!object) co_return;
        // Lower parts first, as the others may stand on them.
        std::ranges::sort(builder->gameObjects, {},
                          [](const Ref<GameObject>& part) { return part ? part->GetTransform().Position().y : 0; });
        for (const Ref<GameObject>& part : builder->gameObjects)
            if (part && fromPlayer) TakeAlong(*part);
    }
    CombatActorBase* actor = object->GetComponent<CombatActorBase>();
    if (actor) {
        actor->gameObjectType = item.gameObjectType;
        actor->LoadedBundleId = item.Id;
        if (!item.BonesAdjustmentSet.fileName.empty())
            actor->StartRoutine(actor->size.TryToReadAdjustmentFile(item.BonesAdjustmentSet.fileName));
        CompositeCharacter::Build(*actor, item.loadedCharacter);
        if (actor->inRoom) actor->transform.SetLocalPosition({});
    }
    if (auto* thing = object->GetComponent<InteractableGravyObject>(); thing && fromPlayer && !LetOut(*thing)) {
        TellOfNoSpace();
        Remove(*object);
        co_return;
    }
    if (fromPlayer) TakeAlong(*object);
    RegisterActor(actor);
    if (SaveObject* save = object->GetComponent<SaveObject>()) {
        save->gameObjectType = item.gameObjectType;
        if (DecidesFor(*object))
            CustomGameplayTools::InvokeActionForAllGameTypes(&SaveObject::SetGameObjectType, save,
                                                             {NameOf(item.gameObjectType)}, Target::All.LatestOnly());
        SaveManager::objectsToSave->emplace_back(save);
        PlotAreaSaveManager::RegisterSpawnedObject(*object, *save);
        PlotAreaSaveManager::SetSpawnedObjectStableData(*object, item.gameObjectType, item.Id);
    }
    LastSpawnedGameObject = object;
    placed.push_back(object);
}

void GameObjectManager::RegisterActor(CombatActorBase* actor) {
    if (auto* ownership = TransferOwnershipManager::Instance()) ownership->RegisterActorViews(actor);
    ActorsController* actors = ActorsController::Instance();
    if (!actor || !actors) return;
    const bool someActive = actors->IsSomeActorActive();
    actors->CombatActors.emplace_back(actor);
    if (!someActive) return;
    if (actor->inRoom)
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate, actor, {},
                                                         Target::All.LatestOnly());
    else
        actor->MarkForActivationOnStart();
}

// --- In a room ---

std::pair<GameObjectType, std::string> GameObjectManager::NetworkType(const GameObject& original,
                                                                      const Placeable& item) {
    const CombatActorBase* actor = ActorOf(original);
    if (actor && !actor->LoadedBundleId.empty()) return {game::GameObjectType::LoadedBundle, actor->LoadedBundleId};
    if (item.gameObjectType == game::GameObjectType::LoadedBundle && !item.Id.empty())
        return {item.gameObjectType, item.Id};
    if (const auto type = EnumFromName<game::GameObjectType>(original.name, true)) return {*type, ""};
    throw std::invalid_argument(original.name + " is no type of object");
}

RealtimeAssetBundleHandler* GameObjectManager::SpawnNewObjectInRealtimeNetwork(game::GameObjectType type,
                                                                               Vector3 position, Quaternion rotation,
                                                                               bool fromPlayer, bool roomObject,
                                                                               const std::string& bundleId) {
    GameObject* shell = MakeShell(position, rotation, roomObject);
    if (!shell) return nullptr;
    if (NetworkView* view = ViewOf(*shell))
        view->Call(&RealtimeAssetBundleHandler::SpawnObjectFromBundle, Target::All.Buffered(), int(type), fromPlayer,
                   bundleId);
    return shell->GetComponent<RealtimeAssetBundleHandler>();
}

GameObject* GameObjectManager::GetNewObjectInRealtimeNetwork(game::GameObjectType type, Vector3 position,
                                                             Quaternion rotation, bool fromPlayer, bool roomObject) {
    GameObject* shell = MakeShell(position, rotation, roomObject);
    if (NetworkView* view = shell ? ViewOf(*shell) : nullptr)
        view->Call(&RealtimeAssetBundleHandler::SpawnObject, Target::All.Buffered(), int(type), fromPlayer);
    return shell;
}

Task<GameObject*> GameObjectManager::WaitForRealtimeSpawnedObject(Ref<RealtimeAssetBundleHandler> shell) {
    while (shell) {
        if (shell->transform.ChildCount() > 0) co_return &shell->transform.Child(0).gameObject;
        co_await NextFrame();
    }
    co_return nullptr;
}

// --- Vehicles built from props ---

void GameObjectManager::ConnectPropsToPlatform(IVehicle& platform, GameObject& object) {
    Preferences().SetInt("GlueTutorial", 1);
    if (auto* shell = object.GetComponentInParent<RealtimeAssetBundleHandler>(true))
        shell->JoinPlatform(platform, object);
    else
        MakePartOf(platform, object);
}

void GameObjectManager::MakePartOf(IVehicle& platform, GameObject& object, double since) {
    auto& vehicle = dynamic_cast<Component&>(platform);
    auto* car = dynamic_cast<Trundor::CarController*>(&platform);
    CombatActorBase* actor = object.GetComponentInParent<CombatActorBase>(true);
    GameObject& glued = actor ? actor->gameObject : object;
    const char* tag = car ? "Car" : "Fly";
    const QelRagdoll* ragdoll = actor ? actor->Ragdoll() : nullptr;
    if (ragdoll && ragdoll->IsRagdolled() && object.Layer() == Layer::Ragdoll)
        TieLimb(vehicle.gameObject, tag, object, *ragdoll);
    auto* part = glued.GetComponent<InteractableGravyObject>();
    if (auto* whole = vehicle.GetComponent<InteractableGravyObject>(); part && whole) HandOverTies(*part, *whole);
    SaveObject* save = glued.GetComponent<SaveObject>();
    const auto alive = save && actor ? save->SaveData() : std::nullopt;
    MakeLifelessPart(glued, actor);
    if (!actor) {  // a seat contains the figure that will sit in it
        const auto children = glued.GetTransform().Children();
        const auto model = std::ranges::find(children, "CharacterModel", &Transform::Tag);
        if (model != children.end()) {
            if (platform.Seats) platform.Seats->AddSeat(&(*model)->gameObject, since);
            if (!platform.Seats || platform.Seats->_seats.front().View == &(*model)->gameObject)
                platform.playerModel = (*model)->gameObject;
        }
    }
    for (MeshCollider* collider : glued.GetComponentsInChildren<MeshCollider>()) collider->SetConvex(true);
    glued.SetTag(tag);
    glued.GetTransform().SetParent(&vehicle.transform);
    auto& joined = glued.AddComponent<GluedPart>();
    if (car) car->UpdateSize();
    if (!save) return;
    joined.record = save->SaveData();
    if (auto& record = joined.record) {
        record->position = joined.transform.LocalPosition();
        record->rotation = joined.transform.LocalRotation();
        record->scale = joined.transform.LocalScale();
        if (alive) {  // the character keeps its looks and its pose, but not its state
            record->savedCharacter = alive->savedCharacter;
            record->Bones = alive->Bones;
            record->Id = alive->Id;
            if (alive->dead || alive->ragdolled) SavePose(*record, *alive, vehicle.transform);
        }
    }
    Destroy(*save);
}

}  // namespace game
