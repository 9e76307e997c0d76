#pragma once

#include <optional>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Environment.h"

namespace engine {

class Renderer;

// One look at the world: from where, at what, in which light.
struct Shot {
    Pose pose;
    float fieldOfView = 60, nearDistance = 0.1f, farDistance = 1000;
    Camera::Clear clear = Camera::Clear::Sky;
    Color background;
    Rect viewport{0, 0, 1, 1};
    const Atmosphere* atmosphere = nullptr;
    std::optional<Color> water;  // colour of the water, if the camera is under water
    std::vector<Renderer*> renderers;
    // Whether lamps and the quality's shadows belong to it. A portrait has neither, only the light of a fine day.
    bool ofWorld = true;
};

}  // namespace engine
