#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"

namespace game {

// For developers: writes down who switches an object on and off and who destroys it.
class Test_1 : public Component {
public:
    void OnEnable() override { Tell("Enabled"); }
    void OnDisable() override { Tell("Disabled"); }
    void OnDestroy() override { Tell("Destroyed"); }

private:
    void Tell(const char* what) const;
};

}  // namespace game
