#include "online/session/RealtimeAssetBundleHandler.h"

#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "content/SaveObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/GunId.h"
#include "core/ModeRules.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/data/Resources.h"
#include "engine/net/BuildingSite.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/Belongings.h"
#include "online/session/KeptByRoom.h"
#include "online/session/NetLimits.h"
#include "online/session/NetPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace {

GameObject* MakeShell() {
    GameObject& shell = GameObject::CreateTemplate("RealtimeAssetBundleHandler");
    shell.AddComponent<NetworkView>();
    shell.AddComponent<RealtimeAssetBundleHandler>();
    return &shell;
}
const ResourceMaker<GameObject> shell("Network/RealtimeAssetBundleHandler", MakeShell);

}  // namespace

static const TakesAway removalOfShells{"DestroyMe"};

MethodTable RealtimeAssetBundleHandler::Methods() {
    using Shell = RealtimeAssetBundleHandler;
    return NetworkComponent::Methods().With(
        {{"SpawnObjectFromBundle", &Shell::SpawnObjectFromBundle, Caller::OwnerOrHost},
         {"SpawnObjectFromBundle", &Shell::SpawnObject, Caller::OwnerOrHost},
         {"SetType", &Shell::SetType, Caller::Host},
         {"PlayerDieInCar", &Shell::PlayerDieInCar},
         {"ConnectToPlatform", &Shell::ConnectToPlatform, Caller::OwnerOrHost},
         {"BlockRespawn", &Shell::BlockRespawn, Caller::OwnerOrHost},
         {"DestroyMe", &Shell::OnAskedToGo, Caller::Anybody},
         {"SendRpcToChild", &Shell::SendRpcToChild, Caller::Anybody},
         {"SendRpcToChildWithoutParams", &Shell::SendRpcToChildWithoutParams, Caller::Anybody}});
}

void RealtimeAssetBundleHandler::SpawnObjectFromBundle(int type, bool fromPlayer, const std::string& bundleId) {
    if (blockDouble || NameOf(GameObjectType(type)).empty()) return;
    blockDouble = true;
    if (GameObjectManager::Instance())
        Build(type, fromPlayer, bundleId);
    else
        StartRoutine(BuildLater(type, fromPlayer, bundleId));
}

// Players who have just joined get the call before their own scene is complete.
Routine RealtimeAssetBundleHandler::BuildLater(int type, bool fromPlayer, std::string bundleId) {
    while (!GameObjectManager::Instance()) co_await NextFrame();
    Build(type, fromPlayer, bundleId);
}

Task<> RealtimeAssetBundleHandler::Build(int type, bool fromPlayer, std::string bundleId) {
    const Ref<RealtimeAssetBundleHandler> self(this);
    const BuildingSite site(View());
    const GameObjectType objectType = GameObjectType(type);
    GameObjectManager* registry = GameObjectManager::Instance();
    GameObject* found = nullptr;
    if (registry) found = co_await registry->ConvertEnumToPrefab(objectType, bundleId);
    if (!self) co_return;
    // An object whose pack this player has not downloaded yet is taken from those that come with the game.
    const std::string path =
        registry && registry->gameObjectConfig ? registry->gameObjectConfig->GetAssetBundlePath(objectType) : "";
    if (!found && objectType != GameObjectType::LoadedBundle && !path.empty())
        found = Resources().Load<GameObject>("PrefabsForLoad/" + path);
    const Ref<GameObject> original(found);
    if (!original) {
        Log::Error(Format("Failed to load object: {0}", NameOf(objectType)));
        Destroy(gameObject);
        co_return;
    }
    const Task<> turn = site.Turn(ObjectsIn(*original));
    co_await turn;
    if (!self || !original) co_return;
    const Ref<GameObject> object(Instantiate(*original, transform.Position(), transform.Rotation(), &transform));
    childObject = object;
    isBuilt = true;
    for (Streamed* part : object->GetComponentsInChildren<Streamed>(true)) streamedParts.emplace_back(part);
    if (Realtime().IsHost())
        View().Call(&RealtimeAssetBundleHandler::SetType, Target::All.LatestOnly(), NameOf(objectType));
    const Placeable item{.gameObjectType = objectType, .Id = bundleId};
    co_await registry->AfterSpawnObject(object, fromPlayer, item);
    if (self && object && fromPlayer && View().Creator() == Realtime().Me().Number())
        TarnwickOnline::NetLimits::AddSpawnObjectToLimits(*object);
}

void RealtimeAssetBundleHandler::Stream(NetworkStream& stream) {
    for (const Ref<Streamed>& part : streamedParts)
        if (part) stream.Pass(*part);
}

void RealtimeAssetBundleHandler::DestroyMe() {
    if (View().IsMine() || Realtime().IsHost()) Realtime().DestroyForAll(gameObject);
}

// Another player's wish counts only if the tools of an honest player could remove the object.
void RealtimeAssetBundleHandler::OnAskedToGo(const CallInfo& info) {
    const bool isOwnWish = info.sender == 0 || info.sender == Realtime().Me().Number();
    if (isOwnWish || !childObject || ModeRules::Current().MayRemove(*childObject)) DestroyMe();
}

void RealtimeAssetBundleHandler::PlayerDieInCar() {
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    const NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->Health) return;
    TarnwickOnline::DamageData death;
    death.Damage = 1000;
    death.From = "Car";
    death.Cause = TarnwickOnline::DamageCause::Bot;
    death.GunID = TarnwickOnline::GunId::None;
    death.Direction = Vector3::Up;
    death.ActorViewID = -1;
    player->Health->DoDamage(death, nullptr);
}

// --- A part of a vehicle ---

void RealtimeAssetBundleHandler::JoinPlatform(IVehicle& platform, const GameObject& limb) {
    const Transform& vehicle = dynamic_cast<Component&>(platform).transform;
    const NetworkView* vehicleView = ViewOf(vehicle.gameObject);
    if (!vehicleView || !childObject) return;
    if (BelongsToFriend(gameObject) && ModeRules::Current().KeepsThingsApart()) return;
    CustomGameplayTools::ChangeOwnerToLocalPlayer(View());
    const Transform& own = childObject->GetTransform();
    View().Call(&RealtimeAssetBundleHandler::ConnectToPlatform, Target::All.LatestOnly(), vehicleView->Id(), limb.name,
                vehicle.InverseTransformPoint(own.Position()), vehicle.Rotation().Inverse() * own.Rotation());
}

void RealtimeAssetBundleHandler::ConnectToPlatform(int vehicleView, const std::string& limb, Vector3 place,
                                                   Quaternion turn, const CallInfo& info) {
    constexpr float farthest = 100;  // metres
    if (place.Length() > farthest) return;
    StopRoutine(joining);
    joining = StartRoutine(WaitForPlatform(vehicleView, limb, place, turn, info.serverTime));
}

// Returns null until the vehicle is built.
static IVehicle* FindPlatform(int vehicleView) {
    const NetworkView* view = Realtime().FindView(vehicleView);
    auto* vehicle = view ? view->GetComponentInChildren<IVehicle>(true) : nullptr;
    return vehicle && vehicle->isPlatform ? vehicle : nullptr;
}

// Players who have just joined get the call before the object and the vehicle are built, so this waits for both.
Routine RealtimeAssetBundleHandler::WaitForPlatform(int vehicleView, std::string limb, Vector3 place, Quaternion turn,
                                                    double since) {
    while (!childObject || !FindPlatform(vehicleView)) co_await RealSeconds(0.1f);
    IVehicle& platform = *FindPlatform(vehicleView);
    const Transform& vehicle = dynamic_cast<Component&>(platform).transform;
    Transform& own = childObject->GetTransform();
    if (own.Parent() != &transform || vehicle.IsChildOf(own)) co_return;
    own.SetPose(vehicle.TransformPoint(place), vehicle.Rotation() * turn);
    Transform* part = own.FindChildByName(limb);
    GameObjectManager::MakePartOf(platform, part ? part->gameObject : *childObject, since);
}

void RealtimeAssetBundleHandler::OnDestroy() {
    if (auto* part = childObject ? childObject->GetComponent<GluedPart>() : nullptr) part->LeaveVehicle();
}

Routine RealtimeAssetBundleHandler::CheckDestroy() {
    co_await RealSeconds(1);
    const auto type = EnumFromName<GameObjectType>(syncedType);
    if (type && !Realtime().IsHost()) SpawnObject(int(*type), false);
    while (!isBuilt) co_await RealSeconds(0.5f);  // the object is still being loaded
    while (childObject) co_await RealSeconds(0.5f);
    while (true) {
        DestroyMe();
        co_await RealSeconds(0.5f);
    }
}

Component* RealtimeAssetBundleHandler::FindReceiver(const std::string& methodName, const CallInfo& info) const {
    for (Component* component : GetComponentsInChildren<Component>(true))
        if (&component->gameObject != &gameObject && component->Type().methods.Has(methodName)) return component;
    if (transform.ChildCount() > 0)
        Log::Warning(transform.Child(0).gameObject.name + " lists no method " + OneLine(methodName) +
                     ", which player " + std::to_string(info.sender) + " asks for");
    return nullptr;
}

void RealtimeAssetBundleHandler::SendRpcToChild(const std::string& methodName,
                                                const std::vector<std::string>& arguments, const CallInfo& info) {
    if (!FindReceiver(methodName, info)) return;
    // A call may take the object out of the shell.
    for (Transform* child : std::vector<Transform*>(transform.Children()))
        if (!CallMethodOnChildren(*child, methodName, arguments, info)) return;
}

bool RealtimeAssetBundleHandler::CallMethodOnChildren(Transform& below, const std::string& methodName,
                                                      const std::vector<std::string>& arguments, const CallInfo& info) {
    for (Component* component : std::vector<Component*>(below.gameObject.Components())) {
        if (!component->Type().methods.Has(methodName)) continue;
        if (CustomGameplayTools::CallWithTexts(*component, methodName, arguments, info) == CallResult::WrongArguments)
            return false;
        break;
    }
    for (Transform* child : std::vector<Transform*>(below.Children()))
        if (!CallMethodOnChildren(*child, methodName, arguments, info)) return false;
    return true;
}

void RealtimeAssetBundleHandler::SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info) {
    if (Component* receiver = FindReceiver(methodName, info))
        CustomGameplayTools::CallWithTexts(*receiver, methodName, {}, info);
}

}  // namespace game
