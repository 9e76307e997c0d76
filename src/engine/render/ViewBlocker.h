#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"

namespace engine {

// Boxes of an object that nobody sees through. What lies wholly behind them is not drawn; what is inside of them is.
class ViewBlocker : public Component, public detail::Listed<ViewBlocker> {
public:
    std::vector<Bounds> boxes;  // in the object's coordinates
};

}  // namespace engine
