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

// The hit points of a combat actor, an AI gunman or a drone, on the same object. Attackers call TakeHit. In a room it
// sends the damage to the host, who alone subtracts hit points and tells all devices.
class CombatActorHealth : public Component, public Hittable, public Streamed {
public:
    Event<> OnHealthChanged;

    float maxHP = 100;  // replaced by the player's own setting for this type, see SkillEditor; in a room the placer's
    float currentHp = 0;
    bool immortal = false;
    bool block = true;  // for the first 3 seconds, in which bosses of kill-or-die cannot be hurt
    Ref<CombatActorBase> actor;
    Ref<IMortal> mortal;  // the gunman or drone, if there is no actor
    Ref<MuzzleFlash> hitFx;
    Ref<AudioSource> damageSound;
    Ref<CharacterHealth> ch;  // hit points of the player who rides the actor

    // In a room damage takes four steps, one for each of the next functions.
    // 1. A guest's device asks the host.
    void RequestDamageFromClient(float damage, const CallInfo& info);
    // 2. The host takes the damage on; guests do nothing here. With `fromPlayer` a kill counts in the player's
    // statistics.
    void TakeDamage(float damage, bool fromPlayer);
    // 3. The host tells all devices.
    void TakeDamageForAllClients(float damage);
    // 4. Each device subtracts the hit points from its copy.
    void SyncDamage(float damage);

    void SetMaxHp(float hp);
    // The host calls this on the device whose player struck last, when the actor has died.
    void CountKill();
    void PlayHitReaction();

    Kind HitKind() const override { return Kind::Actor; }
    bool IsHitAt(const GameObject& part) const override;  // the body or a limb
    void TakeHit(const Hit& hit) override;

    void Wake() override;
    void Start() override;
    void Stream(NetworkStream& stream) override;  // tells players who join later how many hit points are left

    static MethodTable Methods();

private:
    bool started = false;         // currentHp is set when the component starts
    float earlyWounds = 0;        // damage that came before that
    bool toldOfStrength = false;  // maxHP has come from the device that controls the actor
    bool livesElsewhere = false;  // the controller's last state had hit points left
    // For CountKill, in rooms. Damage without an attacker, such as flames, leaves them as they are.
    int lastStriker = 0;             // number of the player whose device struck last; only the host's copy is right
    bool struckByOwnPlayer = false;  // the last blow from this device was the player's own, not that of an ally
    double lastStruck = -1'000'000;  // real time of that blow

    Routine StartUp();
    void TakeStrength(float full);
    void Suffer(const Hit& hit);
    void TellWhoseKillItIs();
    void Shatter();
    bool IsFalling() const;
    void FlyOff(Shockwave& blast);
};

}  // namespace game
