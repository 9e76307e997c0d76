#include "actors/CombatActorBase.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorBehaviorUI.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/AngelActorBehaviour.h"
#include "actors/CivilianActorBehaviour.h"
#include "actors/CombatActorHealth.h"
#include "actors/CombatActor_StateMachine.h"
#include "actors/DancerActorBehaviour.h"
#include "actors/DefaultActorBehaviour.h"
#include "actors/GangMemberActorBehaviour.h"
#include "actors/HS_Rotator.h"
#include "actors/LonerActorBehaviour.h"
#include "actors/OnFireActorBehaviour.h"
#include "actors/RestingBehaviours.h"
#include "actors/RoomRules.h"
#include "actors/SkillEditor.h"
#include "actors/SpecialAttack.h"
#include "actors/Stalker.h"
#include "actors/StatusEffectsHandler.h"
#include "actors/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/CustomGameplayTools.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/KillOrDieController.h"
#include "online/play/RandomNicknamePicker.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "scene/BonesStimulatorHandler.h"
#include "scene/Map.h"
#include "services/AnalticsManager.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Character.h"
#include "weapons/Rail.h"

namespace game {

CombatActorBase::CombatActorBase() = default;
CombatActorBase::CombatActorBase(const CombatActorBase& original) = default;
CombatActorBase::~CombatActorBase() = default;

// --- Life cycle ---

void CombatActorBase::Wake() {
    _bonesStimulatorHandler = GetComponent<BonesStimulatorHandler>();
    if (!_bonesStimulatorHandler) _bonesStimulatorHandler = gameObject.AddComponent<BonesStimulatorHandler>();
    DefaultTypeOfActor = typeOfActor;
    // Actors that stand about in menus and shops are silent.
    if (!CustomGameplayTools::IsSceneActive("MainGameplay") &&
        !CustomGameplayTools::IsSceneActive("MainGameplay_Online"))
        for (AudioSource* source : GetComponentsInChildren<AudioSource>(true)) Destroy(source);
    enterTrigger = GetComponentInChildren<CarEnterTrigger>();
    if (enterTrigger && IsOnline()) Destroy(enterTrigger->gameObject);
    _netPosition = transform.Position();
    _netRotation = transform.Rotation();
    if (burnable) StartRoutine(BlockBurn());

    interactableGravyObject = GetComponent<InteractableGravyObject>();
    meshAgent = GetComponent<NavAgent>();
    anim = GetComponentInChildren<Animator>();
    health = GetComponent<CombatActorHealth>();
    stalker = GetComponent<Stalker>();
    rotator = GetComponentInChildren<HS_Rotator>();
    sound = GetComponent<AudioSource>();
    attackTimer = 0;
    superPowers.clear();
    for (SuperPowerBase* power : GetComponentsInChildren<SuperPowerBase>()) {
        power->identificator = int(superPowers.size());
        superPowers.emplace_back(power);
    }
    DisableFireEffect();
    SetupRenderersMats();
    for (const auto& effect : virusFx)
        if (effect) effect->SetActive(false);
    for (Collider* collider : GetComponents<Collider>())
        if (collider->IsTrigger() && !fightCollider) fightCollider = collider;

    if (_customSize != 0)
        currentSize = _customSize;
    else
        currentSize = CalculateSize();
    if (currentHeight == 0) currentHeight = CalculateHeightDistance();
    if (interactableGravyObject) {
        interactableGravyObject->height = currentHeight;
        interactableGravyObject->size = currentSize;
    }
    mapInstance = bool(Map::Instance());
    _nameplate = GetComponent<TarnwickOnline::bl_NamePlateDrawer>();
    if (_nameplate && !IsTeamShooter()) _nameplate->SetEnabled(false);
    if (auto* mode = KillOrDieController::Instance(); mode && IsKillOrDie()) mode->currentActor = *this;
    if (Nickname.empty()) Nickname = RandomNicknamePicker::GetRandomNickname();

    game::ActorNavMeshAgent* agentWrapper = GetComponent<game::ActorNavMeshAgent>();
    ActorNavMeshAgent = agentWrapper ? *agentWrapper : gameObject.AddComponent<game::ActorNavMeshAgent>();
    ActorNavMeshAgent->Initialize(meshAgent.Get());
    game::ActorAnimator* animatorWrapper = GetComponent<game::ActorAnimator>();
    ActorAnimator = animatorWrapper ? *animatorWrapper : gameObject.AddComponent<game::ActorAnimator>();
    ActorAnimator->Initialize(anim.Get());
    SpecialAttacks.clear();
    if (!IsOnline())
        for (auto* attack : GetComponentsInChildren<game::SpecialAttacks::SpecialAttack>())
            SpecialAttacks.emplace_back(attack);
}

void CombatActorBase::OnEnable() {
    OnDie->Add(*this, &CombatActorBase::CombatActorBase_OnDie);
    if (interactableGravyObject) {
        interactableGravyObject->OnHoldChanged.Add(*this, &CombatActorBase::OnHoldChanged);
        interactableGravyObject->OnLyingDownChanged.Add(*this, &CombatActorBase::OnLyingDownChanged);
    }
    if (const auto player = Ombrevo::Kestrune::Character::Instance(); player && player->characterHealth)
        player->characterHealth->OnDied.Add(*this, &CombatActorBase::Deactivate);
}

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
    if (const int strength = SkillEditor::GetSkillsByType(gameObjectType).dmg; strength != 0) damage = float(strength);
    co_await Seconds(0.5f);

    if (QelRagdoll* ragdoll = Ragdoll(); ragdoll && interactableCollider)
        for (Collider* part : ragdoll->GetColliders()) Physics().IgnoreCollision(*interactableCollider, *part);
    if (destroyCarController)
        if (auto* trigger = GetComponentInChildren<CarEnterTrigger>()) Destroy(trigger->gameObject);
    while (!ActorsController::Instance()) co_await NextFrame();

    enemyTypes = ActorsController::Instance()->enemiesTypes.GetEnemyTypes(typeOfActor);
    if (IsTeamShooter()) {
        enemyTypes.enemyTypes.push_back(TypeOfActor::Enemies);
        if (typeOfActor == TypeOfActor::Enemies) StartRoutine(Coroutine_ClearTarget());
        if (_nameplate) _nameplate->SetName(Nickname);
        if (!IsMine()) SetAnimatorEnabled(true);
    }
    if (!manikin) {
        if (!dead) Enlist();  // it may have died in its first half second
        ActorsController::Instance()->AddEnemy(*this);
    }
    statusEffects = std::make_unique<CombatActors::StatusEffects::StatusEffectsHandler>();
    if (!_behaviourStateMachine) InitializeStateMachine();
    SetCurrentBehaviour(SelectedBehaviorType == ActorBehaviorType::None ? ActorBehaviorType::Default
                                                                        : SelectedBehaviorType);
    if (dead) AddStatusEffect(StatusEffectType::Death);
    if (_activateOnStart) Activate();
}

void CombatActorBase::Update() {
    walkVelocity = ActorNavMeshAgent->GetAgentVelocity();
    if (_behaviourStateMachine) _behaviourStateMachine->Tick();
}

void CombatActorBase::PhysicsStep() {
    if (_behaviourStateMachine) _behaviourStateMachine->FixedTick();
}

void CombatActorBase::OnTriggerStay(Collider& other) {
    if (_behaviourStateMachine) _behaviourStateMachine->OnTriggerStay(other);
}

void CombatActorBase::OnTriggerExit(Collider& other) {
    if (_behaviourStateMachine) _behaviourStateMachine->OnTriggerExit(other);
}

void CombatActorBase::OnDestroy() {
    HideBehaviourChooser();
    StopAnsweringFireButton();
    if (ActorsController* register_ = ActorsController::Instance()) std::erase(register_->CombatActors, this);
    if (_behaviourStateMachine) _behaviourStateMachine->Cleanup();
    TryHideInCarButton();
}

void CombatActorBase::Enlist() {
    auto& actors = ActorsController::Instance()->CombatActors;
    if (std::find(actors.begin(), actors.end(), this) == actors.end()) actors.emplace_back(this);
}

bool CombatActorBase::IsMine() const {
    const NetworkView* view = ViewOf(gameObject);
    return !view || view->IsMine();
}

void CombatActorBase::Tell(const char* method, const ValueList& args, const Target& target) {
    if (IsOnline() && !IsMine())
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
    machine->Add(std::make_unique<DefaultActorBehaviour>(*this));
    AddChosenBehaviours(*machine);
    UseStateMachine(std::move(machine));
    if (typeOfActor == TypeOfActor::Parasite) EnterDefaultActorBehaviour();  // it hunts unasked
}

void CombatActorBase::AddChosenBehaviours(CombatActor_StateMachine& machine) {
    machine.Add(std::make_unique<CivilianActorBehaviour>(*this));
    machine.Add(std::make_unique<OnFireActorBehaviour>(*this));
    machine.Add(std::make_unique<DancerActorBehaviour>(*this));
    machine.Add(std::make_unique<AngelActorBehaviour>(*this));
    machine.Add(std::make_unique<LonerActorBehaviour>(*this));
    machine.Add(std::make_unique<GangMemberActorBehaviour>(*this));
}

void CombatActorBase::UseStateMachine(std::unique_ptr<CombatActor_StateMachine> machine) {
    _behaviourStateMachine = std::move(machine);
    _behaviourStateMachine->Enter<WaitingActivationActorBehaviour>();
    *_selectedBehaviour = _behaviourStateMachine->GetState<DefaultActorBehaviour>();
}

IExtendedState* CombatActorBase::GetActiveState() {
    if (!_behaviourStateMachine) InitializeStateMachine();
    return _behaviourStateMachine->ActiveState();
}

bool CombatActorBase::IsWaiting() { return dynamic_cast<WaitingActivationActorBehaviour*>(GetActiveState()); }

void CombatActorBase::EnterWaitingActivation() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<WaitingActivationActorBehaviour>();
}

void CombatActorBase::EnterDefaultActorBehaviour() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<DefaultActorBehaviour>();
}

void CombatActorBase::EnterUnderEffectBehaviour() {
    if (_behaviourStateMachine) _behaviourStateMachine->Enter<UnderEffectActorBehaviour>();
}

void CombatActorBase::SetCurrentBehaviour(ActorBehaviorType type) {
    if (type == _currentBehaviorType) return;
    if (type != ActorBehaviorType::Default) RemoveRails();
    DisableAllEffects();
    _currentBehaviorType = type;
    GetActiveState();
    *_selectedBehaviour = FindBehaviour(type);
    if (type == ActorBehaviorType::OnFire) EnableFireEffect();
    if (type == ActorBehaviorType::Angel) ShowAngelDecor();
    if (type > ActorBehaviorType::Default) TryHideInCarButton();  // only the usual ones can be ridden
}

// Null for one that this kind of actor does not know.
IExtendedState* CombatActorBase::FindBehaviour(ActorBehaviorType type) const {
    const CombatActor_StateMachine& machine = *_behaviourStateMachine;
    switch (type) {
        case ActorBehaviorType::OnFire: return machine.GetState<OnFireActorBehaviour>();
        case ActorBehaviorType::Dancer: return machine.GetState<DancerActorBehaviour>();
        case ActorBehaviorType::Civilian: return machine.GetState<CivilianActorBehaviour>();
        case ActorBehaviorType::GangMember: return machine.GetState<GangMemberActorBehaviour>();
        case ActorBehaviorType::Angel: return machine.GetState<AngelActorBehaviour>();
        case ActorBehaviorType::Loner: return machine.GetState<LonerActorBehaviour>();
        default: return machine.GetState<DefaultActorBehaviour>();
    }
}

bool CombatActorBase::TryEnterSelectedState() {
    if (!*_selectedBehaviour) return false;
    if (_currentBehaviorType == ActorBehaviorType::GangMember) SetAsAlly();
    _behaviourStateMachine->Enter(**_selectedBehaviour);
    if (!_firstTimeBehaviorActivated) {
        _firstTimeBehaviorActivated = true;
        AnalticsManager::SendEvent("mob_action_selected", "type", NameOf(_currentBehaviorType));
    }
    return true;
}

void CombatActorBase::ActivateSelectedBehavior() {
    if (TryEnterSelectedState()) return;
    *_selectedBehaviour = _behaviourStateMachine->GetState<DefaultActorBehaviour>();
    TryEnterSelectedState();
}

// --- Activation ---

void CombatActorBase::Activate() {
    if (mazeMonster || isActive) return;
    if (IsWaiting()) TryEnterSelectedState();
    WasActive = true;
    if (QelRagdoll* ragdoll = Ragdoll(); ragdoll && ragdoll->State() != RagdollState::Animated) return;
    if (manikin || freezed || roped || posses || LevitationActive) return;
    if (interactableGravyObject && (interactableGravyObject->rail || interactableGravyObject->LyingDown)) return;
    SetIsActiveFlag(true);
    OnActorActivated->Raise();
    ActorNavMeshAgent->EnableAgent();
}

void CombatActorBase::SetIsActiveFlag(bool value) {
    if (!value) {
        isActive = false;
        return;
    }
    if (interactableGravyObject && interactableGravyObject->IsLevitating) return;
    WasActive = true;
    ActivateAfterFall();
    if (isActive && IsWaiting()) ActivateSelectedBehavior();
}

void CombatActorBase::ActivateAfterFall() {
    if (dead || (interactableGravyObject && interactableGravyObject->LyingDown)) return;
    SetAnimatorEnabled(true);
    if (QelRagdoll* ragdoll = Ragdoll()) ragdoll->SetState(RagdollState::Animated);
    isActive = true;
    if (IsWaiting()) ActivateSelectedBehavior();
}

void CombatActorBase::Deactivate() {
    EnterWaitingActivation();
    SetIsActiveFlag(false);
    isFighting = false;
    if (meshAgent && meshAgent->Enabled()) ActorNavMeshAgent->SetDestination(transform.Position());
    FinishSuperPowers();
    if (anim) {
        if (!dead && !posses) Tell("PlayAnimation", {"Idle"});
        animFighting = false;
    }
    if (interactableGravyObject) interactableGravyObject->block = false;
}

void CombatActorBase::FinishSuperPowers() {
    for (const auto& power : superPowers) {
        if (!power) continue;
        power->StopAllRoutines();
        power->FinishAttack(power->identificator);
    }
}

void CombatActorBase::TryToActivateAllBots() {
    if (IsKillOrDie() || !IsMine() || isActive || !ActorsController::Instance()) return;
    const auto actors = ActorsController::Instance()->CombatActors;
    for (const auto& actor : actors)
        if (actor && !actor->isActive) actor->Activate();
}

void CombatActorBase::ActiveEnemyLogic() {
    if (const auto player = Ombrevo::Kestrune::Character::Instance()) currentTarget = player->transform;
    Activate();
}

void CombatActorBase::MarkForActivationOnStart() { _activateOnStart = true; }

// --- What the player sees and chooses ---

static bool HasChoice(const CombatActorBase& actor) {
    using enum TypeOfActor;
    const TypeOfActor type = actor.typeOfActor;
    return type != Animals && type != Parasite && type != Monsters && !actor.Flies();
}

void CombatActorBase::CustomizableBehaviour_Interact() {
    if (auto* chooser = ActorBehaviorUI::Instance(); chooser && HasChoice(*this) && !dead && !isActive && !WasActive)
        chooser->ShowOpenActorBehaviorButton(*this);
}

void CombatActorBase::CustomizableBehaviour_FinishInteraction() {
    if (HasChoice(*this)) HideBehaviourChooser();
}

void CombatActorBase::HideBehaviourChooser() {
    auto* chooser = ActorBehaviorUI::Instance();
    if (!chooser) return;
    chooser->HideOpenActorBehaviorButton(*this);
    chooser->HideActorBehaviorSettings(*this);
}

void CombatActorBase::TryHideInCarButton() {
    const auto hud = MainUIManager::Instance();
    if (!hud || !hud->inCarButton) return;
    if (auto* trigger = GetComponentInChildren<CarEnterTrigger>(true)) hud->inCarButton->Deactivate(*trigger);
}

void CombatActorBase::RemoveRails() {
    if (!interactableGravyObject) return;
    const auto rails = interactableGravyObject->AllRails;
    for (size_t i = rails.size(); i-- > 0;)
        if (rails[i]) rails[i]->Remove();
    if (interactableGravyObject->rail) {
        interactableGravyObject->rail->Remove();
        if (!rails.empty()) roped = false;
    }
    interactableGravyObject->secondIgo = {};
    Destroy(GetComponent<FixedJoint>());
}

void CombatActorBase::ShowAngelDecor() {
    FindAngelDecor();
    if (AngelWings) AngelWings->SetActive(true);
    if (AngelNimbus) AngelNimbus->SetActive(true);
}

void CombatActorBase::HideAngelDecor() {
    FindAngelDecor();
    if (AngelWings) AngelWings->SetActive(false);
    if (AngelNimbus) AngelNimbus->SetActive(false);
    if (AngelMusic) AngelMusic->Stop();
}

void CombatActorBase::FindAngelDecor() {
    const auto find = [this](Ref<GameObject>& decor, std::string_view name) {
        if (decor) return;
        if (Transform* holder = FindBoneByName(transform, name)) decor = holder->gameObject;
    };
    find(AngelWings, "WingsHolder");
    find(AngelNimbus, "NimbusHolder");
}

void CombatActorBase::DisableAllEffects() {
    DisableFireEffect();
    HideAngelDecor();
}

// --- What takes hold of it ---

void CombatActorBase::AddStatusEffect(StatusEffectType type) {
    if (!statusEffects || statusEffects->HasStatusEffect(type)) return;
    statusEffects->AddEffect(type);
    if (statusEffects->HasInterruptingEffect()) EnterUnderEffectBehaviour();
}

void CombatActorBase::RemoveStatusEffect(StatusEffectType type) {
    if (!statusEffects) return;
    statusEffects->RemoveEffect(type);
    OnRemovedStatusEffect();
}

void CombatActorBase::OnRemovedStatusEffect() {
    if (statusEffects->HasInterruptingEffect()) return;
    IExtendedState* state = GetActiveState();
    if (state == *_selectedBehaviour) return;
    const bool parasite = typeOfActor == TypeOfActor::Parasite;
    if (isActive && !IsWaiting()) {
        if (!TryEnterSelectedState() && parasite) EnterDefaultActorBehaviour();
    } else if (parasite) {
        EnterDefaultActorBehaviour();
    } else if (!IsWaiting()) {
        EnterWaitingActivation();
    }
}

void CombatActorBase::OnHoldChanged(bool held) {
    if (held)
        AddStatusEffect(StatusEffectType::Fall);
    else if (!interactableGravyObject->LyingDown)
        RemoveStatusEffect(StatusEffectType::Fall);
}

void CombatActorBase::OnLyingDownChanged(bool lying) {
    if (lying) return AddStatusEffect(StatusEffectType::Fall);
    if (auto* collider = GetComponent<Collider>(); collider && !collider->IsTrigger()) collider->SetEnabled(true);
    if (!interactableGravyObject->holded) RemoveStatusEffect(StatusEffectType::Fall);
    if (WasActive) ActivateAfterFall();
}

void CombatActorBase::SetBalloonsActivated(bool on) {
    on ? AddStatusEffect(StatusEffectType::Balloons) : RemoveStatusEffect(StatusEffectType::Balloons);
}

void CombatActorBase::SetRoped(bool on) {
    on ? AddStatusEffect(StatusEffectType::Roped) : RemoveStatusEffect(StatusEffectType::Roped);
}

void CombatActorBase::SetRoped() {
    roped = true;
    if (interactableGravyObject) interactableGravyObject->Attach(false);
}

void CombatActorBase::OnStickyRocketActivated() { AddStatusEffect(StatusEffectType::StickyRocket); }
void CombatActorBase::OnStickyRocketDeactivated() { RemoveStatusEffect(StatusEffectType::StickyRocket); }

void CombatActorBase::SetLevitationActive(bool on) {
    if (on) {
        AddStatusEffect(StatusEffectType::Levitation);
        SetIsDead(true);
    }
    LevitationActive = on;
    DeactivateActor();
    if (!on) RemoveStatusEffect(StatusEffectType::Levitation);
}

void CombatActorBase::DeactivateActor() {
    isFighting = false;
    ActorNavMeshAgent->DisableAgent();
    FinishSuperPowers();
}

}  // namespace game
