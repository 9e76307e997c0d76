#pragma once

#include "engine/base/Routine.h"
#include "modes/roleplay/PlayerZone.h"
#include "modes/roleplay/houses/PropertyConfig.h"

namespace game {

// A plot of the role-play city on which a house can rise. While it is free, a player who stands on its marked spot can
// choose a house for it.
class PropertyPlot : public PlayerZone {
public:
    using PropertySize = PropertyConfig::PropertySize;

    PropertySize size = PropertySize::Small;  // the largest house that fits
    int propertyPlotId = 0;                   // number of the plot, unique on the map
    Ref<Transform> buyPoint;                  // middle of the zone for buyers, with the sign
    Ref<GameObject> spawnedHouse;
    int nextHouse = 0;  // id of the house that the owner chose last
    int owner = 0;      // number of the player; 0: nobody yet
    int buyer = 0;      // number of the player whose purchase is being registered; 0: nobody

    bool IsHouseRising() const;
    // True if the plot belongs to another player who is in the room.
    bool IsTakenFrom(int player) const;

    // Replaces the previous house by a new one. The plot can't be bought any more afterwards.
    void OnPropetyOccupied(GameObject& house);

    void Start() override { StartRoutine(Register()); }

protected:
    void OnPlayerEntered() override;
    void OnPlayerLeft() override;

private:
    Routine Register();
};

}  // namespace game
