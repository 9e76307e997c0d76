#pragma once

#include "engine/base/Component.h"

namespace game {

// The links of one track of a tank. They move as the track passes over the ground, on every device.
class RunningTrack : public Component {
public:
    void Start() override;
    void Update() override;

private:
    // The place where the track touches the ground. It also moves when the tank turns on the spot.
    Vector3 Foot() const { return transform.TransformPoint(foot); }

    Ref<Transform> above, below;  // the links on the wheels, and those on the ground
    Vector3 foot, lastPlace;
    float way = 0;  // metres, less than one link
};

}  // namespace game
