#pragma once

#include "core/Singleton.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

// All bases of the map. The first one is the player's.
class StealMode_SpotsHandler : public SingletonHolder<StealMode_SpotsHandler> {
public:
    std::vector<Ref<StealMode_SpotsGroup>> SpotsGroups;

    StealMode_SpotsGroup* GetNotOwnedSpots() const;  // the next base for a bot; null if all are taken
    StealMode_SpotsGroup* GetSpotsByOwnerId(int id) const;
    StealMode_Spot* TryGetOccupiedSpotOfOwner(int ownerId, const Brainrot& figure) const;
    StealMode_Spot* TryGetEmptySpot(int playerId) const;

    void OnEnable() override { instance = Ref<StealMode_SpotsHandler>(this); }
    void OnDisable() override { instance = Ref<StealMode_SpotsHandler>(); }
};

}  // namespace game::Logic::StealMode
