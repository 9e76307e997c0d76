#pragma once

#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "actors/ActorTypes.h"
#include "catalogue/GameObjectConfig.h"
#include "core/Singleton.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Material.h"

namespace game {

class ChooseButton;
class CombatActorBase;
class IVehicle;
class RealtimeAssetBundleHandler;

// The registry of everything that can be spawned: turns types into templates, remembers what the player will place
// next, and spawns. One lives from the first scene to the end of the run.
class GameObjectManager : public FirstSingleton<GameObjectManager> {
public:
    std::shared_ptr<GameObjectConfig> gameObjectConfig;
    MaterialRef freezeMaterial, freezeLavaMaterial, freezeSpriteMaterial, freezeLavaSpriteMaterial;
    Ref<GameObject> ropePrefab, railPrefab, blackHole, kelvaryBuilder;
    std::vector<Ref<GameObject>> garbage;  // is destroyed when the map is cleared
    std::vector<Ref<GameObject>> placed;   // all that was spawned since then
    int weaponsPickedUpCount = 0;

    // --- What the player places next. Only SetCurrentGO changes it. ---
    game::GameObjectType currentType = game::GameObjectType::None;
    ChapterType CurrentCategory = ChapterType::None;
    Ref<ChooseButton> currentChooseButton;
    GameObject* CurrentGoForSpawn() const { return currentGoForSpawn.Get(); }
    // The newest selection wins, however long its template takes to load.
    Task<> SetCurrentGO(game::GameObjectType type, Ref<ChooseButton> item = {}, bool blockResetBuildingMode = false,
                        std::string bundleId = {});
    void SetCurrentGoWithWait(game::GameObjectType type);  // once the player exists
    // A part of the construction kit, by its name; it has no type. It replaces what was chosen, and the reverse.
    std::string constructionPart;
    void SelectConstructionPart(const std::string& name);
    void LeaveConstructionKit();
    // The same for a vehicle that there is only in rooms: see RoomVehicle.
    std::string roomVehicle;
    void SelectRoomVehicle(const std::string& name);
    GameObject* SpawnRoomVehicle(Vector3 position, Quaternion rotation);

    // --- Templates. Null when there is none. ---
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
    int amount = 0, loaded = 0;  // types that the player has downloaded, and those whose templates are there
    bool allLoaded = false;
    void UpdateDownloadContent();

    // --- Spawning (GameObjectManager.Spawning.cpp) ---
    Ref<GameObject> LastSpawnedGameObject;
    // Null when nothing was made: no template, no room for a character, or the shell went away. Offline with a loaded
    // template it is done when the call returns.
    Task<GameObject*> SpawnNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation, bool fromPlayer,
                                     bool roomObject);
    // Plainer: no distance from the player, no behaviour, no statistics. In a room it gives the shell.
    Task<GameObject*> GetNewObject(Ref<GameObject> original, Vector3 position, Quaternion rotation, bool fromPlayer,
                                   bool roomObject);
    RealtimeAssetBundleHandler* SpawnNewObjectInRealtimeNetwork(game::GameObjectType type, Vector3 position,
                                                                Quaternion rotation, bool fromPlayer, bool roomObject,
                                                                const std::string& bundleId);
    GameObject* GetNewObjectInRealtimeNetwork(game::GameObjectType type, Vector3 position, Quaternion rotation,
                                              bool fromPlayer, bool roomObject);
    Task<GameObject*> WaitForRealtimeSpawnedObject(Ref<RealtimeAssetBundleHandler> shell);
    // Makes a new object known to the other parts of the game. `type` and `bundleId` say what it is.
    Task<> AfterSpawnObject(Ref<GameObject> object, bool fromPlayer, game::GameObjectType type, std::string bundleId);
    void RegisterActor(CombatActorBase* actor);

    static Vector3 TryAddPlayerSpawnPositionOffset(const GameObject& original, Vector3 position, bool fromPlayer);
    static Quaternion ApplyPlayerSpawnRotationOffset(const GameObject& original, Quaternion rotation, bool fromPlayer);
    static Vector3 GetSpawnPositionAllowedByPlots(const GameObject& original, Vector3 position);
    static bool IsActorPrefab(const GameObject& original);
    static float CheckMaxHeightHere(Vector3 position);  // free metres above it

    // Makes a prop or character a part of a vehicle, in a room for all.
    static void ConnectPropsToPlatform(IVehicle& platform, GameObject& object);
    static void MakePartOf(IVehicle& platform, GameObject& object);  // on this device

    void AwakeSingleton() override;
    void Start() override { UpdateDownloadContent(); }

private:
    Routine WaitForPlayer(game::GameObjectType type);
    void FollowBuildingMode();
    void EnableButton(game::GameObjectType type, bool usable);
    void OnDownloaded(const PackRef& pack, game::GameObjectType type);
    bool FitsHere(const GameObject& original, Vector3 position) const;
    std::pair<game::GameObjectType, std::string> NetworkType(const GameObject& original) const;

    Ref<GameObject> currentGoForSpawn;
    std::set<game::GameObjectType> coming;  // downloads on their way
    int selections = 0;                     // counts them, to know the newest
};

}  // namespace game
