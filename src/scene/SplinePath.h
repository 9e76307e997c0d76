#pragma once

#include "engine/base/Component.h"
#include "engine/math/Spline.h"

namespace game {

// The line of a railway track, in the space of its object. The map TheTrain has one on the object "Track".
class SplinePath : public Component {
public:
    Spline line;
};

}  // namespace game
