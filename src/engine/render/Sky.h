#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/Component.h"
#include "engine/math/Color.h"

namespace engine {

// The weather of a sky. Colours and strengths are factors on those of the time of day.
struct SkyProfile {
    std::string name = "Clear";
    float clouds = 0.5f;  // 0 to 1
    float stars = 0;      // 0 to 1, by day; at night all are seen
    bool below = false;   // sky is drawn below the horizon, too
    Color tint;           // factor on the colours of the sky and of its light; linear
    // Colours of the sky by day, linear; without them it is blue.
    std::optional<Color> horizon, top;
    float sunlight = 1, ambient = 1;
    float fogDensity = 0.006f;
};

// Sets the environment of its scene by the time of day and the weather. It only does so when it is enabled and when the
// hour or the profile is set, so other changes of the environment last until then.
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
