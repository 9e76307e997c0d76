#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"

namespace game {

class NetPlayer;

namespace TarnwickOnline {

class CombatActorBase;

// The register of the simpler fighters in a scene, and of the players whom they hunt. Once a second it lets every
// fighter who is awake choose his target anew.
class ActorsController : public Singleton<ActorsController> {
public:
    std::vector<Ref<CombatActorBase>> combatActors;  // fighters that are alive, and hunt when awake
    std::vector<Ref<CombatActorBase>> deadActors;
    std::vector<Ref<CombatActorBase>> EnemyActors;  // all fighters that others may hunt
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
