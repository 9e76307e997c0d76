#pragma once

#include "engine/base/Component.h"

namespace game {

// A cell that holds somebody.
class Cell_Building : public Component {
public:
    Vector3 size{2, 2, 2};  // metres

    bool IsEmpty() const;  // but for players
    bool HoldsPlayer() const;
};

}  // namespace game
