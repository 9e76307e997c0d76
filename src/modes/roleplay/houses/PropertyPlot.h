#pragma once

#include "engine/base/Routine.h"
#include "modes/roleplay/PlayerZone.h"
#include "modes/roleplay/houses/PropertyConfig.h"

namespace game {

// A place of the role-play city on which a house can rise. Whoever stands on its marked spot while it is free may
// choose one.
class PropertyPlot : public PlayerZone {
public:
    using PropertySize = PropertyConfig::PropertySize;

    PropertySize size = PropertySize::Small;  // the largest house that fits
    int propertyPlotId = 0;                   // of its own on the map
    Ref<Transform> buyPoint;                  // in the middle of its zone, with the sign
    Ref<GameObject> spawnedHouse;
    int nextHouse = 0;  // the last that its owner wanted here
    int owner = 0;      // by actor number; 0: nobody yet

    bool IsHouseRising() const;
    // Whether it belongs to somebody else who is here.
    bool IsTakenFrom(int player) const;

    // Takes a new house in place of the old one. It is never free again.
    void OnPropetyOccupied(GameObject& house);

    void Start() override { StartRoutine(Register()); }

protected:
    void OnPlayerEntered() override;
    void OnPlayerLeft() override;

private:
    Routine Register();
};

}  // namespace game
