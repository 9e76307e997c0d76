#pragma once

#include <vector>

#include "actors/EnemiesTypes.h"
#include "core/Singleton.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// The register of a scene's combat actors. Once a second it lets every active one choose its target anew.
class ActorsController : public NewestSingleton<ActorsController> {
public:
    std::vector<Ref<CombatActorBase>> CombatActors;  // all that live, in the order of their start
    std::vector<Ref<CombatActorBase>> DeadActors;    // dead ones whose bodies still lie there
    std::vector<Ref<CombatActorBase>> EnemyActors;   // all that ever started, dead ones too
    EnemiesTypes enemiesTypes;
    std::vector<Ref<NetPlayer>> NetPlayers;  // of a room, that actors may hunt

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
