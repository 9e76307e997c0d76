#pragma once

#include "engine/anim/Tween.h"
#include "engine/render/Material.h"
#include "scene/ErasedWithMap.h"
#include "world/Cauldron.h"

namespace game {

// Lava that rises by a metre at each GoUp. Things that fall into it burn away.
class Lava : public Cauldron, public ErasedWithMap {
public:
    MaterialRef burnMaterial;
    float dissolveTime = 1;  // seconds

    // A call during a rise does not make the lava rise any higher.
    void GoUp();

    void Wake() override { lastTarget = transform.Position(); }

protected:
    Routine DelayDestroy(Ref<GameObject> object) override;

private:
    Vector3 lastTarget;  // where the last rise ended
    Tween rise;
};

}  // namespace game
