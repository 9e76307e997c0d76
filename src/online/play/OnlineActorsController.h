#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"

namespace game {

class NetPlayer;

namespace TarnwickOnline {

class CombatActorBase;

// The register of the simpler fighters of a scene, and of the players whom they hunt. Once a second it lets every one
// who hunts choose his target anew.
class ActorsController : public Singleton<ActorsController> {
public:
    std::vector<Ref<CombatActorBase>> combatActors;  // those that hunt now
    std::vector<Ref<CombatActorBase>> deadActors;
    std::vector<Ref<CombatActorBase>> EnemyActors;  // all whom others may hunt
    std::vector<Ref<NetPlayer>> NetPlayers;

    void AddEnemy(CombatActorBase& actor);
    void RemoveEnemy(CombatActorBase& actor);
    void AddPlayer(NetPlayer& player);
    void RemovePlayer(NetPlayer& player);
    bool IsSomeActorActive() const;

    void Start() override;

private:
    Routine Retarget();
    Routine CleanUp();
};

}  // namespace TarnwickOnline

}  // namespace game
