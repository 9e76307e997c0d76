#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game::Ombrevo::Kestrune {

class Motion;

enum class ApplyMode { Override, Add };

// Moves its object by the sum of all subscribed motions, after the updates of each frame.
class MotionApplier : public Component {
public:
    ApplyMode applyMode = ApplyMode::Override;
    bool block = false;  // true: does nothing until the end of the first frame

    void Subscribe(Motion& motion);

    void Start() override;
    void LateUpdate() override;

private:
    Routine Unblock();

    std::vector<Ref<Motion>> motions;
};

}  // namespace game::Ombrevo::Kestrune
