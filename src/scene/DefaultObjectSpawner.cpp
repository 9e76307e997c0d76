#include "scene/DefaultObjectSpawner.h"

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "content/SaveObject.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/iOSManager.h"
#include "engine/anim/Animator.h"
#include "engine/base/Coroutine.h"
#include "engine/nav/NavMesh.h"
#include "player/iOSSaves.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/IVehicle.h"
#include "world/LooseThing.h"

namespace game {

void DefaultObjectSpawner::Wake() {
    if (!_autoSpawnOnStart) return;
    if (_spawnByName)
        gameObjectType = EnumFromName<game::GameObjectType>(_objectName).value_or(game::GameObjectType::None);
    isAds = false;
}

void DefaultObjectSpawner::Start() {
    if (!_autoSpawnOnStart || GameStatus::IsOnline()) return;
    if (iOSManager::IsIOS() && iOSSaves::IsMissionPlay() && _disableInMissions) return;
    StartRoutine(SpawnAt(transform.Position(), false));
}

void DefaultObjectSpawner::Respawn() {
    if (!_isRespawnable || (iOSSaves::IsMissionPlay() && _disableInMissions)) return;
    StartRoutine(SpawnAt(transform.Position(), false));
}

void DefaultObjectSpawner::Spawn(game::GameObjectType type, Vector3 position, bool savable) {
    gameObjectType = type;
    StartRoutine(SpawnAt(position, savable));
}

Routine DefaultObjectSpawner::SpawnAt(Vector3 position, bool savable) {
    while (!GameObjectManager::Instance()) co_await NextFrame();
    while (!ActorsController::Instance()) co_await NextFrame();
    // The mesh has gaps beside walls, and more while it is being built. Its nearest part is then beside the place.
    const auto ground = Navigation().IsBuilt() ? Navigation().Nearest(position, 10) : std::nullopt;
    const bool isBelow = ground && Vector3::Distance(ground->WithY(0), position.WithY(0)) < 0.3f;
    const Vector3 point = isBelow ? *ground : position;
    const Ref<GameObject> original(co_await GameObjectManager::Instance()->ConvertEnumToPrefab(gameObjectType));
    if (!original) {
        LoggerHelper::LogError(Format("[DefaultObjectSpawner] {0} goForSpawn == null", NameOf(gameObjectType)));
        co_return;
    }
    GameObject* made = manikin ? &Instantiate(*original, point, transform.Rotation())
                               : co_await GameObjectManager::Instance()->SpawnNewObject(
                                     original, point, transform.Rotation(), false, false);
    if (!made) co_return;
    spawnedObject = made;
    Equip(*made);
    if (savable) co_return;
    if (SaveObject* marker = made->GetComponent<SaveObject>()) Destroy(marker);
    // Saved maps remember where the player leaves a vehicle of the map. Large allies, which he can ride, walk by
    // themselves.
    if (!made->GetComponentInChildren<IVehicle>() || made->GetComponent<CombatActorBase>()) co_return;
    auto& vehicle = made->AddComponent<SharedMapThing>();
    vehicle.authored = transform.GetPose();
    LooseThing::NoteVehicle(vehicle, gameObject);
}

void DefaultObjectSpawner::Equip(GameObject& object) {
    if (auto* entry = object.GetComponentInChildren<CarEnterTrigger>(true)) {
        entry->gameObject.SetActive(true);
        if (isAds) entry->isAds = true;
    }
    CombatActorBase* actor = object.GetComponent<CombatActorBase>();
    if (!actor) return;
    if (dontDestroyCarController) actor->destroyCarController = false;
    actor->gameObjectType = gameObjectType;
    if (!manikin) return;
    actor->manikin = true;
    StartRoutine(StopAnimator(Ref<GameObject>(object)));
}

Routine DefaultObjectSpawner::StopAnimator(Ref<GameObject> dummy) {
    co_await Seconds(0.1f);
    if (!dummy) co_return;
    if (Animator* animator = dummy->GetComponentInChildren<Animator>(true)) animator->SetEnabled(false);
}

}  // namespace game
