#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/math/Vector.h"

namespace game {

// Runs a soccer match. There is one only on soccer maps, whose pitch it keeps clear of things.
class SoccerMatchManager : public NewestSingleton<SoccerMatchManager> {
public:
    bool _restrictPlayerPlacement = true;
    float _playerPlacementCooldownSeconds = 3;       // real seconds from one thing to the next
    float _placementMessageCooldownSeconds = 0.75f;  // real seconds from one refusal to the next

    // Whether the player may place something there now, and if not, why. With `consumeCooldown` he does.
    bool CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason);
    void ShowPlacementDeniedMessage(const std::string& reason);

private:
    double _nextLocalPlacementAllowedTime = 0, _nextPlacementMessageAllowedTime = 0;
};

}  // namespace game
