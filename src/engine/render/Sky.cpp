#include "engine/render/Sky.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Environment.h"

namespace engine {

namespace {

// Direction of the sun at 6 and at 12 o'clock. At 10 o'clock it is that of a default Atmosphere.
constexpr Vector3 sunrise{-0.986f, 0, 0.166f}, noon{0.084f, 0.863f, 0.498f};

// Colours that replace those of the day at dusk and dawn, and at night.
const Color duskHorizon{0.95f, 0.50f, 0.30f}, duskTop{0.20f, 0.24f, 0.52f}, duskSun{1.0f, 0.55f, 0.28f};
const Color nightHorizon{0.035f, 0.060f, 0.125f}, nightTop{0.006f, 0.011f, 0.038f}, moon{0.55f, 0.70f, 1.0f};
const Color nightAbove{0.13f, 0.19f, 0.38f}, nightAside{0.09f, 0.13f, 0.25f}, nightBelow{0.05f, 0.06f, 0.09f};
constexpr float moonIntensity = 0.22f;

float Smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

}  // namespace

void Sky::SetHour(float newHour) {
    if (!std::isfinite(newHour)) return;
    hour = newHour;
    Apply();
}

void Sky::SetProfile(std::shared_ptr<const SkyProfile> newProfile) {
    profile = std::move(newProfile);
    Apply();
}

void Sky::Apply() {
    if (!IsActiveAndEnabled()) return;
    static const SkyProfile clear;
    const SkyProfile& weather = profile ? *profile : clear;
    const Atmosphere bright;
    Environment& now = Environment::Current();

    const float angle = (hour - 6) * 15 * DegreesToRadians;
    Vector3 sun = sunrise * std::cos(angle) + noon * std::sin(angle);
    const float day = Smooth(-0.1f, 0.3f, sun.y), dusk = Smooth(-0.2f, 0.02f, sun.y) * (1 - Smooth(0.05f, 0.4f, sun.y));
    auto at = [&](Color night, Color atDusk, Color atDay) {
        return Color::Lerp(Color::Lerp(night, atDay, day), atDusk, dusk) * weather.tint;
    };
    auto lights = [&](Color night, Color atDay) { return Color::Lerp(night, atDay, day) * weather.tint; };
    now.skyHorizon = at(nightHorizon, duskHorizon, weather.horizon.value_or(bright.skyHorizon));
    now.skyTop = at(nightTop, duskTop, weather.top.value_or(bright.skyTop));
    now.ambientSky = lights(nightAbove, bright.ambientSky);
    now.ambientEquator = lights(nightAside, bright.ambientEquator);
    now.ambientGround = lights(nightBelow, bright.ambientGround);
    now.ambientIntensity = bright.ambientIntensity * weather.ambient;
    now.stars = std::max(1 - day, weather.stars);
    now.skyBelow = weather.below;
    now.clouds = weather.clouds;
    now.fogDensity = weather.fogDensity;

    // At night the moon shines, opposite the sun. Near the horizon, while they change over, neither does.
    const bool isNight = sun.y < 0;
    const float height = std::abs(sun.y);
    now.sunColor = isNight ? moon : Color::Lerp(duskSun, bright.sunColor, Smooth(0.05f, 0.5f, height));
    now.sunColor = now.sunColor * weather.tint;
    now.sunIntensity = (isNight ? moonIntensity : bright.sunIntensity) * Smooth(0, 0.2f, height) * weather.sunlight;
    if (isNight) sun = -sun;
    now.towardsSun = sun.WithY(std::max(height, 0.15f));  // if it stood lower, shadows would never end
}

}  // namespace engine
