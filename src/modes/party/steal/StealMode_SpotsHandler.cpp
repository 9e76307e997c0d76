#include "modes/party/steal/StealMode_SpotsHandler.h"

#include "core/Format.h"
#include "core/LoggerHelper.h"

namespace game::Logic::StealMode {

StealMode_SpotsGroup* StealMode_SpotsHandler::GetNotOwnedSpots() const {
    for (size_t i = 1; i < SpotsGroups.size(); ++i)
        if (!SpotsGroups[i]->HasOwner) return SpotsGroups[i].Get();
    return nullptr;
}

StealMode_SpotsGroup* StealMode_SpotsHandler::GetSpotsByOwnerId(int id) const {
    for (const auto& base : SpotsGroups)
        if (base->OwnerId == id) return base.Get();
    return nullptr;
}

StealMode_Spot* StealMode_SpotsHandler::TryGetOccupiedSpotOfOwner(int ownerId, const Brainrot& figure) const {
    const StealMode_SpotsGroup* base = GetSpotsByOwnerId(ownerId);
    return base ? base->TryGetOccupiedSpotBy(figure) : nullptr;
}

StealMode_Spot* StealMode_SpotsHandler::TryGetEmptySpot(int playerId) const {
    LoggerHelper::Log(Format("[StealMode] TryGetEmptySpot playerId {0}, spot total {1}", playerId, SpotsGroups.size()));
    for (const auto& base : SpotsGroups)
        if (base->OwnerId == playerId)
            if (StealMode_Spot* spot = base->TryGetFreeSpot()) return spot;
    return nullptr;
}

}  // namespace game::Logic::StealMode
