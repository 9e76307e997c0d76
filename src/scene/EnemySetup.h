#pragma once

// No scene of the game has this component.

#include "core/Layers.h"
#include "engine/physics/CapsuleCollider.h"
#include "scene/RoviroModel.h"

namespace game::Code::Logic::Helpers {

// For developers: when `_setup` is switched on, turns the object into the body of a music figure (Roviro).
class EnemySetup : public Component {
public:
    bool _setup = false;

    void Update() override {
        if (!std::exchange(_setup, false)) return;
        gameObject.SetLayer(Layer::Ragdoll);
        gameObject.AddComponent<RoviroModel>();
        auto& body = gameObject.AddComponent<CapsuleCollider>();
        body.SetHeight(4);
        body.SetRadius(0.95f);
        body.SetCenter({0, 2.02f, 0});
    }
};

}  // namespace game::Code::Logic::Helpers
