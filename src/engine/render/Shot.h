#pragma once

#include <optional>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Environment.h"

namespace engine {

class Renderer;

// Everything needed to draw one picture of the world: camera, light and the renderers to show.
struct Shot {
    Pose pose;
    float fieldOfView = 60, nearDistance = 0.1f, farDistance = 1000;
    Camera::Clear clear = Camera::Clear::Sky;
    Color background;
    Rect viewport{0, 0, 1, 1};
    const Atmosphere* atmosphere = nullptr;
    std::optional<Color> water;  // colour of the water, if the camera is under water
    std::vector<Renderer*> renderers;
    // The world's lamps shine, and shadows reach as far as the quality says. False for portraits, which have no lamps.
    bool ofWorld = true;
};

}  // namespace engine
