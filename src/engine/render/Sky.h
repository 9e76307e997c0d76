#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/Component.h"
#include "engine/math/Color.h"

namespace engine {

// The weather that a sky can have. Colours and strengths are factors on those of the hour.
struct SkyProfile {
    std::string name = "Clear";
    float clouds = 0.5f;  // 0 to 1
    float stars = 0;      // by day
    bool below = false;   // sky is drawn below the horizon, too
    Color tint;           // of the sky and what it lights, linear
    // Of the sky by day, linear, where it isn't blue.
    std::optional<Color> horizon, top;
    float sunlight = 1, ambient = 1;
    float fogDensity = 0.006f;
};

// Sets the environment of its scene by the time of day and the weather. Whatever else changes the environment stays
// until the hour or the profile changes the next time.
class Sky : public Component {
public:
    float Hour() const { return hour; }  // 0 to 24
    void SetHour(float newHour);
    const std::shared_ptr<const SkyProfile>& Profile() const { return profile; }
    void SetProfile(std::shared_ptr<const SkyProfile> newProfile);  // null: a clear day

    void OnEnable() override { Apply(); }

private:
    void Apply();

    float hour = 10;
    std::shared_ptr<const SkyProfile> profile;
};

}  // namespace engine
