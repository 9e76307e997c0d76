#pragma once

#include "actors/IMortal.h"
#include "engine/base/Component.h"
#include "world/ErasedWithMap.h"

namespace game {

// A flying companion of the player.
class Drone : public Component, public IMortal, public ErasedWithMap {
public:
    Ref<GameObject> explosive;  // remains when it is gone

    void Die() override {
        if (explosive) {
            explosive->GetTransform().SetParent(nullptr);
            explosive->SetActive(true);
        }
        Destroy(gameObject);
    }
};

}  // namespace game
