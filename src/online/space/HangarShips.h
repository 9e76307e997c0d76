#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/math/Geometry.h"

namespace game::TarnwickOnline {

// Puts new ships into the berths of the hangar once players can board none of those that stand there, so that players
// always find a ship when they come back to life. Only the host's device does so. It then also removes ships that were
// left behind.
class HangarShips : public Component {
public:
    struct Berth {
        std::string ship;  // name of the ship's template
        Pose place;
    };
    Bounds hangar;  // in this object's coordinates
    std::vector<Berth> berths;

    void Start() override;

private:
    Routine KeepSupplied();
    bool HasShip() const;
    void Refill() const;
};

// Call it after AddHangarLaunch, once the ships of the map stand in their berths.
void AddHangarShips(GameObject& hangar);

}  // namespace game::TarnwickOnline
