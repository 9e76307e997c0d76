#pragma once

#include "core/ActorTypes.h"
#include "engine/Forward.h"
#include "engine/base/Routine.h"

namespace game {

class CombatActorBase;
class NetPlayer;

// Whose side an actor is on and whom it hunts. What it hunts at the moment stands in ActorState.
class ActorTargets {
public:
    explicit ActorTargets(CombatActorBase& actor) : _actor(actor) {}
    ActorTargets(const ActorTargets&) = delete;

    // --- Sides ---
    bool IsEnemy(const CombatActorBase& other) const;
    void ChangeTypeOfActor(TypeOfActor type);  // with all that shows its side to others
    void SetAsAlly();
    void SetAsEnemy();
    void ChangeSides();  // it was infected

    // --- Choice ---
    // The nearest foe that it can hunt, or null; also sets ActorTarget. A ground actor uses a power against flyers.
    Transform* FindNearest();
    Routine Coroutine_ClearTarget();  // chooses anew all the time, as bots of the team shooter do

private:
    void TakeSide(TypeOfActor type);
    void MoveBullets(int to);
    bool MayTarget(const CombatActorBase& other) const;
    bool HuntsPlayers() const;
    CombatActorBase* FindNearestFoe() const;
    NetPlayer* FindNearestNetPlayer() const;  // null offline
    Transform* FindNearestPlayer() const;

    CombatActorBase& _actor;
};

}  // namespace game
