#pragma once

#include <string>
#include <vector>

#include "catalogue/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

class SaveObject;

// Keeps what stands on the player's plot of the role-play city. It knows everything that was spawned since it woke;
// without one, nothing is kept.
class PlotAreaSaveManager : public Component {
public:
    struct TrackedPlotObject {
        Ref<GameObject> object;
        Ref<SaveObject> saveObject;
        GameObjectType spawnedType = GameObjectType::None;
        std::string spawnedLoadedBundleId = {};
    };

    static void RegisterSpawnedObject(GameObject& object, SaveObject& saveObject);  // once
    static void SetSpawnedObjectStableData(const GameObject& object, GameObjectType type, std::string bundleId);
    static PlotAreaSaveManager* Instance() { return instance->Get(); }
    const std::vector<TrackedPlotObject>& SpawnedObjects() const { return _spawnedObjects; }

    void Wake() override { instance = Ref<PlotAreaSaveManager>(this); }

private:
    TrackedPlotObject* Find(const GameObject& object);

    static inline Static<Ref<PlotAreaSaveManager>> instance;
    std::vector<TrackedPlotObject> _spawnedObjects;
};

}  // namespace game
