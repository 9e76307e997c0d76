#pragma once

#include <cmath>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/GameObjectConfig.h"
#include "catalogue/Placeable.h"
#include "core/ActorTypes.h"
#include "core/Singleton.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Material.h"

namespace game {

class CombatActorBase;
class IVehicle;
class RealtimeAssetBundleHandler;

// The registry of everything that can be spawned: finds the template of a type, remembers what the player will place
// next, and spawns objects. There is one from the first scene to the end of the game.
class GameObjectManager : public FirstSingleton<GameObjectManager> {
public:
    std::shared_ptr<GameObjectConfig> gameObjectConfig;
    MaterialRef freezeMaterial, freezeLavaMaterial, freezeSpriteMaterial, freezeLavaSpriteMaterial;
    Ref<GameObject> ropePrefab, railPrefab, blackHole, kelvaryBuilder;
    std::vector<Ref<GameObject>> garbage;  // debris and the like, removed when the map is cleared
    std::vector<Ref<GameObject>> placed;   // everything that was spawned since the map was last cleared
    int weaponsPickedUpCount = 0;

    // --- What the player places next ---
    const Placeable& CurrentItem() const { return currentItem; }
    game::GameObjectType CurrentType() const { return currentItem.gameObjectType; }
    ChapterType CurrentCategory() const { return GetCategoryByType(CurrentType()); }
    // Returns the template of the selected item. Null if there is none here: parts of the construction kit have theirs
    // elsewhere, and vehicles of rooms can't be placed when playing alone.
    GameObject* CurrentGoForSpawn() const;
    // Returns when the template is loaded, which can take a while. A later selection replaces this one.
    Task<> SetCurrentGO(Placeable item, bool blockResetBuildingMode = false);
    Task<> SetCurrentGO(game::GameObjectType type, bool blockResetBuildingMode = false) {
        return SetCurrentGO(Placeable{.gameObjectType = type}, blockResetBuildingMode);
    }
    void SetCurrentGoWithWait(game::GameObjectType type);  // waits until there is a player
    void LeaveConstructionKit();                           // selects nothing in place of a part of the kit
    GameObject* SpawnRoomVehicle(Vector3 position, Quaternion rotation);

    // --- Templates. These return null if there is none. ---
    Task<GameObject*> ConvertEnumToPrefab(game::GameObjectType type, std::string bundleId = {});
    GameObject* ConvertEnumToPrefabPreloaded(game::GameObjectType type, const std::string& bundleId = {});
    Task<GameObject*> GetGameObjectByType(game::GameObjectType type) { return ConvertEnumToPrefab(type); }
    Task<GameObject*> GetRandomFromChapter(ChapterType category);
    ChapterType GetCategoryByType(game::GameObjectType type) const;
    const ObjectsCategory* GetCategoryByName(std::string_view name) const;
    PackRef FindLoadedAssetBundle(std::string_view name) const;
    const MaterialRef& GetFreezeMaterial(FreezeType type) const;
    const MaterialRef& GetFreezeSpriteMaterial(FreezeType type) const;

    // --- Downloadable content ---
    int amount = 0, loaded = 0;  // types that the player has downloaded, and how many of them have a template already
    bool allLoaded = false;
    void UpdateDownloadContent();

    // --- Spawning (GameObjectManager.Spawning.cpp) ---
    Ref<GameObject> LastSpawnedGameObject;
    // Makes a copy of the template, in a room on all devices. `fromPlayer`: the player places it; characters then keep
    // away from the player and get the chosen behaviour. `roomObject`: it belongs to the room instead of this player.
    // Returns null if nothing was made: there is no template, a character has no space, or the shell was destroyed
    // meanwhile. Offline the object exists as soon as the call returns, unless templates have to be loaded first.
    // `item` tells what the template doesn't; if it is left out, a player places the selected item.
    Task<GameObject*> SpawnNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation, bool fromPlayer,
                                     bool roomObject);
    Task<GameObject*> SpawnNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation, bool fromPlayer,
                                     bool roomObject, Placeable item);
    // For things that no player has chosen. Does not move characters away from the player or give them a behaviour, and
    // counts in no statistics. In a room it returns the shell (RealtimeAssetBundleHandler), which is still empty.
    Task<GameObject*> GetNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation, bool fromPlayer,
                                   bool roomObject);
    RealtimeAssetBundleHandler* SpawnNewObjectInRealtimeNetwork(game::GameObjectType type, Vector3 position,
                                                                Quaternion rotation, bool fromPlayer, bool roomObject,
                                                                const std::string& bundleId);
    GameObject* GetNewObjectInRealtimeNetwork(game::GameObjectType type, Vector3 position, Quaternion rotation,
                                              bool fromPlayer, bool roomObject);
    Task<GameObject*> WaitForRealtimeSpawnedObject(Ref<RealtimeAssetBundleHandler> shell);
    // Adds to a new object what its item has, and makes it known to the other parts of the game.
    Task<> AfterSpawnObject(Ref<GameObject> object, bool fromPlayer, Placeable item);
    void RegisterActor(CombatActorBase* actor);

    static Vector3 TryAddPlayerSpawnPositionOffset(const GameObject& original, Vector3 position, bool fromPlayer);
    static Quaternion ApplyPlayerSpawnRotationOffset(const GameObject& original, Quaternion rotation, bool fromPlayer);
    static Vector3 GetSpawnPositionAllowedByPlots(const GameObject& original, Vector3 position);
    static bool IsActorPrefab(const GameObject& original);
    static float CheckMaxHeightHere(Vector3 position);  // metres up to the ceiling above this position

    // Glues a prop or character onto a vehicle. It then is a part of the vehicle; in a room on all devices.
    static void ConnectPropsToPlatform(IVehicle& platform, GameObject& object);
    // Does the same, but on this device only. `since`: see VehicleSeats::AddSeat.
    static void MakePartOf(IVehicle& platform, GameObject& object, double since = INFINITY);

    void AwakeSingleton() override;
    void Start() override { UpdateDownloadContent(); }

private:
    Routine WaitForPlayer(game::GameObjectType type);
    void FollowBuildingMode();
    void EnableButton(game::GameObjectType type, bool usable);
    void OnDownloaded(const PackRef& pack, game::GameObjectType type);
    bool FitsHere(const GameObject& original, Vector3 position) const;
    static std::pair<game::GameObjectType, std::string> NetworkType(const GameObject& original, const Placeable& item);

    Placeable currentItem;
    Ref<GameObject> currentGoForSpawn;
    std::set<game::GameObjectType> coming;  // types that are being downloaded
    int selections = 0;                     // number of the newest selection
};

}  // namespace game
