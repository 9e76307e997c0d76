#pragma once

#include "engine/Forward.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
enum class FireButtonPressedState;

// Lets the player ride an actor: the movement input steers the actor, the fire button makes it strike, and the player
// has its hit points.
class ActorRide {
public:
    explicit ActorRide(CombatActorBase& actor) : _actor(actor) {}
    ActorRide(const ActorRide&) = delete;

    int fightStateEntries = 0;  // blows that have begun in a row
    bool isJump = false;        // the actor has not landed yet
    Vector3 moveVector;         // the player's input

    void Posses();
    void PlayerExit();
    void Tick();
    void Steer();        // called in every physics step
    void CarryPlayer();  // moves the player's own body along
    void Jump();
    // Hits everything in front of the actor, or uses a power; has an effect once for each press of the button.
    void Punch();
    void AttackButton(FireButtonPressedState state);
    void AttackButtonSync();  // called on all devices of a room
    void StopAnsweringFireButton();

private:
    Transform* FoeInView() const;
    Routine hpWait();

    CombatActorBase& _actor;
    bool _punchAttackButtonClicked = false;
    bool ReloadingInstantAttack = false;
    double _instantAttackStartReloadTime = 0;  // real seconds
    Subscription fireButton = 0;
};

}  // namespace game
