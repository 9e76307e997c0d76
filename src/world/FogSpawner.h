#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"

namespace game {

// Shows banks of fog round the player, on maps that have some.
class FogSpawner : public NewestSingleton<FogSpawner> {
public:
    Ref<GameObject> _fog;

    void SetFogActive(bool shown);

    void Start() override { StartRoutine(Appear()); }
    void LateUpdate() override;

private:
    Routine Appear();
};

}  // namespace game
