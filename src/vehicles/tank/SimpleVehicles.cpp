#include "vehicles/tank/SimpleVehicles.h"

#include "online/session/NetCore.h"

namespace game {

void VehicleGameModeInitializer::Wake() {
    const bool inRoom = TarnwickOnline::NetCore::IsOnline();
    for (const auto& object : offlineObjects)
        if (object) object->SetActive(!inRoom);
    for (const auto& object : onlineObjects)
        if (object) object->SetActive(inRoom);
}

}  // namespace game
