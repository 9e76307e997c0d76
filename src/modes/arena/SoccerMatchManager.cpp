#include "modes/arena/SoccerMatchManager.h"

#include <cmath>

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "modes/arena/SoccerPlacementBlockZone.h"
#include "player/MessageOnTheScreen.h"

namespace game {

bool SoccerMatchManager::CanPlaceObjectAt(Vector3 position, bool consumeCooldown, std::string& reason) {
    reason.clear();
    if (!_restrictPlayerPlacement) return true;
    for (const auto* zone : FindComponents<SoccerPlacementBlockZone>()) {
        if (!zone->Enabled() || !zone->Contains(position)) continue;
        reason = "You cannot place objects in this soccer zone.";
        return false;
    }
    if (_playerPlacementCooldownSeconds <= 0) return true;
    const double now = Time().RealNow();
    if (now < _nextLocalPlacementAllowedTime) {
        reason = Format("Placement cooldown: {0}s.", int(std::ceil(_nextLocalPlacementAllowedTime - now)));
        return false;
    }
    if (consumeCooldown) _nextLocalPlacementAllowedTime = now + _playerPlacementCooldownSeconds;
    return true;
}

void SoccerMatchManager::ShowPlacementDeniedMessage(const std::string& reason) {
    if (Time().RealNow() < _nextPlacementMessageAllowedTime) return;
    _nextPlacementMessageAllowedTime = Time().RealNow() + _placementMessageCooldownSeconds;
    if (MessageOnTheScreen* message = MessageOnTheScreen::Instance())
        message->ShowMesage(reason.empty() ? "You cannot place an object here." : reason);
}

}  // namespace game
