#pragma once

#include <string>
#include <vector>

#include "core/ActorTypes.h"
#include "engine/base/Component.h"
#include "engine/net/Target.h"

namespace game {

class CombatActorBase;
class Hittable;

// An extra attack of an actor, beside its blows: a blast, shots, beams, helpers. Each power has a child object of its
// own below the actor, since its methods are called by name. Some powers also serve the player, without an actor.
//
// A power is switched on by the actor's behaviour, by its rider, or when the actor chooses its target. It strikes at
// the events of the actor's animation (OnAnimEventAttack), or repeatedly in a routine (Attacking). Then it ends by
// itself and rests. In a room the device that controls the actor decides all of this, and the others show it.
class SuperPowerBase : public Component {
public:
    using AttackType = SuperPowerAttackType;
    // Metres above the ground; projectiles that fly straight ahead from higher up would miss everyone.
    static constexpr float HighestOrigin = 1.2f;

    // --- Designer's values ---
    float damage = 10;           // hit points of one strike
    float attackTime = 1;        // seconds that Attacking lasts
    float attacksDelayTime = 1;  // seconds between two strikes in Attacking
    float pauseTime = 5;         // real seconds of rest after an attack
    uint32_t attackLayers = 0;   // layers on which the power looks for victims
    AttackType attackType = AttackType::Melee;
    std::vector<Ref<GameObject>> attackFx;  // shown during the attack
    bool _useOnCurrentPlayer = false;       // may hit the player of this device; powers of actors always may

    // --- State ---
    Ref<CombatActorBase> CombatActor;  // the actor that has the power; null if the player has it
    int identificator = 0;             // index among the powers of the actor
    bool isAble = true;                // the power may be switched on now
    bool active = false;               // the power is attacking
    Ref<Transform> targetOfPower;

    virtual bool HasTargetsToAttack() { return true; }
    // Returns true if the power strikes at the events of its animation, false if it strikes by itself.
    virtual bool StrikesWithPose() const { return true; }
    virtual void SwitchActive(bool activate, Transform* target);
    void FinishAttack(int id);  // ends the attack and begins the rest; ignored if `id` is another power's
    void OnAnimEventAttack();   // called at each blow of the animation

    void Wake() override;
    void OnEnable() override;

    static MethodTable Methods();

protected:
    virtual void Attack() = 0;  // strikes once
    // Show the power on every device: ShowSwitched when it begins and ends, ShowStrike at the blow of the animation.
    virtual void ShowSwitched(bool /*on*/) {}
    virtual void ShowStrike() {}
    virtual void OnAttack();  // called in every frame of Attacking; ends it if the target has died
    // Begins a strike. A victim is hurt once in each strike, whatever the number of its colliders.
    void BeginDamagePass();
    virtual void MakeDamage(Transform& item);
    bool IsFirstHit(Hittable& victim);  // true once in each strike
    virtual bool CanMakeDamage(const Transform& item) const;
    // Keeps the colliders within this many degrees of straight ahead, seen from above.
    void RemoveCollidersNotInAngle(std::vector<Collider*>& colliders, float attaclAngle) const;
    // The size tool can make giants. Their powers reach farther, but still start at the height of a person's chest.
    float Growth() const;    // the actor's scale, at least 1
    Vector3 Origin() const;  // where throws and strikes start
    // Returns the colliders on the attack layers within this distance, except those of the actor itself.
    std::vector<Collider*> Reached(Vector3 center, float radius) const;
    // Returns the nearest collider of those that belong to victims, or null. The first one if several are equally near.
    Collider* Nearest(std::vector<Collider*> colliders) const;
    bool IsFoe(const CombatActorBase& other) const;
    bool HurtsPlayers() const;

    // Plays the actor's animation for the power, on all devices. A power that strikes with the animation ends together
    // with it, since fire, electricity or a blast may interrupt it before the blow.
    void PlayPose(const char* key = "SuperPower");
    void TurnToTarget() const;  // turns the whole actor quickly

    Routine Attacking();
    void EndAttack();  // on all devices of a room
    void EndAttackIn(float seconds);
    void Rest();  // keeps the power from being switched on for `pauseTime`
    // Runs a method of the table on all devices, if this one controls the actor. `identificator` tells the power that
    // is meant.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& args, const Target& target = Target::All) {
        Tell(CallName(method), args, target);
    }

    // Called on all devices, with the `identificator` of the power that is meant.
    void SetActive(bool activate, int id);
    void SwitchFxes(bool activate, int id);

    RoutineHandle attackingRoutine;

private:
    void Tell(std::string_view method, const ValueList& args, const Target& target);
    bool IsTakenOver() const;  // this device has asked for the control of the actor and waits for the answer
    Routine EndForAll();
    Routine Reload();
    Routine EndWithPose(std::string state);
    Routine EndLater(float seconds);

    std::vector<Ref<Hittable>> struck;  // victims of the current strike
    bool isReloading = false;
    RoutineHandle rest, ending;
    Ref<Transform> lastTarget;
    Ref<CombatActorBase> combatActorTarget;  // the actor component of lastTarget
};

}  // namespace game
