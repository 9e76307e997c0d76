#pragma once

#include "actors/ActorComponents.h"
#include "actors/ActorDesign.h"
#include "actors/ActorFire.h"
#include "actors/ActorInterfaces.h"
#include "actors/ActorLooks.h"
#include "actors/ActorMind.h"
#include "actors/ActorRide.h"
#include "actors/ActorSize.h"
#include "actors/ActorState.h"
#include "actors/ActorTargets.h"
#include "actors/ActorWalk.h"
#include "catalogue/ragdoll/IQelRagdoll.h"
#include "core/ICoroutineRunner.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/nav/NavAgent.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/Target.h"

namespace game {

enum class Alchemy;
namespace Tessiq::Flomerant::Scripts::Charachter {
class QelRagdoll;
}
using Tessiq::Flomerant::Scripts::Charachter::QelRagdoll;

// Everything that fights, walks and dies by itself: enemies, allies, monsters, animals and Vorlims, offline and in a
// room. Damage reaches an actor through its `health`, the gravity gun through its `interactableGravyObject`.
//
// An actor waits at first; Activate makes it hunt. Anything that affects it from outside (a fall, ice, a rope, death)
// is a status effect, which interrupts its behaviour. In a room only the device that controls the actor runs its
// behaviour. Parts that the template lacks (ragdoll, agent, animator, sounds …) are optional.
//
// This class contains the methods that kinds of actors override, and those that are called by name. The values of an
// actor are in ActorDesign, ActorState and ActorComponents. The members below, each with a class of its own, do the
// rest.
class CombatActorBase : public Component,
                        public Streamed,
                        public ITornadoTarget,
                        public ICustomizableBehaviourActor,
                        public ITransformInterface,
                        public ICoroutineRunner,
                        public IActorTarget,
                        public IGameObjectType,
                        public Tessiq::Flomerant::Scripts::Charachter::IQelRagdollCharacter,
                        public ActorDesign,
                        public ActorState,
                        public ActorComponents {
public:
    static inline Static<Event<CombatActorBase*>> OnSpawned;  // raised at the very start of each actor
    static inline Static<Event<CombatActorBase*>> OnDie;
    static inline Static<Event<>> OnActorActivated;
    Event<> OnKilledTarget;

    ActorMind mind{*this};        // runs the actor's behaviour, and interrupts it
    ActorTargets targets{*this};  // knows the actor's side and chooses its targets
    ActorWalk walk{*this};        // moves the actor to its target
    ActorRide ride{*this};        // lets the player ride it
    ActorFire fire{*this};
    ActorSize size{*this};
    ActorLooks looks{*this};

    // --- Life cycle ---
    CombatActorBase() = default;
    CombatActorBase(const CombatActorBase& original);  // for copies of a template, which share no state
    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;
    virtual Routine StartUp();  // runs in the first frame and the time after it

    // --- Activation and behaviour ---
    virtual void Activate();
    virtual void Deactivate();
    virtual void TryToActivateAllBots();
    void ActiveEnemyLogic();  // hunts the player from now on
    void MarkForActivationOnStart() { _activateOnStart = true; }
    void SetIsActiveFlag(bool value);
    void ActivateAfterFall();
    void DeactivateActor();  // called when the actor falls or floats: ends fighting and walking
    // Gives `mind` the behaviours that this kind of actor has.
    virtual void InitializeStateMachine();
    // Returns this kind's way of hunting, a DefaultActorBehaviour.
    virtual std::unique_ptr<IExtendedState> MakeHunting();
    ActorBehaviorType CurrentBehaviorType() const override { return mind.CurrentBehaviorType(); }
    void SetCurrentBehaviour(ActorBehaviorType type) override { mind.SetCurrentBehaviour(type); }
    void CustomizableBehaviour_Interact() override;
    void CustomizableBehaviour_FinishInteraction() override;
    void TryHideInCarButton();

    // --- Effects from outside ---
    void OnHoldChanged(bool held);
    virtual void OnLyingDownChanged(bool lying);
    void SetBalloonsActivated(bool on);
    void SetRoped(bool on);
    void SetRoped();
    void RemoveRails();
    void OnStickyRocketActivated();
    void OnStickyRocketDeactivated();
    void SetLevitationActive(bool on);
    bool ControlledByTornado() const override { return _controlledByTornado; }
    void SetControlledByTornado(bool value) override;

    // --- Interfaces for other classes ---
    void SetPosition(Vector3 position) override { transform.SetPosition(position); }
    void SetRotation(Quaternion rotation) override { transform.SetRotation(rotation); }
    void SetParent(Transform* parent) override { transform.SetParent(parent); }
    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }
    Transform& TargetTransform() override { return transform; }
    // The place of the limbs while the actor lies. Its object stays where it fell until it gets up.
    Vector3 BodyPosition() const { return (signs ? *signs : transform).Position(); }
    float Size() const override { return currentSize; }
    game::GameObjectType GameObjectType() const override { return gameObjectType; }
    QelRagdoll* Ragdoll() const;                 // null if the actor has none
    Vector3 CharacterVelocity() const override;  // a ragdoll starts with this velocity
    void CharacterEnable(bool on) override;

    // --- Hunt and fight ---
    // Returns null if there is no target. Also sets ActorTarget.
    virtual Transform* GetTarget() { return targets.FindNearest(); }
    void TryToChangeTarget();
    virtual void MoveToTarget() { walk.GoToTarget(); }
    virtual bool CanReachCurrentTarget();  // whether a blow would reach it
    bool SeesWall() const;                 // a wall is between the actor and its target
    virtual bool WallCheck();              // checks for such a wall, and ends the fight if there is one
    virtual void Fight();                  // strikes once
    void StopFighting();                   // lets the actor walk on
    void OnKill() { OnKilledTarget(); }
    virtual bool Flies() const { return false; }
    virtual bool CanHuntFlyers() const { return false; }  // false: the actor leaves flyers alone, or uses a power
    // Actors that strike from afar override these, as they come nearer while they behave as angels.
    virtual void SetAngelAttackDistance() {}
    virtual void SetAngelMinDistanceToTarget() {}
    virtual void ResetAttackDistance() {}
    bool AtLeastOneSuperPowerIsActive() const;
    SuperPowerBase* GetSuperPowerByType(SuperPowerAttackType type) const;  // one that can be used now, or null
    void FinishSuperPowers();

    // --- Animation ---
    void PlayAnimation(const std::string& key);  // the name of an AnimationType
    void SetIdle(bool force = false);
    void SetAnimatorsRun();
    void AnimationFight();
    void FightCancell();
    void GetUp();
    void ResetAllTriggers();
    void SetAnimatorTrigger(const std::string& name);
    void SetAnimatorEnabled(bool value);  // has no effect on a frozen actor
    // Whether the actor's body is in one of these states, or is still fading out of it.
    bool IsInState(std::initializer_list<AnimatorName> states) const;
    bool StandsIdle() const;  // true also while the actor gets up

    // --- Ice, lava and infection ---
    virtual void Freeze(FreezeType type);
    virtual void UnFreeze();
    void FreezeIce() { Freeze(FreezeType::Ice); }
    void FreezeLava() { Freeze(FreezeType::Lava); }
    Routine DelayFreeze(FreezeType type);
    virtual void SetFreezedMaterials(FreezeType type);
    virtual void SetDefaultMaterials() { looks.Uncover(); }
    void Virus(bool compositedCharacter = false);

    // --- Called on all devices ---
    void AttackButtonSync() { ride.AttackButtonSync(); }
    void Punch() { ride.Punch(); }  // called by the clip at the moment of the blow
    void ChangeScale(bool increase) { size.ChangeScale(increase); }

    // Appears in a puff, joins the side of the actor that called it, and hunts at once. `side`: a TypeOfActor.
    void JoinAsMinion(int side);
    void SyncFire(bool burns);  // called when the fire begins or ends on another device

    // --- Transformation ---
    // Turns the actor into its monster form, if there is one. Vorlims have different forms for fire and water.
    Task<> Transformation(Alchemy alchemy);
    void StartTransformation();  // called when a parasite has infested the actor

    // --- Death, removal and resurrection ---
    // `erase` also drops rails and ropes and silences the death sound.
    virtual void Die(bool erase = false, bool debug = false, bool resetAllTriggers = true);
    void ToolGunDie(const CallInfo& info);
    void DieFromTornado();
    void SetIsDead(bool value);
    void MakeMeRagdoll();
    void Immortal();
    virtual void DestroyMeDelay(float delay);
    virtual void DestroyMe();
    void Remove();
    void StartDisolve();
    virtual Routine Resurrect(bool debug, bool instantStand);
    void ToolGunResurrect();
    void ForceAwakeFromDeath(Vector3 position, Quaternion rotation);
    void CheckCurrentPos();
    void LetBurn() { burnable = true; }

    // --- In a room ---
    bool IsMine() const;  // this device controls the actor
    void Stream(NetworkStream& stream) override;
    virtual void SetTeam(TeamType team);
    void ApplyOwnershipTransferSnapshot(Vector3 position, Quaternion rotation, Vector3 scale);
    void RestoreBehaviourAfterOwnershipGained();

    static MethodTable Methods();

protected:
    virtual float BlowDamage() const { return damage; }             // damage of a blow in Fight
    virtual const char* FightAnimation() const { return "Fight"; }  // animation of a blow in Fight
    // Runs a method of the table on every device. It may be called on all of them, but only the device that controls
    // the actor sends the call.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& args = {}, const Target& target = Target::All) {
        Tell(CallName(method), args, target);
    }

    Vector3 _netPosition;  // as last received from the controller
    Quaternion _netRotation;

private:
    void Tell(std::string_view method, const ValueList& args, const Target& target);
    void Enlist();
    void HideBehaviourChooser();

    void CombatActorBase_OnDie(CombatActorBase* dead);
    void StrikeActor(CombatActorHealth& foe, float hit);
    void StrikePlayer(float hit);

    Routine Topple();
    Routine StartTransformationRoutine();
    void BecomeOf(GameObject& made, game::GameObjectType form) const;

    void FinishSpecialAttacks();
    void GoLimp(bool silently);
    void ShowAsDead();
    Routine DieDelayed(float delay);
    Routine Disolve();

    bool _hasReceivedState = false;  // the controller has sent the actor's state at least once
    Vector3 _respawnPosition;
    bool _controlledByTornado = false;
    RoutineHandle delayedDeath;
};

}  // namespace game
