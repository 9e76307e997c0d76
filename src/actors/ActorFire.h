#pragma once

#include "world/Flammable.h"

namespace game {

class CombatActorBase;
class IExtendedState;

// The fire on an actor. A spell sets him alight too, and that fire ends with the spell.
class ActorFire : public Flammable {
public:
    explicit ActorFire(CombatActorBase& actor) : _actor(actor) {}
    ActorFire(const ActorFire&) = delete;

    Ref<AudioSource> fireSound;

    void SetOnFire(float duration, float damage);  // real seconds; damage twice a second
    void Smother();                                // at once and without steam
    // A tornado of fire lights the dead, too.
    void SetOnFireDead();
    void StopFireDeadDelayed();

    void PlayBurningAnimation();
    void EnableFireEffect();
    void DisableFireEffect();
    void EnableFireSound();
    void DisableFireSound();
    void UpdateFireSound();  // every frame: swells and dies down with the fire

    Routine BlockBurn();  // nothing burns in its first seconds: many things are spawned into fires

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
    void RunAbout();

    IExtendedState* interrupted = nullptr;  // what he did before he ran about burning

    CombatActorBase& _actor;
    RoutineHandle burning, deadFire;
};

}  // namespace game
