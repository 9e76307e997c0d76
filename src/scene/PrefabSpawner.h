#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// Makes a copy of `prefab` every second and removes each after ten seconds.
class PrefabSpawner : public Component {
public:
    Ref<GameObject> prefab;
    void OnEnable() override { StartRoutine(Spawn()); }

private:
    Routine Spawn();
};

}  // namespace game
