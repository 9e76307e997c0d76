#pragma once

#include "engine/base/Component.h"

namespace engine {

// Ground outside this box, which lies along the world's axes, is left out of the navigation mesh. So no time is lost
// with hills around a map that cannot be reached.
class NavLimits : public Component {
public:
    Vector3 center;
    Vector3 size = Vector3::One;
};

}  // namespace engine
