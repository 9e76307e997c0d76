#include "modes/arena/PvpArenaUnitsHandler.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"

namespace game {

void PvpArenaUnitsHandler::ActivateAllUnits() {
    for (const auto* side : {&_playerUnits, &_enemyUnits})
        for (const auto& unit : std::vector(*side))
            if (unit) unit->Activate();
}

bool PvpArenaUnitsHandler::Stand(const std::vector<Ref<CombatActorBase>>& units) {
    return std::ranges::any_of(units,
                               [](const auto& unit) { return unit && unit->health && unit->health->currentHp > 0; });
}

}  // namespace game
