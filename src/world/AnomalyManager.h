#pragma once

#include <optional>

#include "core/Singleton.h"
#include "world/AnomalyConfig.h"

namespace game {

// Returns what the weather stays around: the player's character, or the vehicle or missile that he controls. Null if
// there is none.
Transform* LeaderOfWeather(bool onFoot);

// Shows one anomaly at a time on the map.
class AnomalyManager : public NewestSingleton<AnomalyManager> {
public:
    // Null ends the current anomaly. Setting the current one again changes nothing.
    void SetAnomaly(const AnomalyConfig* config);
    void DisableCurrentAnomaly();

    void Update() override;
    void OnDestroy() override;

private:
    // Changes that must be undone when the anomaly ends.
    struct AnomalyImplementation {
        const AnomalyConfig* Config = nullptr;
        bool changedHour = false, changedWeather = false;
        std::shared_ptr<const SkyProfile> cachedWeatherProfile;
        Ref<GameObject> vfxObject;
    };

    void Enable(const AnomalyConfig& config);
    void OnControllersSwitched(bool activateCharacter);

    const AnomalyConfig* currentAnomaly = nullptr;
    std::optional<AnomalyImplementation> currentAnomalyImplementation;
};

}  // namespace game
