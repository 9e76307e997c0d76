#include "actors/SpawnActor.h"

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "online/session/RealtimeAssetBundleHandler.h"

namespace game {

Task<CombatActorBase*> SpawnActor(GameObjectType type, Vector3 position, Quaternion rotation, bool ofRoom) {
    auto* registry = GameObjectManager::Instance();
    if (!registry) co_return nullptr;
    const Ref<GameObject> original(co_await registry->ConvertEnumToPrefab(type));
    if (!original) co_return nullptr;
    Ref<GameObject> made(co_await registry->GetNewObject(original, position, rotation, false, ofRoom));
    if (auto* shell = made ? made->GetComponent<RealtimeAssetBundleHandler>() : nullptr) {
        made = Ref<GameObject>(co_await registry->WaitForRealtimeSpawnedObject(Ref<RealtimeAssetBundleHandler>(shell)));
        co_await Seconds(0.3f);  // gives the other devices time to build the actor, too
    }
    co_return made ? made->GetComponent<CombatActorBase>() : nullptr;
}

}  // namespace game
