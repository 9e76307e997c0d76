#pragma once

#include "content/SaveRecords.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"

namespace game {

// Puts a saved map up again: its objects, ropes, rails and drawings, and the player where he stood.
class Spawner : public Component {
public:
    Routine SpawnObjects(SaveData loadedData);  // at its end the save manager forgets it

    void Start() override;

private:
    Task<> PutUp(SaveData loadedData);
    void PlacePlayer(const SaveData& loadedData) const;
};

}  // namespace game
