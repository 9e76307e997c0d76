#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"

namespace engine {

// Boxes of an object, such as the walls of a house, that nobody can see through. Things wholly behind them are not
// drawn; things inside of them are.
class ViewBlocker : public Component, public detail::Listed<ViewBlocker> {
public:
    std::vector<Bounds> boxes;  // in the object's coordinates
};

}  // namespace engine
