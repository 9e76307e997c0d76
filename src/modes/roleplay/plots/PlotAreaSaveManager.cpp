#include "modes/roleplay/plots/PlotAreaSaveManager.h"

#include <algorithm>

#include "content/SaveObject.h"
#include "weapons/blocks/BuildingBlock.h"

namespace game {

PlotAreaSaveManager::TrackedPlotObject* PlotAreaSaveManager::Find(const GameObject& object) {
    const auto found = std::ranges::find_if(_spawnedObjects, [&](auto& entry) { return entry.object == &object; });
    return found == _spawnedObjects.end() ? nullptr : &*found;
}

void PlotAreaSaveManager::RegisterSpawnedObject(GameObject& object, SaveObject& saveObject) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager || manager->Find(object)) return;
    std::erase_if(manager->_spawnedObjects, [](auto& entry) { return !entry.object; });
    manager->_spawnedObjects.push_back({Ref<GameObject>(object), Ref<SaveObject>(saveObject)});
}

void PlotAreaSaveManager::RegisterSpawnedBlock(BuildingBlock& block) {
    PlotAreaSaveManager* manager = Instance();
    if (!manager) return;
    if (auto* save = block.GetComponent<SaveObject>()) RegisterSpawnedObject(block.gameObject, *save);
    if (TrackedPlotObject* entry = manager->Find(block.gameObject)) {
        entry->buildingBlock = block;
        entry->spawnedType = block.gameObjectType;
    }
}

void PlotAreaSaveManager::UnregisterSpawnedObject(const GameObject& object) {
    if (PlotAreaSaveManager* manager = Instance())
        std::erase_if(manager->_spawnedObjects, [&](auto& entry) { return !entry.object || entry.object == &object; });
}

void PlotAreaSaveManager::SetSpawnedObjectStableData(const GameObject& object, GameObjectType type,
                                                     std::string bundleId) {
    PlotAreaSaveManager* manager = Instance();
    TrackedPlotObject* entry = manager ? manager->Find(object) : nullptr;
    if (!entry) return;
    entry->spawnedType = type;
    entry->spawnedLoadedBundleId = std::move(bundleId);
}

}  // namespace game
