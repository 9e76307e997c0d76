#pragma once

#include <string_view>
#include <vector>

#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

// How a part of a model stands in another shape of it.
struct MovedPart {
    std::string_view part;  // its name behind "Right"; the left one does the same
    Vector3 way, turn;      // metres and degrees, in the part above it
};

// Gives an object of a held weapon the looks of a model that can be blended into other shapes, in place of its stiff
// ones. The parts of the model keep their places.
SkinnedMeshRenderer& MakeBending(GameObject& object, std::string_view model,
                                 const std::vector<std::vector<MovedPart>>& shapes);

}  // namespace game
