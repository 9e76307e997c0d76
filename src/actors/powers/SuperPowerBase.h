#pragma once

#include <string>
#include <vector>

#include "core/ActorTypes.h"
#include "engine/base/Component.h"
#include "engine/net/Target.h"

namespace game {

class CombatActorBase;
struct Hit;

// An extra attack of an actor, beside its blows: a blast, shots, beams, helpers. Each stands on a child object of its
// own below the actor, since powers are called by name. Some also serve the player, without an actor.
//
// The actor's behaviour, its rider or its choice of a target switches a power on. It strikes when the actor's animation
// says so (OnAnimEventAttack) or again and again in a routine (Attacking), ends by itself and then rests. In a room the
// device that runs the actor decides all of that; the others show it.
class SuperPowerBase : public Component {
public:
    using AttackType = SuperPowerAttackType;
    static constexpr float HighestOrigin = 1.2f;  // metres: what flies straight ahead would pass over all heads

    // --- Designer's values ---
    float damage = 10;           // of one hit
    float attackTime = 1;        // seconds that Attacking lasts
    float attacksDelayTime = 1;  // seconds between two strikes of it
    float pauseTime = 5;         // real seconds of rest after an attack
    uint32_t attackLayers = 0;   // where it looks for victims
    AttackType attackType = AttackType::Melee;
    std::vector<Ref<GameObject>> attackFx;  // shown while it attacks
    bool _useOnCurrentPlayer = false;       // may hit the player of this device; always so for an actor's

    // --- State ---
    Ref<CombatActorBase> CombatActor;  // the actor that has the power; null if the player has it
    int identificator = 0;             // its place among the powers of the actor
    bool isAble = true;                // may be switched on now
    bool active = false;               // attacks
    Ref<Transform> targetOfPower;

    virtual bool HasTargetsToAttack() { return true; }
    virtual bool StrikesWithPose() const { return true; }  // when the animation comes to the blow; else by itself
    virtual void SwitchActive(bool activate, Transform* target);
    void FinishAttack(int id);  // and rests; does nothing when another power is meant
    void OnAnimEventAttack();   // the animation has come to a blow

    void Wake() override;
    void OnEnable() override;

    static MethodTable Methods();

protected:
    virtual void Attack() = 0;  // one strike
    // What is seen and heard of it on every device: as it begins and ends, and when the pose comes to the blow.
    virtual void ShowSwitched(bool /*on*/) {}
    virtual void ShowStrike() {}
    virtual void OnAttack();  // every frame of Attacking; ends it when the target has died
    // The same victim suffers once in each pass, from however many of its colliders.
    void BeginDamagePass();
    virtual void MakeDamage(Transform& item);
    virtual bool CanMakeDamage(const Transform& item) const;
    // Keeps what lies within this many degrees of straight ahead, seen from above.
    void RemoveCollidersNotInAngle(std::vector<Collider*>& colliders, float attaclAngle) const;
    // The size tool makes giants: they reach farther, but still throw and strike at the height of a person's chest.
    float Growth() const;    // 1 for those as they were made, and for dwarfs
    Vector3 Origin() const;  // the place of the power
    // What the power looks for, within this distance of a point; not the actor itself.
    std::vector<Collider*> Reached(Vector3 center, float radius) const;
    // The nearest to the power itself; null when there is none. The first of equals.
    Collider* Nearest(const std::vector<Collider*>& colliders) const;
    bool IsFoe(TypeOfActor type) const;

    // Plays the actor's power animation, on all devices. One that strikes with it ends with it, too: fire, current or a
    // blast may cut it before the blow.
    void PlayPose(const char* key = "SuperPower");
    void TurnToTarget() const;  // the whole actor, quickly

    Routine Attacking();
    void EndAttack();  // on all devices
    void EndAttackIn(float seconds);
    void Rest();  // cannot be switched on for its pause
    // Runs a method of the table on all devices, when this one runs the actor. It names the power by `identificator`.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& args, const Target& target = Target::All) {
        Tell(CallName(method), args, target);
    }

    // What the table has of it, told to all with `identificator`.
    void SetActive(bool activate, int id);
    void SwitchFxes(bool activate, int id);

    std::vector<Ref<CombatActorBase>> workedActors;  // hurt in this pass
    bool wasCharacterAttack = false;                 // so was the player
    RoutineHandle attackingRoutine;

private:
    void Tell(std::string_view method, const ValueList& args, const Target& target);
    bool IsTakenOver() const;  // by this device, which has asked for the actor
    Routine EndForAll();
    Routine Reload();
    Routine EndWithPose(std::string state);
    Routine EndLater(float seconds);

    bool isReloading = false;
    RoutineHandle rest, ending;
    Ref<Transform> lastTarget;
    Ref<CombatActorBase> combatActorTarget;  // of lastTarget
};

}  // namespace game
