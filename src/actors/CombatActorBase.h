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
// room. Damage reaches it through its `health`, the gravity gun through its `interactableGravyObject`.
//
// It starts waiting; Activate lets it hunt. What takes hold of it from outside (a fall, ice, a rope, death) is a status
// effect, and while one lasts its behaviour rests. In a room only the owner of its network view runs its behaviour.
// A part that the template lacks (ragdoll, agent, animator, sounds …) is done without.
//
// This class holds what kinds of actors override and what is called by name. What an actor is made as, how it is at the
// moment and which components it has stand in ActorDesign, ActorState and ActorComponents; all else it does in parts
// with classes of their own.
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
    static inline Static<Event<CombatActorBase*>> OnSpawned;  // first thing when it starts
    static inline Static<Event<CombatActorBase*>> OnDie;
    static inline Static<Event<>> OnActorActivated;
    Event<> OnKilledTarget;

    ActorMind mind{*this};        // which behaviour runs, and what interrupts it
    ActorTargets targets{*this};  // its side and whom it hunts
    ActorWalk walk{*this};        // its way there
    ActorRide ride{*this};        // the player on its back
    ActorFire fire{*this};
    ActorSize size{*this};
    ActorLooks looks{*this};

    // --- Life cycle ---
    CombatActorBase() = default;
    CombatActorBase(const CombatActorBase& original);  // made alike, with a life of its own
    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;
    void PhysicsStep() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;
    virtual Routine StartUp();  // from the first frame on

    // --- Activation and behaviour ---
    virtual void Activate();
    virtual void Deactivate();
    virtual void TryToActivateAllBots();
    void ActiveEnemyLogic();  // hunts the player from now on
    void MarkForActivationOnStart() { _activateOnStart = true; }
    void SetIsActiveFlag(bool value);
    void ActivateAfterFall();
    void DeactivateActor();  // it falls or floats: neither fights nor walks
    // Gives the machine of `mind` the behaviours that this kind of actor knows.
    virtual void InitializeStateMachine();
    virtual std::unique_ptr<IExtendedState> MakeHunting();  // a DefaultActorBehaviour: how this kind hunts
    ActorBehaviorType CurrentBehaviorType() const override { return mind.CurrentBehaviorType(); }
    void SetCurrentBehaviour(ActorBehaviorType type) override { mind.SetCurrentBehaviour(type); }
    void CustomizableBehaviour_Interact() override;
    void CustomizableBehaviour_FinishInteraction() override;
    void TryHideInCarButton();

    // --- What takes hold of it ---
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

    // --- As others see it ---
    void SetPosition(Vector3 position) override { transform.SetPosition(position); }
    void SetRotation(Quaternion rotation) override { transform.SetRotation(rotation); }
    void SetParent(Transform* parent) override { transform.SetParent(parent); }
    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }
    Transform& TargetTransform() override { return transform; }
    float Size() const override { return currentSize; }
    game::GameObjectType GameObjectType() const override { return gameObjectType; }
    QelRagdoll* Ragdoll() const;                 // null for those that have none
    Vector3 CharacterVelocity() const override;  // its ragdoll goes on as fast as it was going
    void CharacterEnable(bool on) override;

    // --- Hunt and fight ---
    virtual Transform* GetTarget() { return targets.FindNearest(); }  // null: nobody; also sets ActorTarget
    void TryToChangeTarget();
    virtual void MoveToTarget() { walk.GoToTarget(); }
    virtual bool CanReachCurrentTarget();  // with a blow
    bool SeesWall() const;                 // between it and its target
    virtual bool WallCheck();              // the same, and a fight ends there
    bool IsHittingObstacle(Vector3 start, Vector3 end, Vector3& hitPoint) const;
    virtual void Fight();  // one blow
    void StopFighting();   // and walks on
    void OnKill() { OnKilledTarget(); }
    virtual bool Flies() const { return false; }
    virtual bool CanHuntFlyers() const { return false; }  // others leave those alone, or use a power
    // Those that strike from afar come nearer as angels.
    virtual void SetAngelAttackDistance() {}
    virtual void SetAngelMinDistanceToTarget() {}
    virtual void ResetAttackDistance() {}
    bool AtLeastOneSuperPowerIsActive() const;
    SuperPowerBase* GetSuperPowerByType(SuperPowerAttackType type) const;  // one that is able, or null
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
    void SetAnimatorEnabled(bool value);  // not before it thaws
    // Whether its body is in one of these states, or is still fading out of it.
    bool IsInState(std::initializer_list<AnimatorName> states) const;
    bool StandsIdle() const;  // or gets up

    // --- Ice, lava and infection ---
    virtual void Freeze(FreezeType type);
    virtual void UnFreeze();
    void FreezeIce() { Freeze(FreezeType::Ice); }
    void FreezeLava() { Freeze(FreezeType::Lava); }
    Routine DelayFreeze(FreezeType type);
    virtual void SetFreezedMaterials(FreezeType type);
    virtual void SetDefaultMaterials() { looks.Uncover(); }
    void Virus(bool compositedCharacter = false);

    // --- What its parts do on all devices ---
    void AttackButtonSync() { ride.AttackButtonSync(); }
    void Punch() { ride.Punch(); }  // the clip of a blow has come to it
    void ChangeScale(bool increase) { size.ChangeScale(increase); }

    // On the side of who called it, and as wakeful. Appears in a puff.
    void JoinAsMinion(int side);
    void SyncFire(bool burns);  // as another device says

    // --- Another form ---
    // Turns into its monster form, if there is one. Fire and water make different ones of Vorlims.
    Task<> Transformation(Alchemy alchemy);
    void StartTransformation();  // a parasite has crept into it

    // --- Death and what follows ---
    // `erase` also drops rails and ropes and silences the death sound.
    virtual void Die(bool erase = false, bool debug = false, bool resetAllTriggers = true);
    void ToolGunDie() { Die(); }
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

    // --- In a room ---
    bool IsMine() const;  // this device runs it
    void Stream(NetworkStream& stream) override;
    virtual void SetTeam(TeamType team);
    void ApplyOwnershipTransferSnapshot(Vector3 position, Quaternion rotation, Vector3 scale);
    void RestoreBehaviourAfterOwnershipGained();

    static MethodTable Methods();

protected:
    virtual float BlowDamage() const { return damage; }             // of what Fight does
    virtual const char* FightAnimation() const { return "Fight"; }  // how it looks doing so
    // Runs a method of the table on every device. All copies of the actor live through the same, but only the device
    // that runs the actor speaks for it.
    template <ListedMethod M> void Tell(M method, const Arguments<M>& args = {}, const Target& target = Target::All) {
        Tell(CallName(method), args, target);
    }

    Vector3 _netPosition;  // as last received from the owner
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
    void BeFoundDead();
    void HangByTheRagdoll();
    Routine DieDelayed(float delay);
    Routine Disolve();

    bool _isToldOf = false;  // its owner has said how it is
    Vector3 _respawnPosition;
    bool _controlledByTornado = false;
    RoutineHandle delayedDeath;
};

}  // namespace game
