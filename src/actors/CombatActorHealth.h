#pragma once

#include "core/Hit.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/net/NetworkStream.h"

namespace game {

class CharacterHealth;
class CombatActorBase;
class IMortal;
class MuzzleFlash;

// The hit points of a combat actor, an AI gunman or a drone, on the same object. In a room the host alone decides on
// them and tells every copy. Whoever strikes calls TakeHit, which asks him when it must.
class CombatActorHealth : public Component, public Hittable, public Streamed {
public:
    Event<> OnHealthChanged;

    float maxHP = 100;  // a value of the player's skills settings replaces it, in a room of whoever placed the actor
    float currentHp = 0;
    bool immortal = false;
    bool block = true;  // in kill-or-die nothing hurts a boss in its first seconds
    Ref<CombatActorBase> actor;
    Ref<IMortal> mortal;  // served in place of an actor
    Ref<MuzzleFlash> hitFx;
    Ref<AudioSource> damageSound;
    Ref<CharacterHealth> ch;  // of the player who rides the actor

    // Does nothing on a guest's device. `fromPlayer`: the kill counts as the player's.
    void TakeDamage(float damage, bool fromPlayer);
    // Without asking the host, on every device.
    void TakeDamageForAllClients(float damage);
    // What reaches every copy.
    void SyncDamage(float damage);
    void RequestDamageFromClient(float damage, const CallInfo& info);
    void SetMaxHp(float hp);
    // It has died, and this device struck it last: see ShotsOfPlayers.h for what that is worth.
    void CountKill();
    void PlayHitReaction();

    Kind HitKind() const override { return Kind::Actor; }
    bool IsHitAt(const GameObject& part) const override;  // the body or a limb
    void TakeHit(const Hit& hit) override;

    void Wake() override;
    void Start() override;
    void Stream(NetworkStream& stream) override;  // who comes later learns of earlier wounds

    static MethodTable Methods();

private:
    bool started = false;         // before that it has no hit points
    float earlyWounds = 0;        // that it suffers once it has
    bool toldOfStrength = false;  // by the device that runs it
    // Of a room: whose kill it is once it dies. Flames don't change that.
    int lastStriker = 0;             // the player whose device struck it last, as the host knows
    bool struckByOwnPlayer = false;  // the last blow of this device was his own, not that of an ally
    double lastStruck = -1'000'000;  // by this device, in real time

    Routine StartUp();
    void TakeStrength(float full);
    void Suffer(const Hit& hit);
    void TellWhoseKillItIs();
    void Shatter();
    void FlyOff(Shockwave& blast);
};

}  // namespace game
