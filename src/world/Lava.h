#pragma once

#include "engine/anim/Tween.h"
#include "engine/render/Material.h"
#include "scene/ErasedWithMap.h"
#include "world/Cauldron.h"

namespace game {

// Lava that rises by a metre each time it is told to. What falls in burns away.
class Lava : public Cauldron, public ErasedWithMap {
public:
    MaterialRef burnMaterial;
    float dissolveTime = 1;  // seconds

    // During a rise it is the same one that goes on.
    void GoUp();

    void Wake() override { lastTarget = transform.Position(); }

protected:
    Routine DelayDestroy(Ref<GameObject> object) override;

private:
    Vector3 lastTarget;  // where it rests
    Tween rise;
};

}  // namespace game
