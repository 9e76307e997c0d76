// Whom an actor fights, and how it gets there and strikes.

#include <algorithm>
#include <cmath>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/BotHit.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/FightSoundsManager.h"
#include "actors/Locomotion.h"
#include "actors/RoomRules.h"
#include "actors/SpecialAttack.h"
#include "actors/Stalker.h"
#include "actors/SuperPowerBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "player/CharacterHealth.h"
#include "player/ViewController.h"
#include "services/AdsManager.h"
#include "vehicles/CarController.h"
#include "weapons/Character.h"

namespace game {

using Ombrevo::Kestrune::Character;

static bool Contains(const std::vector<TypeOfActor>& list, TypeOfActor type) {
    return std::find(list.begin(), list.end(), type) != list.end();
}

// Leaves out the square root, which does not change which of two is nearer. Offsets of 3 and 4
// give 25, not 5, so compare the result only with other squared distances.
static float SqrDistance(const Transform& a, const Transform& b) { return (a.Position() - b.Position()).SqrLength(); }

static bool IsWeaponCar(const Transform& transform) {
    const auto* car = transform.GetComponent<Trundor::CarController>();
    return car && car->IsWeapon;
}

// --- Sides ---

bool CombatActorBase::IsEnemy(const CombatActorBase& other) const {
    using enum ActorBehaviorType;
    // A loner on either side makes enemies of both, whatever their types. This comes before the
    // rule that gang members spare each other.
    if (_currentBehaviorType == Loner || other._currentBehaviorType == Loner) return true;
    if (_currentBehaviorType == GangMember && other._currentBehaviorType == GangMember) return false;
    // Only this actor's own list is asked, so one actor may see an enemy in another that does not
    // see one in it.
    return Contains(enemyTypes.enemyTypes, other.typeOfActor);
}

void CombatActorBase::TakeSide(TypeOfActor type) {
    typeOfActor = type;
    // Until the controller exists, the type changes but the old list of enemies stays. StartUp
    // fetches the list again once there is a controller.
    if (const auto* list = ActorsController::Instance()) enemyTypes = list->enemiesTypes.GetEnemyTypes(type);
}

void CombatActorBase::ChangeTypeOfActor(TypeOfActor type) {
    using enum TypeOfActor;
    // Only these three types bring a new list of enemies. With any other type the actor keeps the
    // enemies it had.
    if (type == Allias || type == Enemies || type == Monsters)
        TakeSide(type);
    else
        typeOfActor = type;
    if (type == Enemies) {
        gameObject.SetTag("Enemy");
        // The bullets move to the layer of the new side along with the tag. Monsters keep both the
        // tag and the layer they had.
        MoveBullets(Layer::AllyShots, Layer::EnemyShots);
    } else if (type == Allias) {
        gameObject.SetTag("Allies");
        MoveBullets(Layer::EnemyShots, Layer::AllyShots);
    }
}

// Unlike ChangeTypeOfActor, these two change the type and the enemies but leave the tag and the
// layer of the bullets alone.
void CombatActorBase::SetAsAlly() { TakeSide(TypeOfActor::Allias); }
void CombatActorBase::SetAsEnemy() { TakeSide(TypeOfActor::Enemies); }

// --- Targets ---

bool CombatActorBase::MayTarget(const CombatActorBase& other) const {
    if (&other == this || other.freezed || other.dead) return false;
    if (other.interactableGravyObject && other.interactableGravyObject->LyingDown) return false;
    // A parasite passes over allies that cannot be transformed and those with posses set.
    if (typeOfActor == TypeOfActor::Parasite && other.typeOfActor == TypeOfActor::Allias &&
        (!other.transformable || other.posses))
        return false;
    // This stands before IsEnemy because StartUp puts Enemies on everybody's list in team modes,
    // and a loner counts everybody as an enemy. Without it, members of one team would shoot each
    // other.
    if (IsTeamShooter() && other.Team == Team) return false;
    return IsEnemy(other);
}

// Needs a living ActorsController, which GetTarget makes sure of before the call.
CombatActorBase* CombatActorBase::FindNearestFoe() const {
    CombatActorBase* nearest = nullptr;
    float least = INFINITY;
    for (const auto& other : ActorsController::Instance()->CombatActors) {
        if (!other || !MayTarget(*other)) continue;
        const float distance = SqrDistance(transform, other->transform);
        // The comparison is strict, so of two foes at the same distance the one earlier in the
        // list is taken.
        if (distance < least) {
            least = distance;
            nearest = other.Get();
        }
    }
    return nearest;
}

NetPlayer* CombatActorBase::FindNearestNetPlayer() const {
    NetPlayer* nearest = nullptr;
    float least = INFINITY;
    for (const auto& player : ActorsController::Instance()->NetPlayers) {
        if (!player || !player->Health || player->Health->GetHealth() <= 0) continue;
        const float distance = SqrDistance(transform, player->transform);
        // A player who is no nearer than the best so far is dropped here, before the path search
        // below, which is the costly test.
        if (distance >= least || AdsManager::IsNetPlayerWatchingAd(player.Get())) continue;
        if (IsTeamShooter() && (player->Team == TeamsManager::TeamType::None || player->Team == Team)) continue;
        // Being reachable is part of the choice: a near player behind a closed wall gives way to a
        // farther one that a path leads to.
        if (!CanReachTarget(player->transform.Position())) continue;
        least = distance;
        nearest = player.Get();
    }
    return nearest;
}

Transform* CombatActorBase::GetTarget() {
    // ActorTarget is written along with the returned transform and must describe the same target.
    // Clearing it first means that every return of null leaves it empty.
    ActorTarget = {};
    if (!isActive || !ActorsController::Instance()) return nullptr;
    CombatActorBase* foe = FindNearestFoe();
    const float foeDistance = foe ? SqrDistance(transform, foe->transform) : INFINITY;

    // With players on the list of enemies, everyone but a gang member hunts them. Without them on
    // the list, only a loner does.
    const bool huntsPlayers = Contains(enemyTypes.enemyTypes, TypeOfActor::Player)
                                  ? _currentBehaviorType != ActorBehaviorType::GangMember
                                  : _currentBehaviorType == ActorBehaviorType::Loner;
    if (huntsPlayers && IsOnline()) {
        NetPlayer* player = FindNearestNetPlayer();
        // Both distances are squared. Without a foe the other side is infinite, so any living
        // player wins. On a tie the foe is taken.
        if (player && !player->Health->IsDeath() && SqrDistance(transform, player->transform) < foeDistance) {
            ActorTarget = player;
            return &player->transform;
        }
    } else if (huntsPlayers) {
        const auto* view = ViewController::Instance();
        Transform* player = view ? view->currentTarget.Get() : nullptr;
        const auto character = Character::Instance();
        // While the free camera is on, the player is no target and the actor turns to its nearest
        // foe, if there is one.
        if (player && !(character && character->freeCamMode) && SqrDistance(transform, *player) < foeDistance) {
            ActorTarget = player->GetComponent<IActorTarget>();
            return player;
        }
    }

    if (!foe) return nullptr;
    // An actor that cannot hunt flyers does not walk after one. It switches on a ranged power if
    // one is ready and reports no target, so MoveToTarget stands still.
    if (foe->Flies() && !CanHuntFlyers()) {
        if (auto* power = GetSuperPowerByType(SuperPowerAttackType::Range)) power->SwitchActive(true, &foe->transform);
        return nullptr;
    }
    ActorTarget = foe;
    return &foe->transform;
}

void CombatActorBase::TryToChangeTarget() {
    if (isActive) currentTarget = GetTarget();
}

// Looks for a target anew every half to one second, on the room's host only and while the animator
// runs. The random pause spreads the searches of many actors over different frames.
Routine CombatActorBase::Coroutine_ClearTarget() {
    for (;;) {
        co_await Until([this] { return IsRoomHost() && anim && anim->Enabled(); });
        co_await Seconds(Random().Range(0.5f, 1.0f));
        currentTarget = GetTarget();
    }
}

void CombatActorBase::CombatActorBase_OnDie(CombatActorBase* dead) {
    // The event of a death reaches every enabled actor, so those that were after somebody else
    // leave here.
    if (currentTarget != &dead->transform) return;
    StopFighting();
    attackTimer = 0;
}

// MoveToTarget returns at once while isFighting is set, so the flag and the agent must change
// together for the actor to walk again.
void CombatActorBase::StopFighting() {
    isFighting = false;
    ActorNavMeshAgent->EnableAgent();
}

// --- Movement ---

void CombatActorBase::MoveToTarget() {
    const auto* ragdoll = Ragdoll();
    // An actor without a ragdoll counts as animated and may walk.
    const RagdollState state = ragdoll ? ragdoll->State() : RagdollState::Animated;
    const bool held = interactableGravyObject && interactableGravyObject->holded;
    if (dead || isFighting || freezed || roped || posses || held || state == RagdollState::Ragdolled) return;
    // While the ragdoll waits to come to rest, the agent stays off, because it would move the
    // actor under its limbs.
    if (state == RagdollState::WaitStablePosition) return ActorNavMeshAgent->DisableAgent();

    // A target is kept from call to call and searched for only when it is gone.
    if (!currentTarget) currentTarget = GetTarget();
    if (!currentTarget) {
        SetIdle(false);
        if (meshAgent && meshAgent->IsOnMesh()) ActorNavMeshAgent->SetStopped(true);
        return;
    }
    ActorNavMeshAgent->EnableAgent();
    ActorNavMeshAgent->SetStopped(false);
    if (stalker) stalker->DeactivateLaser();
    // Asked after EnableAgent, since the agent has to be on before it can stand on the mesh.
    if (!meshAgent || !meshAgent->IsOnMesh()) return;

    Vector3 goal = currentTarget->Position();
    const bool reachable = CanReachTarget(goal);
    // Close to the target but without a path, walking on leads nowhere, so the actor stands and
    // chooses again. Farther away it still tries to come nearer.
    const bool stuck = !reachable && Vector3::Distance(transform.Position(), goal) < 5;
    if (stuck || (!IsOnline() && !FitsBeside(*currentTarget))) {
        SetIdle(false);
        TryToChangeTarget();
        return;
    }
    // Aims at a point three tenths of the way back towards the actor. With the actor at 0 and the
    // target at 10 the goal becomes 7.
    if (!reachable) goal = Vector3::Lerp(goal, transform.Position(), 0.3f);

    auto place = Navigation().Nearest(goal, 2.5f);
    // A mesh point 4 or more above or below the goal probably belongs to another floor. The second
    // search starts a little higher and looks only 1 unit around.
    if (place && std::abs(place->y - goal.y) >= 4) place = Navigation().Nearest(goal + Vector3::Up * 0.1f, 1);
    if (place) {
        ActorNavMeshAgent->SetDestination(*place);
        if (walkSounds && walkSounds->audioSource && !walkSounds->audioSource->IsPlaying())
            walkSounds->PlayRandomSound();
    }
    StepAside();
    // If no mesh point was found, the agent keeps its earlier destination and the animation is
    // judged by the goal itself.
    CheckAnimators(place.value_or(goal));
}

// Keeps actors apart by changing the agent's velocity. Each neighbour closer than the two girths
// together pushes this actor away, and one that stands in its way also pushes it sideways, so that
// it walks round.
void CombatActorBase::StepAside() {
    if (!meshAgent) return;
    // The share of each push that is applied in this frame: 0.3 at 0.02 seconds. The cap at 1
    // keeps a long frame from pushing farther than asked.
    const float seconds = Time().Delta(), quickness = std::min(15 * seconds, 1.0f);
    const Vector3 here = transform.Position(), way = meshAgent->Destination() - here;
    const Vector3 own = ActorNavMeshAgent->GetAgentVelocity();
    Vector3 velocity = own;
    bool detours = false;
    for (const auto& other : ActorsController::Instance()->CombatActors) {
        // Actors that hang directly on this one move with it and must not push it.
        if (!other || other == this || other->transform.Parent() == &transform) continue;
        // Heights are left out, so the push stays level.
        const Vector3 between = (here - other->transform.Position()).WithY(0);
        const float room = girth + other->girth, distance = between.Length();
        if (distance >= room) continue;
        // Two actors on one spot have no direction between them, and dividing by a distance near
        // zero would blow up. The actor's own right side serves instead.
        const Vector3 away = distance > 0.01f ? between / distance : transform.Right();
        // The nearer, the quicker away.
        const float push = (1 - distance / room) * meshAgent->speed - Vector3::Dot(velocity, away);
        // Speed that it already has away from the neighbour is subtracted. With room 2, distance
        // 0.5 and speed 4, it should leave at 3. If it already does so at 1, the push is 2, and
        // from 3 on none is needed.
        if (push <= 0) continue;
        velocity += away * push * quickness;
        // The target itself is not walked round, or the actor would circle it. A neighbour is in
        // the way only if the push away from it points against the way to the destination.
        if (&other->transform == currentTarget.Get() || Vector3::Dot(way, away) >= 0) continue;
        detours = true;  // it stands in the way
        const Vector3 round = Vector3::Cross(Vector3::Up, away);
        // The side follows the present movement and is then kept for the whole detour, for all
        // neighbours. Choosing it anew each frame could make the actor sway between left and
        // right.
        if (detourSide == 0) detourSide = Vector3::Dot(velocity, round) < 0 ? -1 : 1;
        velocity += round * detourSide * push * quickness;
    }
    // Without a push the agent keeps its own velocity, so its steering is not overwritten.
    if (!(velocity == own)) ActorNavMeshAgent->SetVelocity(velocity);

    // A wall may bar this side. Then it tries the other one.
    barred = detours && own.Length() < meshAgent->speed * 0.1f ? barred + seconds : 0;
    if (!detours) detourSide = 0;
    // The time adds up only while the actor detours at less than a tenth of its speed. After half
    // a second the side flips, and the count restarts to give the other side as long.
    if (barred > 0.5f) {
        detourSide = -detourSide;
        barred = 0;
    }
}

// Whether the ceiling there is high enough for this actor.
bool CombatActorBase::FitsBeside(const Transform& target) const {
    const auto character = Character::Instance();
    // For the player the height comes from the character itself, for others it is measured at the
    // place where they are.
    const float room = target.Layer() == Layer::Character && character
                           ? character->maxUnitHeight
                           : GameObjectManager::CheckMaxHeightHere(target.Position());
    return room >= currentHeight || IsWeaponCar(target);
}

bool CombatActorBase::CanReachTarget(Vector3 point) const {
    return Locomotion::CanReachTarget(point, transform.Position());
}

// A partial path counts as reachable, and lastPathPoint is then where it ends. In the other cases
// it is the wanted point, even when there is no path, so look at the result first.
bool CombatActorBase::CanReachTarget(Vector3 point, Vector3& lastPathPoint) const {
    const NavPath path = Navigation().FindPath(transform.Position(), point);
    lastPathPoint = path.status == PathStatus::Partial ? path.corners.back() : point;
    return path.status != PathStatus::Invalid;
}

void CombatActorBase::CheckAnimators(Vector3 point) {
    const float speed = ActorNavMeshAgent->GetAgentVelocityMagnitude();
    // Dividing by the stride, scaled to the actor's height, matches the steps to the ground
    // covered. Speed 3 with stride 1.5 and scale 2 gives 1.
    ActorAnimator->SetFloat("Speed", speed / (stride * transform.LossyScale().y));
    // An actor that stands still before a point it can reach keeps its present animation. Only an
    // unreachable point sends it to idle.
    if (speed > 0)
        SetAnimatorsRun();
    else if (!isFighting && !CanReachTarget(point))
        SetIdle(false);
}

float CombatActorBase::GetMaxDistanceToTarget(const IActorTarget& target) const {
    // Half of both sizes and a small gap: sizes 1 and 2 give 1.7.
    return (target.Size() + currentSize) * 0.5f + 0.2f;
}

bool CombatActorBase::CanReachCurrentTarget() {
    if (!currentTarget) return false;
    const float distance = Vector3::Distance(transform.Position(), currentTarget->Position());
    if (const auto* other = currentTarget->GetComponentInParent<CombatActorBase>()) {
        // Sizes 0.5 and 0.7 allow 2.7. CalculateSize gives Vorlims only 0.1, so for them one and a
        // half times their height is enough too.
        return distance <= currentSize + other->currentSize + 1.5f ||
               (typeOfActor == TypeOfActor::Vorlims && distance <= currentHeight * 1.5f);
    }
    float reach = currentSize + 2.2f;
    if (IsOnline()) {
        if (!currentTarget->GetComponentInParent<TarnwickOnline::bl_PlayerHealthManagerBase>()) return false;
    } else {
        const auto* player = currentTarget->GetComponentInParent<CharacterHealth>();
        const auto character = Character::Instance();
        // A player inside the shield cannot be reached, however near the actor stands.
        if (!player || (character && character->IsInsideShield())) return false;
        // Offline the scale of both counts. Size 0.8 at scale 1.5 against a player of scale 1
        // gives 1.2 + 2.2 = 3.4.
        reach = currentSize * transform.LocalScale().x + player->transform.LocalScale().x * 2.2f;
    }
    if (IsWeaponCar(*currentTarget)) reach += 0.5f;
    return distance <= reach;
}

static bool IsBuilding(const RaycastHit& hit) {
    return hit.collider->Layer() == Layer::GravyGunObject && hit.collider->Tag() == "Buildings";
}

// Looks along a line one unit above both places, which keeps it off level ground. A wall between
// the two ends the fight, so this call changes state and does not only answer.
bool CombatActorBase::WallCheck() {
    if (!currentTarget) return false;
    const auto character = Character::Instance();
    const auto* netPlayer = NetPlayer::Instance();
    const bool playerIsThere = IsOnline() ? netPlayer && netPlayer->gameObject.ActiveInHierarchy()
                                          : character && character->gameObject.ActiveInHierarchy();
    const RaycastHit hit =
        Physics().Linecast(transform.Position() + Vector3::Up, currentTarget->Position() + Vector3::Up, layerMask,
                           playerIsThere ? Triggers::Usual : Triggers::Ignore);
    if (!hit || (hit.collider->Layer() != Layer::Default && !IsBuilding(hit))) return false;
    StopFighting();
    return true;
}

// hitPoint is written before the result is judged, so it is of use only when the method returns
// true.
bool CombatActorBase::IsHittingObstacle(Vector3 start, Vector3 end, Vector3& hitPoint) const {
    const RaycastHit hit = Physics().Linecast(start, end, AllLayers, Triggers::Ignore);
    hitPoint = hit.point;
    if (!hit) return false;
    const int layer = hit.collider->Layer();
    return layer == Layer::Default || layer == Layer::Obstacle || IsBuilding(hit);
}

// --- Blows ---

void CombatActorBase::Fight() {
    if (!currentTarget || freezed || !isFighting) return;
    if (dead && IsKillOrDie()) Log::Error("ERROR __ Fight");
    if (!fightSoundsManager) fightSoundsManager = GetComponentInChildren<FightSoundsManager>();
    // A stalker deals a hundredth per blow: damage 50 becomes 0.5.
    const float hit = stalker ? damage / 100 : damage;
    if (auto* foe = currentTarget->GetComponent<CombatActorHealth>())
        StrikeActor(*foe, hit);
    else
        StrikePlayer(hit);
}

void CombatActorBase::StrikeActor(CombatActorHealth& foe, float hit) {
    if (foe.currentHp <= 0)
        StopFighting();
    else
        AnimationFight();
    foe.TakeDamage(hit, false);
    // The health is read again after the blow, which tells whether this very blow killed.
    if (foe.currentHp > 0) {
        if (fightSoundsManager) fightSoundsManager->PlayRandomSound();
        return;
    }
    // The target and the fight are cleared before OnKill, so that whatever it starts finds the
    // actor free. The next MoveToTarget then searches for a new target.
    currentTarget = {};
    isFighting = false;
    OnKill();
}

void CombatActorBase::StrikePlayer(float hit) {
    const Vector3 place = currentTarget->Position();
    // The player's body may be elsewhere than the target's transform. Beyond 100 units, or when
    // the body is 10 or more above the target, the blow falls without harm, animation or sound.
    const auto isNear = [&](const Component& player) {
        return Vector3::Distance(transform.Position(), place) <= 100 && player.transform.Position().y - place.y < 10;
    };
    bool killed = false;
    if (IsOnline()) {
        auto* player = currentTarget->GetComponentInParent<TarnwickOnline::bl_PlayerHealthManagerBase>();
        if (!player || !isNear(*player)) return;
        AnimationFight();
        player->DoDamage(BotHit("Bot " + std::string(NameOf(gameObjectType)), int(damage)), &gameObject);
        killed = player->GetHealth() < 1;
    } else {
        auto* player = currentTarget->GetComponentInParent<CharacterHealth>();
        if (!player || !isNear(*player)) return;
        AnimationFight();
        player->TakeDamage(hit, &gameObject);
        killed = player->health <= 0;
    }
    if (fightSoundsManager) fightSoundsManager->PlayRandomSound();
    if (killed) OnKill();
}

// --- Animation ---

void CombatActorBase::AnimationFight() {
    // Pain that is over may have taken the place of the blows.
    const bool recovered = !burned && !electric && IsInState({"Agony", "Electric"});
    // While the fight animation plays, further blows do not trigger it again, which would restart
    // it. Only an actor that is over its pain may start it anew.
    if (!anim || (animFighting && !recovered)) return;
    animFighting = true;
    ResetAllTriggers();
    Tell("PlayAnimation", {"Fight"});
}

// Tell calls this by its name, on other devices too. "Death" therefore does more than play: for
// actors with IsKillOrDie it also switches the agent off, marks the actor dead and drops its
// target.
void CombatActorBase::PlayAnimation(const std::string& key) {
    // The model may arrive after Wake, so a missing animator is looked for again here and handed
    // to the wrapper.
    if (!anim) {
        anim = GetComponentInChildren<Animator>();
        ActorAnimator->Initialize(anim.Get());
    }
    if (key == "Death" && IsKillOrDie()) {
        if (meshAgent && meshAgent->Enabled()) ActorNavMeshAgent->DisableAgent();
        SetIsDead(true);
        currentTarget = {};
    }
    ActorAnimator->SetTrigger(key);
    if (!anim) return;
    for (const auto* animators : {&armsAnimators, &platformsAnimators, &bodiesAnimators})
        for (const auto& part : *animators)
            if (part && part->gameObject.ActiveInHierarchy()) part->SetTrigger(key);
}

bool CombatActorBase::IsInState(std::initializer_list<AnimatorName> states) const {
    if (!anim) return false;
    const auto now = anim->CurrentState();
    return std::any_of(states.begin(), states.end(), [&](AnimatorName state) { return now.Is(state); });
}

// Getting up counts as idle, so that SetIdle does not cut the movement short.
bool CombatActorBase::StandsIdle() const {
    return IsInState({"Idle", "mixamo_com_idle", "GetUpFromBack", "GetUpFromBelly"});
}

void CombatActorBase::SetIdle(bool force) {
    // Force does not help against these states. It only overrides the next line, which spares
    // burning actors and those that already stand idle.
    if (dead || !anim || isFighting || freezed || posses || electric) return;
    if (!force && (burned || StandsIdle())) return;
    ResetAllTriggers();
    animFighting = false;
    Tell("PlayAnimation", {"Idle"});
}

void CombatActorBase::SetAnimatorsRun() {
    // A special attack that moves the actor brings its own animation, which running must not
    // replace.
    for (const auto& attack : SpecialAttacks)
        if (attack && attack->IsPlaying && attack->SpecialAttackType == game::SpecialAttacks::SpecialAttackType::Moving)
            return;
    // CheckAnimators calls this as long as the actor moves, so one that runs already must not be
    // triggered again.
    if (!anim || IsInState({"mixamo_com_run"})) return;
    ResetAllTriggers();
    Tell("PlayAnimation", {"Run"});
}

// A trigger that no transition has used stays set in the animator and would fire later. Clearing
// them all before a new one leaves only the latest wish.
void CombatActorBase::ResetAllTriggers() {
    if (!anim) return;
    for (const char* trigger : {"Fight", "Death", "Run", "Idle", "Electric"}) anim->ResetTrigger(trigger);
    for (const auto* animators : {&platformsAnimators, &bodiesAnimators})
        for (const auto& part : *animators)
            if (part && part->gameObject.ActiveInHierarchy())
                for (const char* trigger : {"Fight", "Death", "Run", "Idle"}) part->ResetTrigger(trigger);
}

void CombatActorBase::SetAnimatorTrigger(const std::string& name) {
    if (anim) ActorAnimator->SetTrigger(name);
}

void CombatActorBase::SetAnimatorEnabled(bool value) {
    if (anim && anim->Enabled() != value) anim->SetEnabled(value);
}

void CombatActorBase::FightCancell() {
    // Both the present and the first type are asked, so a Vorlim that changed sides is still left
    // out.
    if (typeOfActor == TypeOfActor::Vorlims || DefaultTypeOfActor == TypeOfActor::Vorlims) return;
    if (!anim || !anim->GetBool("inFightLayer")) return;
    fightStateEntries = 0;
    anim->SetBool("inFightLayer", false);
    anim->ResetTrigger("exitFromFight");
}

void CombatActorBase::GetUp() {
    if (anim) anim->SetBool("inFightLayer", false);
}

bool CombatActorBase::AtLeastOneSuperPowerIsActive() const {
    return std::any_of(superPowers.begin(), superPowers.end(),
                       [](const auto& power) { return power && power->active; });
}

// Returns the first power of this type that is able to start, or null. Its callers must be ready
// for null.
SuperPowerBase* CombatActorBase::GetSuperPowerByType(SuperPowerAttackType type) const {
    for (const auto& power : superPowers)
        if (power && power->attackType == type && power->isAble) return power.Get();
    return nullptr;
}

}  // namespace game
