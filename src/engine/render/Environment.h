#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"

namespace engine {

// Sky, sun, ambient light and fog. Colours are linear light, not sRGB. The initial values are a bright day.
struct Atmosphere {
    enum class FogMode { None, Linear, Exponential, ExponentialSquared };

    Color skyHorizon{0.66f, 0.84f, 0.97f};
    Color skyTop{0.10f, 0.36f, 0.80f};
    float stars = 0, clouds = 0.5f;  // 0 to 1
    bool skyBelow = false;           // the sky goes on below the horizon, for maps in space

    Vector3 towardsSun{-0.45f, 0.8f, 0.55f};
    Color sunColor{1.0f, 0.92f, 0.78f};
    float sunIntensity = 1.45f;

    Color ambientSky{0.50f, 0.66f, 0.90f};  // on surfaces that face up
    Color ambientEquator{0.42f, 0.51f, 0.62f};
    Color ambientGround{0.34f, 0.36f, 0.34f};  // on surfaces that face down
    float ambientIntensity = 0.6f;

    // Fog takes the colour of the sky in the same direction, times this.
    Color fogColor;
    FogMode fogMode = FogMode::ExponentialSquared;
    float fogDensity = 0.006f;
    float fogStart = 20, fogEnd = 300;  // metres, for linear fog
};

// The atmosphere of a scene.
class Environment : public Component, public Atmosphere, public detail::Listed<Environment> {
public:
    // A camera inside of such an area sees only a few metres far, and everything in this colour.
    struct Water {
        Bounds area;
        Color color;
    };
    std::vector<Water> waters;

    // Returns the first active environment, preferring those of the active scene. If there is none, creates one in the
    // active scene.
    static Environment& Current();
};

}  // namespace engine
