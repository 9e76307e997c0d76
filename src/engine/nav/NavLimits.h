#pragma once

#include "engine/base/Component.h"

namespace engine {

// Ground outside this box, which lies along the world's axes, is left out of the navigation mesh. Nobody has to wait
// for the hills round a map that cannot be reached.
class NavLimits : public Component {
public:
    Vector3 center;
    Vector3 size = Vector3::One;
};

}  // namespace engine
