#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/math/Vector.h"

namespace game {

// One stroke of the spray can, as scenes are saved and as other players get it.
struct DrawingData {
    std::vector<Vector3> Points;  // lifted off the surface
    Vector3 ViewDirection;        // into the surface
    std::string ColorHtml;        // RRGGBB

    RECORD_FIELDS(Points, ViewDirection, ColorHtml)
};

struct DrawingsSavedData {
    std::vector<DrawingData> DrawingsData;

    RECORD_FIELDS(DrawingsData)
};

}  // namespace game
