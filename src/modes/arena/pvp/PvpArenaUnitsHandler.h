#pragma once

#include <string>
#include <vector>

#include "core/ActorTypes.h"
#include "core/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "modes/arena/pvp/SpawnSpotsHandler.h"

namespace game {

class CombatActorBase;

// The two sides of a battle in the arena. The fighters first take their spots, then they fight until one side has
// nobody left. Exists only on the arena's map.
class PvpArenaUnitsHandler : public NewestSingleton<PvpArenaUnitsHandler> {
public:
    Ref<SpawnSpotsHandler> _spawnSpotsHandler;
    Ref<PvpArenaSpawnSpot> CurrentPlayerSpot;  // where the player's next fighter goes; null: all spots are taken

    // --- Before the battle ---
    bool TrySpawnPlayerUnitAtCurrentSpot(const std::string& id);
    void SelectNextSpot();
    void SelectAddedSpot();   // goes on with a spot that was added when all others were taken
    void ResetCurrentSpot();  // starts again with the first spot
    // Mark the current spot while the player chooses a fighter.
    void SetSelectedViewCurrentSpot();
    void SetDeselectedViewCurrentSpot();
    // Makes the opponent's fighters appear one by one. `delay` is in seconds.
    void SpawnEnemyUnits(float delay);
    bool EnemyUnitsSpawned() const { return _enemyUnitsSpawned; }

    // --- The battle ---
    void ActivateAllUnits();
    bool IsFighting() const { return _battleStarted; }
    // Adds a fighter, or a helper that a fighter calls during the battle.
    void AddPlayerUnit(CombatActorBase& actor) { AddUnit(_playerUnits, actor); }
    void AddEnemyUnit(CombatActorBase& actor) { AddUnit(_enemyUnits, actor); }
    bool PlayerUnitsStand() const { return _playerUnits.Stand(); }
    bool EnemyUnitsStand() const { return _enemyUnits.Stand(); }

    // --- After it ---
    void RemoveAllUnits();
    void RemoveAllPlayerUnits();
    void RemoveAllEnemyUnits() { Remove(_enemyUnits); }

    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void OnDestroy() override;

private:
    struct Side {
        TypeOfActor type;
        std::vector<Ref<CombatActorBase>> units{};
        int ordered = 0;   // number of units that are still being spawned
        int removals = 0;  // raised when the side is cleared, so that units ordered before don't join it

        bool Stand() const;  // at least one unit is alive or still being spawned
    };

    Task<> Spawn(Side& side, GameObjectType type, PvpArenaSpawnSpot& spot);
    Routine EnemiesArrive(float delay);
    static int ChooseItem(int level, int count, const std::vector<int>& chosen);
    static GameObjectType GetGameObjectTypeById(const std::string& id);
    void AddUnit(Side& side, CombatActorBase& actor);
    void CreateHealthBarForActor(CombatActorBase& actor, bool ally) const;
    void Remove(Side& side);
    void CheckWinConditions(CombatActorBase* actor);

    int _currentSpotIndex = -1;
    bool _isSelectedView = false;
    Side _playerUnits{TypeOfActor::Allias}, _enemyUnits{TypeOfActor::Enemies};
    bool _battleStarted = false;
    bool _enemyUnitsSpawned = false;
    RoutineHandle arrival;
};

}  // namespace game
