#pragma once

#include "engine/Forward.h"
#include "engine/base/Ref.h"
#include "engine/base/Routine.h"

namespace game {

class CombatActorBase;

// The fire on an actor. It takes many contacts with flames to set one alight, or one spell. The fire goes out in water,
// by itself where no other fire is near, and when the spell ends.
class ActorFire {
public:
    explicit ActorFire(CombatActorBase& actor) : _actor(actor) {}
    ActorFire(const ActorFire&) = delete;

    bool burned = false;  // burns
    float burnHp = 50;    // contacts with fire until it burns
    Ref<AudioSource> fireSound;

    void SetOnFire(float duration, float damage);  // real seconds; damage twice a second
    void Burn();                                   // one contact with fire
    bool PutOutFire();                             // false beside a fire field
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

private:
    Routine Burned();
    Routine BurningCoroutine(float duration, float damage);
    Routine StopFireOnDeadDelayedCoroutine();
    void ShowSteamFX();

    CombatActorBase& _actor;
    float fireWait = 0;  // seconds it has burnt since fire was last looked for
    RoutineHandle smoulder, burning, deadFire;
};

}  // namespace game
