#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace engine {

// Base of on-screen controls that work like a control of a device: it sets the value at a path such as
// "<Gamepad>/leftStick", and the actions bound to that path react.
class OnScreenControl : public Component {
public:
    std::string controlPath;  // empty: no action reacts

    void OnDisable() override;  // sets the control back to rest

protected:
    void Send(float value);
    void Send(Vector2 value);  // to the control's x and y

private:
    Vector2 sent;
    bool isVector = false;
};

}  // namespace engine
