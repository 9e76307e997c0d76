#pragma once

// No scene of the game has this component.

#include "engine/anim/AnimatorController.h"
#include "engine/base/Component.h"

namespace game::Code::Logic::Helpers {

// For developers: when `_setup` is switched on, turns a bare model into an ally, after the example of a finished ally
// that is built alike. Parts that hang on the bones of the finished one are moved to the model, so use a copy of it.
class AllySetup : public Component {
public:
    bool _setup = false;
    Ref<GameObject> _reference;  // the finished ally
    Ref<GameObject> _target;     // the model
    AnimatorControllerRef _controller;

    void Update() override;

private:
    void CopyBody();
    void MoveParts();
};

}  // namespace game::Code::Logic::Helpers
