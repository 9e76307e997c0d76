#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// A rope between objects.
class MyRope : public Component {
public:
    std::vector<Ref<InteractableGravyObject>> interactableGravyObjects;
};

}  // namespace game
