#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace engine {

// A control on the canvas that does what one of a device would do: it writes a value to the path of that control
// ("<Gamepad>/leftStick"), and the actions bound to it follow.
class OnScreenControl : public Component {
public:
    std::string controlPath;  // empty: it reaches no action

    void OnDisable() override;  // lets go of the control

protected:
    void Send(float value);
    void Send(Vector2 value);  // to the control's x and y

private:
    Vector2 sent;
    bool isVector = false;
};

}  // namespace engine
