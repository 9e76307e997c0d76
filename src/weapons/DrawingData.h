#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// One stroke of the spray can. It is saved with scenes and sent to other players.
struct DrawingData {
    std::vector<Vector3> Points;  // slightly above the surface
    Vector3 ViewDirection;        // points into the surface
    std::string ColorHtml;        // RRGGBB

    RECORD_FIELDS(Points, ViewDirection, ColorHtml)
};

struct DrawingsSavedData {
    std::vector<DrawingData> DrawingsData;

    RECORD_FIELDS(DrawingsData)
};

}  // namespace game
