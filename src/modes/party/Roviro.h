#pragma once

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

namespace Code::Logic::DedevuzMod {

// A figure that makes music.
class Roviro : public Component {
public:
    Ref<InteractableGravyObject> GravyObject;

    void EnableObject() { gameObject.SetActive(true); }
};

}  // namespace Code::Logic::DedevuzMod

}  // namespace game
