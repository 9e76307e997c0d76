#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Component.h"

namespace game {

// Turns its object all the time about its own vertical axis.
class Rotate : public Component {
public:
    float speed = 20;  // degrees a second

    void Update() override { transform.Rotate({0, speed * Time().Delta(), 0}); }
};

}  // namespace game
