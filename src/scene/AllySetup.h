#pragma once

// No scene of the game has it.

#include "engine/anim/AnimatorController.h"
#include "engine/base/Component.h"

namespace game::Code::Logic::Helpers {

// For developers: once `_setup` is switched on, makes an ally of a bare model, after a finished one that is built
// alike. What hangs on the finished one's bones moves over, so give it a copy.
class AllySetup : public Component {
public:
    bool _setup = false;
    Ref<GameObject> _reference;  // the finished one
    Ref<GameObject> _target;     // the model
    AnimatorControllerRef _controller;

    void Update() override;

private:
    void CopyBody();
    void MoveParts();
};

}  // namespace game::Code::Logic::Helpers
