#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A spent casing: it flies out along its forward direction, makes a sound when it lands, and disappears.
class CasingScript : public Component {
public:
    float minimumForce = 1.4f, maximumForce = 2.2f;  // metres a second
    float despawnTime = 3;                           // seconds

    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    bool landed = false;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
