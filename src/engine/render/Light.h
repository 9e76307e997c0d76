#pragma once

#include "engine/base/Component.h"
#include "engine/math/Color.h"
#include "engine/render/Listed.h"

namespace engine {

// A lamp or the sun. An enabled sun shines along its object's forward direction and replaces the environment's sun.
class Light : public Component, public detail::ListedWhileOn<Light> {
public:
    enum class Kind { Sun, Point, Spot };

    Kind kind = Kind::Point;
    Color color;
    float intensity = 1;
    float range = 10;           // metres, for lamps
    float spotAngle = 30;       // degrees across the cone
    float innerSpotAngle = 20;  // up to this angle the light has its full strength
    bool shadows = true;        // of the sun; lamps cast none

    void OnEnable() final { Enlist(); }
    void OnDisable() final { Delist(); }
};

}  // namespace engine
