#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace game {

// For developers: logs from where its object is switched on, switched off or destroyed.
class Test_1 : public Component {
public:
    void OnEnable() override { Tell("Enabled"); }
    void OnDisable() override { Tell("Disabled"); }
    void OnDestroy() override { Tell("Destroyed"); }

private:
    void Tell(const char* what) const;
};

}  // namespace game
