#pragma once

#include <string_view>
#include <vector>

#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

// The place of one part of a model in another shape of this model.
struct MovedPart {
    std::string_view part;  // name of the part without "Right"; the left part moves in the mirrored way
    Vector3 way, turn;      // metres and degrees, relative to the parent part
};

// Replaces the rigid meshes of a held weapon by one mesh with a blend shape for each item of `shapes`. The parts of the
// model keep their places.
SkinnedMeshRenderer& MakeBending(GameObject& object, std::string_view model,
                                 const std::vector<std::vector<MovedPart>>& shapes);

}  // namespace game
