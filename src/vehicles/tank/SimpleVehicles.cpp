#include "vehicles/tank/SimpleVehicles.h"

#include "core/GameStatus.h"

namespace game {

void VehicleGameModeInitializer::Wake() {
    const bool inRoom = GameStatus::IsOnline();
    for (const auto& object : offlineObjects)
        if (object) object->SetActive(!inRoom);
    for (const auto& object : onlineObjects)
        if (object) object->SetActive(inRoom);
}

}  // namespace game
