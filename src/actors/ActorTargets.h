#pragma once

#include "core/ActorTypes.h"
#include "engine/Forward.h"
#include "engine/base/Routine.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// Knows the side of an actor, and chooses its targets. The current target is in ActorState.
class ActorTargets {
public:
    explicit ActorTargets(CombatActorBase& actor) : _actor(actor) {}
    ActorTargets(const ActorTargets&) = delete;

    // --- Sides ---
    bool IsEnemy(const CombatActorBase& other) const;
    bool HuntsPlayers() const;
    void ChangeTypeOfActor(TypeOfActor type);  // changes the actor's tag and the layer of its shots, too
    void SetAsAlly();
    void SetAsEnemy();
    void ChangeSides();  // called when the actor was infected
    void UpdateShots();  // lets later shots hit the player or pass through him, as the actor's side and behaviour say

    // --- Choice ---
    // Returns the nearest enemy that the actor can hunt, or null, and sets ActorTarget. An enemy that flies can't be
    // hunted by an actor on the ground, which uses a power against it instead.
    Transform* FindNearest();
    Routine Coroutine_ClearTarget();  // chooses a new target again and again, for the bots of the team shooter

private:
    void TakeSide(TypeOfActor type);
    bool MayTarget(const CombatActorBase& other) const;
    CombatActorBase* FindNearestFoe() const;
    NetPlayer* FindNearestNetPlayer() const;  // null offline
    Transform* FindNearestPlayer() const;

    CombatActorBase& _actor;
};

}  // namespace game
