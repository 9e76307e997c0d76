#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Environment.h"

namespace engine {

class Renderer;
class ViewBlocker;

// Everything needed to draw one picture of the world: camera, light and the things to show.
struct Shot {
    struct Thing {
        Renderer* renderer;
        Bounds bounds;
        int layer;
    };

    Pose pose;
    float fieldOfView = 60, nearDistance = 0.1f, farDistance = 1000;
    Camera::Clear clear = Camera::Clear::Sky;
    Color background;
    Rect viewport{0, 0, 1, 1};
    const Atmosphere* atmosphere = nullptr;
    std::optional<Color> water;  // colour of the water, if the camera is under water
    std::span<const Thing> things;
    uint32_t layerMask = ~0u;                  // layers whose things are shown, one bit each
    std::vector<const ViewBlocker*> blockers;  // of things that the camera draws
    // The world's lamps shine, and shadows reach as far as the quality says. False for portraits, which have no lamps.
    bool ofWorld = true;
};

}  // namespace engine
