#pragma once

#include <memory>
#include <string>
#include <vector>

#include "actors/ActorInterfaces.h"
#include "actors/ActorTypes.h"
#include "actors/EnemiesTypes.h"
#include "actors/IActorTarget.h"
#include "catalogue/ragdoll/IQelRagdoll.h"
#include "core/ICoroutineRunner.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/nav/NavAgent.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/Target.h"
#include "engine/physics/NotCopied.h"
#include "engine/render/Material.h"
#include "modes/arena/TeamsManager.h"

namespace engine {
class CharacterController;
class Renderer;
}  // namespace engine

namespace game {

class ActorAnimator;
class ActorNavMeshAgent;
class BonesStimulatorHandler;
class CarEnterTrigger;
class CharacterHealth;
class CombatActorHealth;
class CombatActor_StateMachine;
class CompositeCharacter;
class FightSoundsManager;
class HS_Rotator;
class IExtendedState;
class InteractableGravyObject;
class NetPlayer;
class Stalker;
class SuperPowerBase;
class WeaponsController;
enum class Alchemy;
enum class FireButtonPressedState;
namespace CombatActors::StatusEffects {
class StatusEffectsHandler;
}
namespace TarnwickOnline {
class bl_NamePlateDrawer;
}
namespace Tessiq::Flomerant::Scripts::Charachter {
class QelRagdoll;
}
using Tessiq::Flomerant::Scripts::Charachter::QelRagdoll;
namespace SpecialAttacks {
class SpecialAttack;
}

// Everything that fights, walks and dies by itself: enemies, allies, monsters, animals and Vorlims, offline and in a
// room. Damage reaches it through its `health`, the gravity gun through its `interactableGravyObject`.
//
// It starts waiting; Activate lets it hunt. What takes hold of it from outside (a fall, ice, a rope, death) is a status
// effect, and while one lasts its behaviour rests. In a room only the owner of its network view runs its behaviour.
// A part that the template lacks (ragdoll, agent, animator, sounds …) is done without.
class CombatActorBase : public Component,
                        public Streamed,
                        public ITornadoTarget,
                        public ICustomizableBehaviourActor,
                        public ITransformInterface,
                        public ICoroutineRunner,
                        public IActorTarget,
                        public IGameObjectType,
                        public Tessiq::Flomerant::Scripts::Charachter::IQelRagdollCharacter {
public:
    using StatusEffectType = CombatActors::StatusEffects::StatusEffectType;

    static inline Static<Event<CombatActorBase*>> OnSpawned;  // first thing when it starts
    static inline Static<Event<CombatActorBase*>> OnDie;
    static inline Static<Event<>> OnActorActivated;
    Event<> OnKilledTarget;

    // --- What it is ---
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    std::string LoadedBundleId;  // of an actor from a bundle that the player loaded
    TypeOfActor typeOfActor = TypeOfActor::Enemies;
    TypeOfActor DefaultTypeOfActor = TypeOfActor::Enemies;  // as it was made
    EnemiesTypes::EnemyTypes enemyTypes;                    // what it attacks
    std::string Nickname;
    int Kills = 0, Deaths = 0;  // in the team shooter
    TeamsManager::TeamType Team = TeamsManager::TeamType::None;

    // --- Designer's values, set on the template ---
    bool manikin = false;        // a lifeless dummy: never active, takes no damage
    bool mazeMonster = false;    // not woken by Activate
    bool transformable = false;  // an ally that a parasite may infest
    bool burnable = true;
    bool destroyCarController = false;  // loses the zone through which the player would ride it
    bool hasHumanoidSkeleton = false;
    bool NonHumanoidRig = false;
    bool UseHugAnimNonRagdoll = false;
    float damage = 10;  // of a melee hit; a value of the player's skills settings replaces it
    float timeBetweenAttack = 1;
    int attacksCount = 4;  // number of fight animations
    float stride = 1;      // how long its steps are, as against the body that its clips are made for
    float girth = 0.35f;   // metres from its middle that others keep away from
    ActorBehaviorType SelectedBehaviorType = ActorBehaviorType::None;  // taken when it starts
    Ref<Collider> interactableCollider;                                // by which it is grabbed
    Ref<Collider> deathCollider;                                       // on while it is dead
    Ref<Renderer> meshRenderer;
    Ref<GameObject> fireFx, steamFx, bloodFx, visual;
    std::vector<Ref<GameObject>> virusFx;
    std::vector<Ref<Animator>> armsAnimators, platformsAnimators, bodiesAnimators;
    std::vector<Ref<GameObject>> deactivateOnDie;  // hidden while it is dead or frozen
    Ref<AudioSource> dieSound;
    Ref<Transform> ropePoint;
    uint32_t layerMask = 0;                             // what WallCheck looks at
    float _customSize = 0;                              // 0: measured
    float customHeight = 0;                             // where a health bar floats
    float widthGroundCheck = 0, heightGroundCheck = 0;  // reach of the ground test while it is ridden
    Ref<Transform> horizontalCamera;                    // whose directions steer it while it is ridden

    // --- State ---
    bool isActive = false;  // hunts and fights
    bool WasActive = false;
    bool dead = false;
    bool isFighting = false;
    bool animFighting = false;  // the fight animation was asked for
    int fightStateEntries = 0;  // blows in a row while the player rides it
    bool posses = false;        // the player rides it
    bool roped = false;
    bool freezed = false;
    FreezeType freezeType = FreezeType::None;
    bool virused = false;
    bool burned = false;    // burns
    float burnHp = 50;      // contacts with fire until it burns
    float fireWait = 0;     // seconds it has burnt since fire was last looked for
    bool electric = false;  // stands in an electric puddle
    bool zombie = false;    // touched by a parasite
    bool oneTime = false;   // its transformation is done
    bool LevitationActive = false;
    bool checkDeathGetUp = true;
    float attackTimer = 10;  // seconds to the next melee hit
    bool mapInstance = false;
    float currentHeight = 0, currentSize = 0;  // metres, up and forward
    int respawnId = 0;
    Ref<Transform> currentTarget;
    Ref<IActorTarget> ActorTarget;  // the same, where it has a size

    // While the player rides it.
    Ref<CharacterHealth> ch;
    Ref<CharacterController> characterController;
    bool isJump = false, isGrounded = false;
    Vector3 moveVector;
    bool ReloadingInstantAttack = false;
    float _instantAttackReloadTime = 0.5f, _instantAttackStartReloadTime = 0;  // real seconds

    // --- Its parts, found when it wakes ---
    Ref<CombatActorHealth> health;
    Ref<InteractableGravyObject> interactableGravyObject;
    Ref<NavAgent> meshAgent;
    Ref<Animator> anim;
    Ref<game::ActorNavMeshAgent> ActorNavMeshAgent;  // all calls to agent and animator go through these two
    Ref<game::ActorAnimator> ActorAnimator;
    std::vector<Ref<SuperPowerBase>> superPowers;
    std::vector<Ref<game::SpecialAttacks::SpecialAttack>> SpecialAttacks;  // offline only
    Ref<Stalker> stalker;
    Ref<WeaponsController> weaoponsController;
    Ref<HS_Rotator> rotator;
    Ref<CompositeCharacter> _compositeCharacter;
    Ref<BonesStimulatorHandler> _bonesStimulatorHandler;
    Ref<FightSoundsManager> fightSoundsManager, walkSounds;
    Ref<CarEnterTrigger> enterTrigger;
    Ref<TarnwickOnline::bl_NamePlateDrawer> _nameplate;
    Ref<Collider> fightCollider;  // the reach of its blows
    Ref<AudioSource> sound, fireSound;
    Ref<GameObject> AngelWings, AngelNimbus;
    Ref<AudioSource> AngelMusic;
    std::vector<Ref<Renderer>> renderers;
    std::vector<std::pair<Ref<Renderer>, std::vector<MaterialRef>>> defaultMats;  // as they were made

    // --- Life cycle ---
    CombatActorBase();
    CombatActorBase(const CombatActorBase& original);
    ~CombatActorBase() override;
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
    void ActiveEnemyLogic();          // hunts the player from now on
    void MarkForActivationOnStart();  // activates itself once it has started
    void SetIsActiveFlag(bool value);
    void SetWasActive(bool value) { WasActive = value; }
    void ActivateAfterFall();
    virtual void InitializeStateMachine();
    CombatActor_StateMachine* BehaviourStateMachine() const { return _behaviourStateMachine.get(); }
    IExtendedState* GetActiveState();
    void EnterWaitingActivation();
    void EnterDefaultActorBehaviour();
    void EnterUnderEffectBehaviour();
    bool TryEnterSelectedState();
    void ActivateSelectedBehavior();
    ActorBehaviorType CurrentBehaviorType() const override { return _currentBehaviorType; }
    // Chooses the behaviour; it begins with the next activation.
    void SetCurrentBehaviour(ActorBehaviorType type) override;
    void CustomizableBehaviour_Interact() override;
    void CustomizableBehaviour_FinishInteraction() override;
    void RemoveRails();
    void ShowAngelDecor();
    void HideAngelDecor();
    void DisableAllEffects();

    // --- What takes hold of it ---
    CombatActors::StatusEffects::StatusEffectsHandler* StatusEffectsHandler() const { return statusEffects.get(); }
    void AddStatusEffect(StatusEffectType type);
    void RemoveStatusEffect(StatusEffectType type);
    void OnRemovedStatusEffect();
    void OnHoldChanged(bool held);
    virtual void OnLyingDownChanged(bool lying);
    void SetBalloonsActivated(bool on);
    void SetRoped(bool on);
    void SetRoped();
    void OnStickyRocketActivated();
    void OnStickyRocketDeactivated();
    void SetLevitationActive(bool on);
    void DeactivateActor();

    // --- Place and size ---
    void SetPosition(Vector3 position) override { transform.SetPosition(position); }
    void SetRotation(Quaternion rotation) override { transform.SetRotation(rotation); }
    void SetParent(Transform* parent) override { transform.SetParent(parent); }
    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }
    Transform& TargetTransform() override { return transform; }
    float Size() const override { return currentSize; }
    float CustomSize() const { return _customSize; }
    game::GameObjectType GameObjectType() const override { return gameObjectType; }
    float CalculateSize();
    float CalculateHeightDistance();
    void UpdateCurrentHeight();
    void ChangeScale(bool increase);
    // Turns into its monster form, if there is one. Fire and water make different ones of Vorlims.
    Task<> Transformation(Alchemy alchemy);
    void StartTransformation();  // a parasite has crept into it
    // Gives it the player's proportions, once it knows what it is. `fileName` is that of a BonesAdjustmentSet.
    Routine TryToReadAdjustmentFile(std::string fileName);
    static Transform* FindBoneByName(Transform& parent, std::string_view boneName);

    // --- Sides and targets ---
    bool IsEnemy(const CombatActorBase& other) const;
    void ChangeTypeOfActor(TypeOfActor type);
    void SetAsAlly();
    void SetAsEnemy();
    virtual Transform* GetTarget();  // the nearest foe, or null; also sets ActorTarget
    void TryToChangeTarget();
    void CombatActorBase_OnDie(CombatActorBase* dead);

    // --- Movement ---
    virtual void MoveToTarget();
    bool CanReachTarget(Vector3 point) const;
    bool CanReachTarget(Vector3 point, Vector3& lastPathPoint) const;
    void CheckAnimators(Vector3 point);
    float GetMaxDistanceToTarget(const IActorTarget& target) const;
    virtual bool CanReachCurrentTarget();  // with a blow
    virtual bool WallCheck();
    bool IsHittingObstacle(Vector3 start, Vector3 end, Vector3& hitPoint) const;
    void StepAside();  // from others, on its way
    void SetNavMeshAgentEnabled(bool value);
    void SetNavmeshAgentStopped(bool value);
    void ResetPathNavmeshAgent();
    void meshAgentenabled(bool active);
    void meshAgentisStopped(bool active);

    // --- Melee and animation ---
    virtual void Fight();
    void AnimationFight();
    void OnKill() { OnKilledTarget(); }
    void StopFighting();  // and walks on
    virtual bool Flies() const { return false; }
    virtual bool CanHuntFlyers() const { return false; }  // others leave those alone, or use a power
    // Those that strike from afar come nearer as angels.
    virtual void SetAngelAttackDistance() {}
    virtual void SetAngelMinDistanceToTarget() {}
    virtual void ResetAttackDistance() {}        // of those that strike from afar
    void PlayAnimation(const std::string& key);  // the name of an AnimationType
    void SetIdle(bool force = false);
    void SetAnimatorsRun();
    void ResetAllTriggers();
    void SetAnimatorTrigger(const std::string& name);
    // Whether its body is in one of these states, or is still fading out of it.
    bool IsInState(std::initializer_list<AnimatorName> states) const;
    bool StandsIdle() const;  // or gets up
    void SetAnimatorEnabled(bool value);
    void FightCancell();
    void GetUp();
    void SetAnimFighting(bool value) { animFighting = value; }
    void SetIsFighting(bool value) { isFighting = value; }
    bool AtLeastOneSuperPowerIsActive() const;
    SuperPowerBase* GetSuperPowerByType(SuperPowerAttackType type) const;  // one that is able, or null

    // --- Fire, ice and infection ---
    void SetOnFire(float duration, float damage);  // real seconds; damage twice a second
    void Burn();                                   // one contact with fire
    bool PutOutFire();                             // false beside a fire field
    void SetOnFireDead();
    void StopFireDeadDelayed();
    void StartBurningCoroutine(float duration, float damage);
    void StopBurningCoroutine();
    void PlayBurningAnimation();
    void ShowSteamFX();
    void EnableFireEffect();
    void DisableFireEffect();
    void EnableFireSound();
    void DisableFireSound();
    virtual void Freeze(FreezeType type);
    virtual void UnFreeze();
    void FreezeIce() { Freeze(FreezeType::Ice); }
    void FreezeLava() { Freeze(FreezeType::Lava); }
    Routine DelayFreeze(FreezeType type);
    virtual void SetFreezedMaterials(FreezeType type);
    virtual void SetDefaultMaterials();
    void SetupRenderersMats();
    void RemoveMissingDefaultMaterialRenderers();
    void Virus(bool compositedCharacter = false);

    // --- Death and what follows ---
    // `erase` also drops rails and ropes and silences the death sound.
    virtual void Die(bool erase = false, bool debug = false, bool resetAllTriggers = true);
    void ToolGunDie() { Die(); }
    void DieFromTornado();
    bool ControlledByTornado() const override { return _controlledByTornado; }
    void SetControlledByTornado(bool value) override;
    void MakeMeRagdoll();
    QelRagdoll* Ragdoll() const;  // null for those that have none
    // Its ragdoll goes on as fast as it was going.
    Vector3 CharacterVelocity() const override;
    void CharacterEnable(bool on) override;
    virtual void DestroyMeDelay(float delay);
    virtual void DestroyMe();
    void Remove();
    virtual Routine Resurrect(bool debug, bool instantStand);
    void ToolGunResurrect();
    void ForceAwakeFromDeath(Vector3 position, Quaternion rotation);
    void CheckCurrentPos();
    void SetIsDead(bool value);
    void Immortal();
    void StartDisolve();

    // --- Ridden by the player ---
    void Posses();
    void PlayerExit();
    void AttackButton(FireButtonPressedState state);
    void AttackButtonSync();
    void Punch();
    void Jump();
    void CheckGrounded();
    bool IsGrounded() const;

    // --- In a room ---
    bool IsMine() const;  // this device runs it
    void Stream(NetworkStream& stream) override;
    virtual void SetTeam(TeamsManager::TeamType team);
    void ApplyOwnershipTransferSnapshot(Vector3 position, Quaternion rotation, Vector3 scale);
    void RestoreBehaviourAfterOwnershipGained();
    void SyncNavMeshAgentAfterOwnershipGained();

    static MethodTable Methods();

protected:
    // The behaviours that the player can choose.
    void AddChosenBehaviours(CombatActor_StateMachine& machine);
    // Takes the states of this kind of actor into use. It begins waiting, with its default behaviour chosen.
    void UseStateMachine(std::unique_ptr<CombatActor_StateMachine> machine);
    // Runs a method of the table on every device. All copies of the actor live through the same, but only the device
    // that runs the actor speaks for it.
    void Tell(const char* method, const ValueList& args = {}, const Target& target = Target::All);

    engine::detail::NotCopied<std::unique_ptr<CombatActor_StateMachine>> _behaviourStateMachine;
    engine::detail::NotCopied<IExtendedState*> _selectedBehaviour;  // begins when the actor is activated
    ActorBehaviorType _currentBehaviorType = ActorBehaviorType::None;
    Vector3 _netPosition;  // as last received from the owner
    Quaternion _netRotation;
    Vector3 _respawnPosition;

private:
    IExtendedState* FindBehaviour(ActorBehaviorType type) const;
    bool IsWaiting();
    void Enlist();
    void FinishSuperPowers();
    void FindAngelDecor();
    void HideBehaviourChooser();
    void TryHideInCarButton();

    void TakeSide(TypeOfActor type);
    void MoveBullets(int from, int to);
    bool MayTarget(const CombatActorBase& other) const;
    CombatActorBase* FindNearestFoe() const;
    NetPlayer* FindNearestNetPlayer() const;
    Routine Coroutine_ClearTarget();
    bool FitsBeside(const Transform& target) const;
    void StrikeActor(CombatActorHealth& foe, float hit);
    void StrikePlayer(float hit);

    Routine BlockBurn();
    Routine Burned();
    Routine BurningCoroutine(float duration, float damage);
    Routine StopFireOnDeadDelayedCoroutine();
    void FindRenderers(bool withInactive = false);
    Routine Topple();
    void ShowLivingParts(bool on);

    void FinishSpecialAttacks();
    void GoLimp(bool silently);
    void HangByTheRagdoll();
    Routine DieDelayed(float delay);
    Routine Disolve();

    Routine StartTransformationRoutine();
    void BecomeOf(GameObject& made, game::GameObjectType form) const;
    Routine hpWait();
    void StopAnsweringFireButton();
    void PlaceAgent();

    engine::detail::NotCopied<std::unique_ptr<CombatActors::StatusEffects::StatusEffectsHandler>> statusEffects;
    Vector3 walkVelocity;  // in this frame, also when something has just stopped it
    float detourSide = 0;  // 1 and -1: goes round others with them on its left or right
    float barred = 0;      // seconds for which it has got nowhere on that side
    bool _activateOnStart = false;
    bool _firstTimeBehaviorActivated = false;
    bool _controlledByTornado = false;
    bool _punchAttackButtonClicked = false;
    RoutineHandle smoulder, burning, deadFire, delayedDeath;
};

}  // namespace game
