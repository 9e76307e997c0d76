#pragma once

// No scene of the game has this component.

#include <string>

#include "engine/base/Component.h"

namespace game {

// Replaces all materials of its object by a copy of one from the resources.
class MaterialSetter : public Component {
public:
    std::string _materialPath;
    void Wake() override;
};

}  // namespace game
