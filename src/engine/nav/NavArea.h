#pragma once

#include "engine/base/Component.h"

namespace engine {

// Ground within this box, which turns and scales with its object, belongs to an area, or is closed to all. Read when
// the navigation mesh is built.
class NavArea : public Component {
public:
    Vector3 center;
    Vector3 size = Vector3::One;
    int area = 0;  // 0 to 15
    bool closed = false;
};

}  // namespace engine
