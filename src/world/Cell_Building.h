#pragma once

#include "engine/base/Component.h"

namespace game {

// A cell in which players can lock somebody up.
class Cell_Building : public Component {
public:
    Vector3 size{2, 2, 2};  // metres

    bool IsEmpty() const;  // no actor or thing is inside; players don't count
    bool HoldsPlayer() const;
};

}  // namespace game
