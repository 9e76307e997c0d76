#pragma once

#include "engine/Forward.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;
enum class FireButtonPressedState;

// The player rides an actor: his movement input steers it, his fire button makes it strike, and its hit points show as
// his.
class ActorRide {
public:
    explicit ActorRide(CombatActorBase& actor) : _actor(actor) {}
    ActorRide(const ActorRide&) = delete;

    int fightStateEntries = 0;  // blows in a row
    bool isJump = false;        // has not landed yet
    Vector3 moveVector;         // the player's input

    void Posses();
    void PlayerExit();
    void Tick();
    void Steer();        // every physics step
    void CarryPlayer();  // his own body comes along
    void Jump();
    void Punch();  // hits all round before it, or uses a power; once for each press of the button
    void AttackButton(FireButtonPressedState state);
    void AttackButtonSync();  // on all devices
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
