#pragma once

#include "content/SaveRecords.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"

namespace game {

class ObjectRestorer;

// Restores a saved map: its objects, ropes, rails and drawings, and the place where the player stood.
class Spawner : public Component {
public:
    Routine SpawnObjects(SaveData loadedData);  // clears SaveManager::spawner when all is done

    void Start() override;

private:
    Task<> PutUp(SaveData loadedData);
    void PlacePlayer(const SaveData& loadedData, const ObjectRestorer& restorer) const;
};

}  // namespace game
