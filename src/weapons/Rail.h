#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// Ties objects together so stiffly that they are taken and let go as one.
class Rail : public Component {
public:
    std::vector<Ref<InteractableGravyObject>> gravyObjects;

    void Remove();
};

}  // namespace game
