#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/math/Vector.h"

namespace game {

// Runs a soccer match. There is one only on soccer maps, whose pitch it keeps clear of things.
class SoccerMatchManager : public Component {
public:
    static SoccerMatchManager* Instance() { return instance->Get(); }

    bool _restrictPlayerPlacement = true;
    float _playerPlacementCooldownSeconds = 3;       // real seconds from one thing to the next
    float _placementMessageCooldownSeconds = 0.75f;  // real seconds from one refusal to the next

    // Whether the player may place something there now, and if not, why. With `consumeCooldown` he does.
    bool CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason);
    void ShowPlacementDeniedMessage(const std::string& reason);

    void Wake() override { instance = Ref<SoccerMatchManager>(this); }

private:
    static inline Static<Ref<SoccerMatchManager>> instance;
    double _nextLocalPlacementAllowedTime = 0, _nextPlacementMessageAllowedTime = 0;
};

}  // namespace game
