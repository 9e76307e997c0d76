#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Drops a copy every second, which stays ten seconds.
class PrefabSpawner : public Component {
public:
    Ref<GameObject> prefab;
    void OnEnable() override { StartRoutine(Spawn()); }

private:
    Routine Spawn();
};

}  // namespace game
