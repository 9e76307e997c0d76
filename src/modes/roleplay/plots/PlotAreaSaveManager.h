#pragma once

#include <string>
#include <vector>

#include "catalogue/GameObjectType.h"
#include "core/Singleton.h"

namespace game {

class BuildingBlock;
class SaveObject;

// Keeps what stands on the player's plot of the role-play city. It knows everything that was spawned since it woke;
// without one, nothing is kept.
class PlotAreaSaveManager : public NewestSingleton<PlotAreaSaveManager> {
public:
    struct TrackedPlotObject {
        Ref<GameObject> object;
        Ref<SaveObject> saveObject;
        GameObjectType spawnedType = GameObjectType::None;
        std::string spawnedLoadedBundleId = {};
        Ref<BuildingBlock> buildingBlock = {};
    };

    static void RegisterSpawnedObject(GameObject& object, SaveObject& saveObject);  // once
    static void RegisterSpawnedBlock(BuildingBlock& block);
    static void UnregisterSpawnedObject(const GameObject& object);
    static void SetSpawnedObjectStableData(const GameObject& object, GameObjectType type, std::string bundleId);
    const std::vector<TrackedPlotObject>& SpawnedObjects() const { return _spawnedObjects; }

private:
    TrackedPlotObject* Find(const GameObject& object);

    std::vector<TrackedPlotObject> _spawnedObjects;
};

}  // namespace game
