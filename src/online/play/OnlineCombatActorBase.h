#pragma once

#include <set>
#include <string>

#include "actors/CombatActorHealth.h"
#include "actors/IMortal.h"
#include "core/ActorTypes.h"
#include "engine/anim/Animator.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/nav/NavAgent.h"
#include "engine/net/NetworkStream.h"
#include "world/Flammable.h"

namespace game {

class FightSoundsManager;

namespace TarnwickOnline {

class InteractableGravyObject;
class Planet;

// A simpler fighter than those of the catalogue: he walks to his nearest enemy and strikes him at a steady pace. Space
// missions and the characters of the online editor are of this kind.
//
// The device that controls a fighter decides what he does, and tells the others.
class CombatActorBase : public Component, public IMortal, public Streamed, public Flammable {
public:
    static inline Static<Event<CombatActorBase&>> OnDie, OnSpawned;

    // --- Designer's values ---
    std::string _name;     // shown to the players whom he harms
    bool _canFly = false;  // the fighter needs no ground
    TypeOfActor typeOfActor = TypeOfActor::Enemies;
    std::set<TypeOfActor> enemyTypes{TypeOfActor::Player, TypeOfActor::Allias, TypeOfActor::Vorlims};
    float zone = 2.6f;  // metres at which the fighter begins to fight a target
    float damage = 10, timeBetweenAttack = 1.2f;
    float dieTime = 3;  // seconds that the fighter's dead body lies there
    bool burnable = true;
    Ref<GameObject> fireFx, steamFx, virusFx;
    Ref<GameObject> blast;  // explosion that takes the place of his dead body; null: the body stays

    // --- State ---
    bool IsActive = false, isFighting = false, dead = false, Virused = false;
    Ref<Transform> currentTarget;
    int Kills = 0, Deaths = 0;
    std::string Nickname;
    Ref<CombatActorHealth> health;
    Ref<Animator> anim;
    Ref<NavAgent> meshAgent;
    Ref<InteractableGravyObject> body;

    // Whether the fighter lives on a planet. He sleeps until a player comes there.
    bool InsidePlanet() const { return bool(_myPlanet); }
    bool IsMine() const;  // this device controls the fighter

    // --- Waking, death and what the tool gun does ---
    void Activate();
    void Deactivate();
    void Die() override;
    void ToolGunDie() { Die(); }
    void Resurrect();
    void Immortal();
    void Virus(bool fromVorlim);  // makes the fighter change sides
    void ChangeScale(bool increase);
    void DestroyMe();  // on all devices

    // --- Targets, ways and blows (OnlineCombatActorBase.Fight.cpp) ---
    void TryToChangeTarget();
    bool IsEnemy(const CombatActorBase& other) const;
    virtual void Fight();
    void SetIdle();
    void PlayAnimation(AnimationType animation);

    Animator* HitAnimator() const override { return anim.Get(); }
    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    static MethodTable Methods();

protected:
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {fireFx, steamFx}; }
    void SufferFire() override;
    bool CatchesFire() override;
    bool BurnsOn() const override { return burned && !dead; }
    void OnFirePutOut() override;

    virtual void Think();  // called once a frame on the device that controls the actor
    virtual const char* FightAnimation() const { return "Fight"; }
    virtual void Attack() { Fight(); }
    virtual float NextPause() const { return timeBetweenAttack; }
    virtual void StopAttack() {}  // called while the fighter walks or sleeps
    virtual bool Hits(const Transform& target) const;
    bool CanReachTarget(Vector3 point) const;
    bool IsWallBefore(const Transform& target) const;
    void Show(AnimationType animation);  // on all devices
    void LeaveFight();
    Ref<Planet> _myPlanet;

private:
    Transform* GetTarget() const;
    void ListenForVisitors();
    void DieBelowPlanet();
    void MoveToTarget();
    void LookForFight();
    void FollowOwner();
    void ShowPace(Vector3 way);
    void OnFighterSpawned(CombatActorBase& spawned);
    void ForgetDead(CombatActorBase& victim);
    void Lay(bool down);
    void Burst();
    Routine GoAway();

    RoutineHandle goesAway;
    bool followed = false;  // another device controlled the fighter in the last frame
    float attackTimer = 0, zoneTimer = 0;
    AnimationType shown = AnimationType::Idle;
    Vector3 _netPosition, _netScale = Vector3::One;
    Quaternion _netRotation;
};

}  // namespace TarnwickOnline

}  // namespace game
