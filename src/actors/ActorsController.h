#pragma once

#include <vector>

#include "actors/EnemiesTypes.h"
#include "core/Singleton.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// The list of all combat actors in a scene. Once a second it makes every active one choose a new target.
class ActorsController : public NewestSingleton<ActorsController> {
public:
    std::vector<Ref<CombatActorBase>> CombatActors;  // living actors, in the order of their start
    std::vector<Ref<CombatActorBase>> DeadActors;    // dead actors whose bodies are still there
    std::vector<Ref<CombatActorBase>> EnemyActors;   // all actors that ever started, including dead ones
    EnemiesTypes enemiesTypes;
    std::vector<Ref<NetPlayer>> NetPlayers;  // players of the room that actors may hunt

    void AddPlayer(NetPlayer& player);
    void RemovePlayer(NetPlayer& player);
    void AddEnemy(CombatActorBase& actor);
    void RemoveEnemy(CombatActorBase& actor);
    bool IsSomeActorActive() const;

    void Start() override;
    void OnDestroy() override;

private:
    Routine TryToChangeTargetForEnemies();
    Routine CheckPlayer();
};

}  // namespace game
