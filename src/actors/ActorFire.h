#pragma once

#include "world/Flammable.h"

namespace game {

class CombatActorBase;
class IExtendedState;

// The fire on an actor. A spell can set the actor on fire too, and that fire ends with the spell.
class ActorFire : public Flammable {
public:
    explicit ActorFire(CombatActorBase& actor) : _actor(actor) {}
    ActorFire(const ActorFire&) = delete;

    void SetOnFire(float duration, float damage);  // lasts this many real seconds, with damage twice a second
    void Smother();                                // puts the fire out at once, without steam
    // Also works on dead actors, as a tornado of fire burns them, too.
    void SetOnFireDead();
    void StopFireDeadDelayed();

    void PlayBurningAnimation();
    void EnableFireEffect();
    void DisableFireEffect();

protected:
    Component& FlammableThing() override;
    Flames GetFlames() override;
    bool CatchesFire() override;
    void SufferFire() override;
    bool BurnsOn() const override;
    void OnFireBegins() override;
    void OnFirePutOut() override;

private:
    Routine BurningCoroutine(float duration, float damage);
    Routine StopFireOnDeadDelayedCoroutine();
    void Hurt(float damage);
    void ShowSteamFX();

    IExtendedState* interrupted = nullptr;  // behaviour that the actor returns to after running about on fire

    CombatActorBase& _actor;
    RoutineHandle burning, deadFire;
};

}  // namespace game
