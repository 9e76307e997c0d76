#pragma once

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// A balloon that carries an object.
class Balloon : public Component {
public:
    Ref<InteractableGravyObject> carried;

    void Pop();
};

}  // namespace game
