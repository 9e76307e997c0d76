#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

class CombatActorBase;

// The two sides of an arena battle. It is there only while one is prepared or fought.
class PvpArenaUnitsHandler : public NewestSingleton<PvpArenaUnitsHandler> {
public:
    void AddPlayerUnit(CombatActorBase& actor) { _playerUnits.emplace_back(actor); }
    void AddEnemyUnit(CombatActorBase& actor) { _enemyUnits.emplace_back(actor); }
    void ActivateAllUnits();
    // Whether somebody of the side still lives.
    bool PlayerUnitsStand() const { return Stand(_playerUnits); }
    bool EnemyUnitsStand() const { return Stand(_enemyUnits); }

private:
    static bool Stand(const std::vector<Ref<CombatActorBase>>& units);

    std::vector<Ref<CombatActorBase>> _playerUnits, _enemyUnits;
};

}  // namespace game
