#pragma once

#include <optional>

#include "core/Singleton.h"
#include "world/AnomalyConfig.h"

namespace game {

// Hangs an object on the player's character, or else on what he drives. Its place and turn seen from there stay as they
// were.
void FollowPlayer(GameObject& object, bool activateCharacter);

// Brings one anomaly at a time over the map.
class AnomalyManager : public NewestSingleton<AnomalyManager> {
public:
    // Null switches anomalies off. The one that is there already stays as it is.
    void SetAnomaly(const AnomalyConfig* config);
    void DisableCurrentAnomaly();

    void Update() override;
    void OnDestroy() override;

private:
    // What is to be undone.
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
