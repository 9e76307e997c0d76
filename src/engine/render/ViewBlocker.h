#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"

namespace engine {

// Boxes of an object, such as the rooms of a house. Things wholly behind them are not drawn, unless the viewer is close
// to the object and could see them through its windows. Things inside of them are drawn.
class ViewBlocker : public Component, public detail::Listed<ViewBlocker> {
public:
    std::vector<Bounds> boxes;  // in the object's coordinates
};

}  // namespace engine
