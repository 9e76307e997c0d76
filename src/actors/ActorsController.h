#pragma once

#include <vector>

#include "actors/EnemiesTypes.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// The register of a scene's combat actors. Once a second it lets every active one choose its target anew.
class ActorsController : public Component {
public:
    static ActorsController* Instance() { return instance->Get(); }  // null without a scene that has one

    std::vector<Ref<CombatActorBase>> CombatActors;  // all that live, in the order of their start
    std::vector<Ref<CombatActorBase>> DeadActors;    // whose bodies remain
    std::vector<Ref<CombatActorBase>> EnemyActors;   // all that ever started, dead ones too
    EnemiesTypes enemiesTypes;
    std::vector<Ref<NetPlayer>> NetPlayers;  // of a room, that actors may hunt

    void AddPlayer(NetPlayer& player);
    void RemovePlayer(NetPlayer& player);
    void AddEnemy(CombatActorBase& actor);
    void RemoveEnemy(CombatActorBase& actor);
    bool IsSomeActorActive() const;

    void Wake() override;
    void Start() override;
    void OnDestroy() override;

private:
    Routine TryToChangeTargetForEnemies();
    Routine CheckPlayer();

    static inline Static<Ref<ActorsController>> instance;
};

}  // namespace game
