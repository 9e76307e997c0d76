#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/Material.h"

namespace game {

// Gives its object one of several materials at random.
class MaterialRandomizer : public Component {
public:
    std::vector<MaterialRef> materials;
    void Start() override;
};

}  // namespace game
