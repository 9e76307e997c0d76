#pragma once

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune::Legacy {

// A warning lamp whose light goes on and off.
class BlinkingLight : public Component {
public:
    float onTime = 0.5f, offTime = 0.5f;  // seconds

    void OnEnable() override;

private:
    Routine Blink();
};

}  // namespace game::Ombrevo::Kestrune::Legacy
