#pragma once

#include "engine/base/Component.h"
#include "engine/math/Spline.h"

namespace game {

// A track that is laid in the map, in the coordinates of its object: TheTrain has one, on the object "Track".
class SplinePath : public Component {
public:
    Spline line;
};

}  // namespace game
