#pragma once

// No scene of the game has it.

#include <string>

#include "engine/base/Component.h"

namespace game {

// Gives its object a copy of a material from the resources, for all that it shows.
class MaterialSetter : public Component {
public:
    std::string _materialPath;
    void Wake() override;
};

}  // namespace game
