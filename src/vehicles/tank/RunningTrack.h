#pragma once

#include "engine/base/Component.h"

namespace game {

// The links of one track of a tank. They run as it goes over the ground, whoever drives it on whichever device.
class RunningTrack : public Component {
public:
    void Start() override;
    void Update() override;

private:
    // Where the track touches the ground; the tank turns round its own middle.
    Vector3 Foot() const { return transform.TransformPoint(foot); }

    Ref<Transform> above, below;  // the links on the wheels, and those on the ground
    Vector3 foot, lastPlace;
    float way = 0;  // metres, less than one link
};

}  // namespace game
