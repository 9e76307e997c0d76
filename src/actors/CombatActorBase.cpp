/*
 * Runs an actor's life from spawning to destruction and links its parts. Wake gathers the
 * components, StartUp waits for the controller, enters the actor in its lists and builds the state
 * machine, and from then on Update, PhysicsStep and the trigger events are passed to the current
 * behaviour. Being held, roped or lifted reaches that machine as status effects. Two flags decide
 * whether the actor acts: isActive holds for now, while WasActive remembers that it was once
 * started, so that it can go on after a fall. What other devices must see goes through Tell.
 */
#include "actors/CombatActorBase.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorBehaviorUI.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/CombatActorHealth.h"
#include "actors/HS_Rotator.h"
#include "actors/SkillEditor.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/behaviour/AngelActorBehaviour.h"
#include "actors/behaviour/CivilianActorBehaviour.h"
#include "actors/behaviour/DancerActorBehaviour.h"
#include "actors/behaviour/DefaultActorBehaviour.h"
#include "actors/behaviour/GangMemberActorBehaviour.h"
#include "actors/behaviour/LonerActorBehaviour.h"
#include "actors/behaviour/OnFireActorBehaviour.h"
#include "actors/behaviour/RestingBehaviours.h"
#include "actors/kinds/Stalker.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "core/ShownName.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/play/RandomNicknamePicker.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "player/Character.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "scene/BonesStimulatorHandler.h"
#include "scene/Map.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Rail.h"
#include "weapons/WeaponsController.h"

namespace game {

// Copies only the base classes, which hold the design, state and components. Members declared in
// this class itself start fresh in the copy, and Wake finds the components again on the new
// object.
CombatActorBase::CombatActorBase(const CombatActorBase& original)
    : Component(original), ActorDesign(original), ActorState(original), ActorComponents(original) {}

// --- Life cycle ---

void CombatActorBase::Wake() {
    inRoom = GameStatus::IsOnline();
    _bonesStimulatorHandler = GetComponent<BonesStimulatorHandler>();
    if (!_bonesStimulatorHandler) _bonesStimulatorHandler = gameObject.AddComponent<BonesStimulatorHandler>();
    // Remembers the type before anything can change it. Later checks can still ask what the actor
    // was at first.
    DefaultTypeOfActor = typeOfActor;
    // Actors in menus and shops are silent.
    if (!CustomGameplayTools::IsSceneActive("MainGameplay") &&
        !CustomGameplayTools::IsSceneActive("MainGameplay_Online"))
        for (AudioSource* source : GetComponentsInChildren<AudioSource>(true)) Destroy(source);
    enterTrigger = GetComponentInChildren<CarEnterTrigger>();
    // In a room there is no getting into actors, so the trigger goes.
    if (enterTrigger && inRoom) Destroy(enterTrigger->gameObject);
    _netPosition = transform.Position();
    _netRotation = transform.Rotation();
    if (burnable) {
        burnable = false;
        CallLater(&CombatActorBase::LetBurn, 2);  // many actors are spawned into fires
    }

    interactableGravyObject = GetComponent<InteractableGravyObject>();
    meshAgent = GetComponent<NavAgent>();
    anim = GetComponentInChildren<Animator>();
    health = GetComponent<CombatActorHealth>();
    stalker = GetComponent<Stalker>();
    rotator = GetComponentInChildren<HS_Rotator>();
    weaoponsController = GetComponentInChildren<WeaponsController>();
    sound = GetComponent<AudioSource>();
    attackTimer = 0;
    superPowers.clear();
    for (SuperPowerBase* power : GetComponentsInChildren<SuperPowerBase>()) {
        // The number equals the power's place in the list, because it is taken before the power is
        // added. FinishSuperPowers hands it back to the power.
        power->identificator = int(superPowers.size());
        superPowers.emplace_back(power);
    }
    fire.DisableFireEffect();
    looks.SetupRenderersMats();
    for (const auto& effect : virusFx)
        if (effect) effect->SetActive(false);
    // The first trigger collider on the object itself becomes the one for fighting. Update
    // switches it on and off.
    for (Collider* collider : GetComponents<Collider>())
        if (collider->IsTrigger() && !fightCollider) fightCollider = collider;

    size.Measure();
    mapInstance = bool(Map::Instance());
    _nameplate = GetComponent<TarnwickOnline::bl_NamePlateDrawer>();
    if (_nameplate && !ModeRules::Current().FightsInTeams()) _nameplate->SetEnabled(false);
    if (Nickname.empty()) Nickname = RandomNicknamePicker::GetRandomNickname();

    // The two wrappers are added if the object lacks them, so later code uses them without asking.
    // They are set up after meshAgent and anim were found, since they are given those.
    game::ActorNavMeshAgent* agentWrapper = GetComponent<game::ActorNavMeshAgent>();
    ActorNavMeshAgent = agentWrapper ? *agentWrapper : gameObject.AddComponent<game::ActorNavMeshAgent>();
    ActorNavMeshAgent->Initialize(meshAgent.Get());
    game::ActorAnimator* animatorWrapper = GetComponent<game::ActorAnimator>();
    ActorAnimator = animatorWrapper ? *animatorWrapper : gameObject.AddComponent<game::ActorAnimator>();
    ActorAnimator->Initialize(anim.Get());
    SpecialAttacks.clear();
    // In a room the list stays empty, so special attacks take no part there.
    if (!inRoom)
        for (auto* attack : GetComponentsInChildren<game::SpecialAttacks::SpecialAttack>())
            SpecialAttacks.emplace_back(attack);
}

void CombatActorBase::OnEnable() {
    // The event is shared by all actors: each hears of every death and sorts out in the handler
    // whether its own target died.
    OnDie->Add(*this, &CombatActorBase::CombatActorBase_OnDie);
    if (interactableGravyObject) {
        interactableGravyObject->OnHoldChanged.Add(*this, &CombatActorBase::OnHoldChanged);
        interactableGravyObject->OnLyingDownChanged.Add(*this, &CombatActorBase::OnLyingDownChanged);
    }
    // When the player dies, the actor stops acting.
    if (const auto player = Ombrevo::Kestrune::Character::Instance(); player && player->characterHealth)
        player->characterHealth->OnDied.Add(*this, &CombatActorBase::Deactivate);
}

// Takes back each subscription of OnEnable, under the same conditions. One left behind would call
// an actor that is switched off or gone, and enabling it again would subscribe it twice.
void CombatActorBase::OnDisable() {
    OnDie->Remove(*this, &CombatActorBase::CombatActorBase_OnDie);
    if (interactableGravyObject) {
        interactableGravyObject->OnHoldChanged.Remove(*this, &CombatActorBase::OnHoldChanged);
        interactableGravyObject->OnLyingDownChanged.Remove(*this, &CombatActorBase::OnLyingDownChanged);
    }
    if (const auto player = Ombrevo::Kestrune::Character::Instance(); player && player->characterHealth)
        player->characterHealth->OnDied.Remove(*this, &CombatActorBase::Deactivate);
}

void CombatActorBase::Start() { StartRoutine(StartUp()); }

Routine CombatActorBase::StartUp() {
    OnSpawned->Raise(this);
    if (interactableGravyObject) interactableGravyObject->manikin = manikin;
    // A strength of 0 means that nothing was set for this type, and the damage from the actor's
    // design stays.
    if (const int strength = SkillEditor::GetSkillsByType(gameObjectType).dmg; strength != 0) damage = float(strength);
    co_await Seconds(0.5f);

    // The limbs lie inside the actor's own collider, and without this the two would push each
    // other apart.
    if (QelRagdoll* ragdoll = Ragdoll(); ragdoll && interactableCollider)
        for (Collider* part : ragdoll->GetColliders()) Physics().IgnoreCollision(*interactableCollider, *part);
    size.LetLimbsOverlap();
    if (destroyCarController)
        if (auto* trigger = GetComponentInChildren<CarEnterTrigger>()) Destroy(trigger->gameObject);
    while (!ActorsController::Instance()) co_await NextFrame();

    enemyTypes = ActorsController::Instance()->enemiesTypes.GetEnemyTypes(typeOfActor);
    if (ModeRules::Current().FightsInTeams()) {
        // In team modes everybody fights Enemies, so that bots of different teams attack each
        // other. MayTarget spares those of the same team.
        enemyTypes.enemyTypes.push_back(TypeOfActor::Enemies);
        if (typeOfActor == TypeOfActor::Enemies) StartRoutine(targets.Coroutine_ClearTarget());
        if (_nameplate && !IsInTeam()) _nameplate->SetName(ShownName(Nickname, "Bot"));  // SetTeam names the others
        if (!IsMine()) SetAnimatorEnabled(true);
    }
    // A manikin only stands there: it is not entered among the actors, so nobody targets it.
    if (!manikin) {
        if (!dead) Enlist();  // the actor may have died in its first half second
        ActorsController::Instance()->AddEnemy(*this);
    }
    mind.StartStatusEffects();
    // The machine may exist already, and a second one would throw away the state of the first.
    if (!mind.Machine()) InitializeStateMachine();
    SetCurrentBehaviour(SelectedBehaviorType == ActorBehaviorType::None ? ActorBehaviorType::Default
                                                                        : SelectedBehaviorType);
    // An actor that died during the waits above had no machine to tell, so the effect is added
    // now.
    if (dead) mind.AddStatusEffect(StatusEffectType::Death);
    // Comes last, since Activate needs both the machine and the chosen behaviour.
    if (_activateOnStart) Activate();
}

// Only an actor that may strike needs to know what is within its reach: a sleeping crowd on one spot would cost much
// time for nothing. Parasites always bite.
static bool NeedsFightCollider(const CombatActorBase& actor) {
    return !actor.dead && (actor.isActive || actor.typeOfActor == TypeOfActor::Parasite);
}

// Limits the touches that the actor's body reports to those with its target, since in a crowd everybody touches many
// others. Parasites bite everything that they touch.
static void LimitTouchesToTarget(const CombatActorBase& actor) {
    if (!actor.interactableGravyObject || !actor.interactableGravyObject->GORigidbody) return;
    // A parasite gets no limit even when it has a target.
    const bool hunts = actor.currentTarget && actor.typeOfActor != TypeOfActor::Parasite;
    actor.interactableGravyObject->GORigidbody->SetInterest(hunts ? &actor.currentTarget->Root() : nullptr);
}

void CombatActorBase::Update() {
    // Runs each frame because death, activation and a change of type all alter the answer.
    if (fightCollider) fightCollider->SetEnabled(NeedsFightCollider(*this));
    LimitTouchesToTarget(*this);
    // The name plate is hidden while the actor is a ragdoll and returns when it stands.
    if (IsInTeam() && _nameplate) _nameplate->SetEnabled(!Ragdoll() || !Ragdoll()->IsRagdolled());
    walk.Tick();
    // The behaviour ticks last, after this frame's touches and walking are settled. Until StartUp
    // has built the machine there is nothing to tick.
    if (auto* machine = mind.Machine()) machine->Tick();
}

void CombatActorBase::PhysicsStep() {
    if (auto* machine = mind.Machine()) machine->FixedTick();
}

void CombatActorBase::OnTriggerStay(Collider& other) {
    if (auto* machine = mind.Machine()) machine->OnTriggerStay(other);
}

void CombatActorBase::OnTriggerExit(Collider& other) {
    if (auto* machine = mind.Machine()) machine->OnTriggerExit(other);
}

void CombatActorBase::OnDestroy() {
    HideBehaviourChooser();
    ride.StopAnsweringFireButton();
    // Takes the actor out of the shared list, which others search for targets.
    if (ActorsController* register_ = ActorsController::Instance()) std::erase(register_->CombatActors, this);
    if (auto* machine = mind.Machine()) machine->Cleanup();
    TryHideInCarButton();
}

// Enters the actor once, even if called again. A double entry would make StepAside count the same
// neighbour twice. The controller must exist.
void CombatActorBase::Enlist() {
    auto& actors = ActorsController::Instance()->CombatActors;
    if (std::find(actors.begin(), actors.end(), this) == actors.end()) actors.emplace_back(this);
}

bool CombatActorBase::IsMine() const { return MovesHere(gameObject); }

// Only the device that the actor belongs to spreads the call. In a room the others run it just for
// themselves, so one event is not sent once by every device.
void CombatActorBase::Tell(std::string_view method, const ValueList& args, const Target& target) {
    if (inRoom && !IsMine())
        CallWith(method, args);
    else
        CustomGameplayTools::InvokeActionForAllGameTypes(method, this, args, target);
}

QelRagdoll* CombatActorBase::Ragdoll() const {
    return interactableGravyObject ? interactableGravyObject->qelRagdoll.Get() : nullptr;
}

// --- Behaviour ---

void CombatActorBase::InitializeStateMachine() {
    auto machine = std::make_unique<CombatActor_StateMachine>();
    machine->Add(std::make_unique<WaitingActivationActorBehaviour>());
    machine->Add(std::make_unique<UnderEffectActorBehaviour>());
    machine->Add(MakeHunting());
    machine->Add(std::make_unique<CivilianActorBehaviour>(*this));
    machine->Add(std::make_unique<OnFireActorBehaviour>(*this));
    machine->Add(std::make_unique<DancerActorBehaviour>(*this));
    machine->Add(std::make_unique<AngelActorBehaviour>(*this));
    machine->Add(std::make_unique<LonerActorBehaviour>(*this));
    machine->Add(std::make_unique<GangMemberActorBehaviour>(*this));
    mind.Use(std::move(machine));
    // Parasites hunt without being activated.
    if (typeOfActor == TypeOfActor::Parasite) mind.EnterDefaultActorBehaviour();
}

std::unique_ptr<IExtendedState> CombatActorBase::MakeHunting() {
    return std::make_unique<DefaultActorBehaviour>(*this);
}

// --- Activation ---

void CombatActorBase::Activate() {
    // An actor that is active already is left alone, so calling this again does no harm.
    if (mazeMonster || isActive) return;
    // Other devices may activate the actor before its behaviours are ready.
    if (inRoom && !mind.Machine()) return MarkForActivationOnStart();
    // Set before the checks below, so that an actor which is frozen or lying now is still known to
    // have been started. OnLyingDownChanged relies on this to set it going once it stands.
    WasActive = true;
    if (freezed) return;  // the actor begins when it thaws
    // An actor that lies begins when it is on its feet again: a behaviour that walks would tear at its limbs.
    if (QelRagdoll* ragdoll = Ragdoll(); ragdoll && ragdoll->State() != RagdollState::Animated) return;
    if (interactableGravyObject && interactableGravyObject->LyingDown) return;
    // The behaviour is chosen even if the next lines refuse activation, so a roped actor has its
    // state but does not act yet.
    if (mind.IsWaiting()) mind.TryEnterSelectedState();
    if (manikin || roped || posses || LevitationActive) return;
    if (interactableGravyObject && interactableGravyObject->rail) return;
    SetIsActiveFlag(true);
    OnActorActivated->Raise();
    ActorNavMeshAgent->EnableAgent();
}

// Switching off only clears the flag. Switching on goes through the checks here and in
// ActivateAfterFall, so isActive may still be false afterwards.
void CombatActorBase::SetIsActiveFlag(bool value) {
    if (!value) {
        isActive = false;
        return;
    }
    // Leaves before WasActive is set: a levitating actor does not count as started by this call.
    if (interactableGravyObject && interactableGravyObject->IsLevitating) return;
    WasActive = true;
    ActivateAfterFall();
    if (isActive && mind.IsWaiting()) mind.ActivateSelectedBehavior();
}

void CombatActorBase::ActivateAfterFall() {
    if (dead || (interactableGravyObject && interactableGravyObject->LyingDown)) return;
    SetAnimatorEnabled(true);
    // The ragdoll returns to the animation before the actor counts as active, so that no behaviour
    // walks with loose limbs.
    if (QelRagdoll* ragdoll = Ragdoll()) ragdoll->SetState(RagdollState::Animated);
    isActive = true;
    if (mind.IsWaiting()) mind.ActivateSelectedBehavior();
}

void CombatActorBase::Deactivate() {
    // The behaviour leaves first, so that it cannot start a new action while the rest is being
    // stopped.
    mind.EnterWaitingActivation();
    SetIsActiveFlag(false);
    isFighting = false;
    // Sending the agent to where it stands ends its walk without switching it off.
    if (meshAgent && meshAgent->Enabled()) ActorNavMeshAgent->SetDestination(transform.Position());
    FinishSuperPowers();
    if (anim) {
        // A dead actor keeps its pose and is not sent to idle. The others are told through Tell,
        // so that all devices show the same.
        if (!dead && !posses) Tell(&CombatActorBase::PlayAnimation, {"Idle"}, Target::All.LatestOnly());
        animFighting = false;
    }
    if (interactableGravyObject) interactableGravyObject->block = false;
    if (enterTrigger && !dead && !mind.IsInterrupted()) enterTrigger->Enable();  // a fight had switched it off
}

// Skips powers that have ended already, since the other devices are told of each end.
void CombatActorBase::FinishSuperPowers() {
    for (const auto& power : superPowers) {
        if (!power || (!power->isAble && !power->active)) continue;
        // Its routines stop before the attack is finished, otherwise one that is still waiting
        // could go on with the attack afterwards.
        power->StopAllRoutines();
        power->FinishAttack(power->identificator);
    }
}

void CombatActorBase::TryToActivateAllBots() {
    // Works only from an actor that is not active yet and belongs to this device. In boss fights
    // actors are not woken together.
    if (ModeRules::Current().FightsBosses() || !IsMine() || isActive || !ActorsController::Instance()) return;
    // A copy, because activating an actor may add to or remove from the shared list and so break a
    // loop over it.
    const auto actors = ActorsController::Instance()->CombatActors;
    for (const auto& actor : actors)
        if (actor && !actor->isActive) actor->Activate();
}

void CombatActorBase::ActiveEnemyLogic() {
    // The target is set before activation, so the first behaviour already finds the player in it.
    if (LocalPlayer* player = LocalPlayer::Instance()) currentTarget = player->TargetTransform();
    Activate();
}

// --- Choosing the behaviour, and riding ---

static bool HasChoice(const CombatActorBase& actor) {
    using enum TypeOfActor;
    const TypeOfActor type = actor.typeOfActor;
    return type != Animals && type != Parasite && type != Monsters && !actor.mazeMonster && !actor.Flies();
}

void CombatActorBase::CustomizableBehaviour_Interact() {
    // WasActive stays set after Deactivate, so the choice is offered only until the actor is first
    // started.
    if (auto* chooser = ActorBehaviorUI::Instance(); chooser && HasChoice(*this) && !dead && !isActive && !WasActive)
        chooser->ShowOpenActorBehaviorButton(*this);
}

void CombatActorBase::CustomizableBehaviour_FinishInteraction() {
    if (HasChoice(*this)) HideBehaviourChooser();
}

void CombatActorBase::HideBehaviourChooser() {
    auto* chooser = ActorBehaviorUI::Instance();
    // OnDestroy comes through here as well, and when a scene closes the chooser may be gone first.
    if (!chooser) return;
    chooser->HideOpenActorBehaviorButton(*this);
    chooser->HideActorBehaviorSettings(*this);
}

void CombatActorBase::TryHideInCarButton() {
    const auto hud = MainUIManager::Instance();
    if (!hud || !hud->inCarButton) return;
    // Inactive triggers are searched too, since a fight may have switched this one off while the
    // button still shows.
    if (auto* trigger = GetComponentInChildren<CarEnterTrigger>(true)) hud->inCarButton->Deactivate(*trigger);
}

void CombatActorBase::RemoveRails() {
    if (!interactableGravyObject) return;
    // Works on a copy and from the end, because removing a rail may change the object's own list.
    const auto rails = interactableGravyObject->AllRails;
    for (size_t i = rails.size(); i-- > 0;)
        if (rails[i]) rails[i]->Remove();
    // The rail that holds this object is kept apart from the list and is removed by itself,
    // followed by the joint.
    if (interactableGravyObject->rail) interactableGravyObject->rail->Remove();
    Destroy(GetComponent<FixedJoint>());
}

// --- Effects from outside ---

void CombatActorBase::OnHoldChanged(bool held) {
    if (held)
        mind.AddStatusEffect(StatusEffectType::Fall);
    else if (!interactableGravyObject->LyingDown)
        mind.RemoveStatusEffect(StatusEffectType::Fall);
}

void CombatActorBase::OnLyingDownChanged(bool lying) {
    if (lying) return mind.AddStatusEffect(StatusEffectType::Fall);
    if (auto* collider = GetComponent<Collider>(); collider && !collider->IsTrigger()) collider->SetEnabled(true);
    if (!interactableGravyObject->holded) mind.RemoveStatusEffect(StatusEffectType::Fall);
    // An actor that was started before its fall goes on by itself. One that never was stays
    // asleep.
    if (WasActive) ActivateAfterFall();
}

void CombatActorBase::SetBalloonsActivated(bool on) {
    on ? mind.AddStatusEffect(StatusEffectType::Balloons) : mind.RemoveStatusEffect(StatusEffectType::Balloons);
}

void CombatActorBase::SetRoped(bool on) {
    on ? mind.AddStatusEffect(StatusEffectType::Roped) : mind.RemoveStatusEffect(StatusEffectType::Roped);
}

// Sets the flag that Activate and MoveToTarget ask, while the version with an argument only adds
// or removes the effect.
void CombatActorBase::SetRoped() {
    roped = true;
    if (interactableGravyObject) interactableGravyObject->Attach(false);
}

void CombatActorBase::OnStickyRocketActivated() { mind.AddStatusEffect(StatusEffectType::StickyRocket); }
void CombatActorBase::OnStickyRocketDeactivated() { mind.RemoveStatusEffect(StatusEffectType::StickyRocket); }

void CombatActorBase::SetLevitationActive(bool on) {
    if (on) {
        mind.AddStatusEffect(StatusEffectType::Levitation);
        SetIsDead(true);
    }
    LevitationActive = on;
    DeactivateActor();
    // The effect goes last, when LevitationActive is already false. Activate refuses while that
    // flag is set, so a behaviour that resumes here must not find it.
    if (!on) mind.RemoveStatusEffect(StatusEffectType::Levitation);
}

// Stops fighting, walking and powers but leaves isActive, the behaviour and the animation as they
// are. Deactivate is the full stop.
void CombatActorBase::DeactivateActor() {
    isFighting = false;
    ActorNavMeshAgent->DisableAgent();
    FinishSuperPowers();
}

}  // namespace game
