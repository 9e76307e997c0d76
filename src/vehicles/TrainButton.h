#pragma once

#include "engine/base/Component.h"

namespace game {

// Starts and stops the train of a map.
class TrainButton : public Component {
public:
    virtual void ForceStop() = 0;
};

}  // namespace game
