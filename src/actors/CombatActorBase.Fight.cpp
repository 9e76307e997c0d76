// The blows of an actor, and their animations.

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/FightSoundsManager.h"
#include "actors/attacks/SpecialAttack.h"
#include "actors/kinds/Stalker.h"
#include "actors/powers/SuperPowerBase.h"
#include "core/ModeRules.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "world/MapBarrier.h"

namespace game {

static bool IsWeaponCar(const Transform& transform) {
    const auto* car = transform.GetComponent<Trundor::CarController>();
    return car && car->IsWeapon;
}

void CombatActorBase::TryToChangeTarget() {
    if (isActive) currentTarget = GetTarget();
}

void CombatActorBase::CombatActorBase_OnDie(CombatActorBase* dead) {
    if (currentTarget != &dead->transform) return;
    StopFighting();
    attackTimer = 0;
}

void CombatActorBase::StopFighting() {
    isFighting = false;
    ActorNavMeshAgent->EnableAgent();
}

// Metres above its feet up to which an actor strikes, and is struck, as if it stood there: as much as it is taller than
// a person.
static float Rise(const CombatActorBase* actor) { return actor ? std::max(actor->currentHeight - 2, 0.0f) : 0; }

bool CombatActorBase::CanReachCurrentTarget() {
    if (!currentTarget) return false;
    const auto* other = currentTarget->GetComponentInParent<CombatActorBase>();
    Vector3 way = currentTarget->Position() - transform.Position();
    way.y = std::max(std::abs(way.y) - Rise(way.y > 0 ? this : other), 0.0f);
    const float distance = way.Length();
    if (other) {
        return distance <= currentSize + other->currentSize + 1.5f || distance <= girth + other->girth + 0.5f ||
               (typeOfActor == TypeOfActor::Vorlims && distance <= currentHeight * 1.5f);
    }
    const Transform* struck = PlayerBody::StruckAt(*currentTarget);
    const LocalPlayer* player = LocalPlayer::Instance();
    if (!struck || (player && player->IsInsideShield())) return false;
    float reach = currentSize + 2.2f;
    if (!inRoom) reach = currentSize * transform.LocalScale().x + struck->LocalScale().x * 2.2f;
    if (IsWeaponCar(*currentTarget)) reach += 0.5f;
    return distance <= std::max(reach, girth + 1);  // wide bodies can strike what they touch
}

bool CombatActorBase::SeesWall() const {
    if (!currentTarget) return false;
    const auto isBarred = [&](float height) {  // metres above the actor's feet
        return bool(FindWall(transform.Position() + Vector3::Up * height, currentTarget->Position() + Vector3::Up));
    };
    // Giants reach over fences and onto roofs.
    const float above = std::clamp(currentTarget->Position().y - transform.Position().y, 0.0f, Rise(this));
    return isBarred(1) && isBarred(std::max(currentHeight / 2, above));
}

bool CombatActorBase::WallCheck() {
    if (!SeesWall()) return false;
    StopFighting();
    return true;
}

// --- Blows ---

void CombatActorBase::Fight() {
    if (!currentTarget || freezed || !isFighting) return;
    if (dead && ModeRules::Current().FightsBosses()) Log::Error("ERROR __ Fight");
    if (!fightSoundsManager) fightSoundsManager = GetComponentInChildren<FightSoundsManager>();
    const float hit = BlowDamage();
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
    foe.TakeHit({.amount = hit, .countsForPlayer = false, .by = *this});
    if (foe.currentHp > 0) {
        if (fightSoundsManager) fightSoundsManager->PlayRandomSound();
        return;
    }
    currentTarget = {};
    isFighting = false;
    OnKill();
}

void CombatActorBase::StrikePlayer(float hit) {
    auto* player = currentTarget->GetComponentInParent<PlayerBody>();
    // A player who mans a weapon is found by the weapon's CharacterHealth, as the target has no PlayerBody then.
    auto* gunner = player ? nullptr : currentTarget->GetComponentInParent<CharacterHealth>();
    const Transform* struck = PlayerBody::StruckAt(*currentTarget);
    const Vector3 place = currentTarget->Position();
    if (!struck || Vector3::Distance(transform.Position(), place) > 100 || struck->Position().y - place.y >= 10) return;
    AnimationFight();
    if (player) {
        Hit blow;
        blow.amount = inRoom ? damage : hit;
        blow.by = this;
        player->TakeHit(blow);
    } else {
        gunner->TakeDamage(hit, &gameObject);
    }
    if (fightSoundsManager) fightSoundsManager->PlayRandomSound();
    // In a room players die a little later, see NetPlayer::TellOfDeath.
    if (player ? !inRoom && !player->IsAlive() : !gunner->Alive()) OnKill();
}

// --- Animation ---

void CombatActorBase::AnimationFight() {
    // The animation of pain may have replaced that of the fight.
    const bool recovered = !fire.burned && !electric && IsInState({"Agony", "Electric"});
    if (!anim || (animFighting && !recovered)) return;
    animFighting = true;
    ResetAllTriggers();
    Tell(&CombatActorBase::PlayAnimation, {FightAnimation()}, Target::All.LatestOnly());
}

void CombatActorBase::PlayAnimation(const std::string& key) {
    if (!anim) {
        anim = GetComponentInChildren<Animator>();
        ActorAnimator->Initialize(anim.Get());
    }
    if (key == "Death" && ModeRules::Current().FightsBosses()) {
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

bool CombatActorBase::StandsIdle() const {
    return IsInState({"Idle", "mixamo_com_idle", "GetUpFromBack", "GetUpFromBelly"});
}

void CombatActorBase::SetIdle(bool force) {
    if (dead || !anim || isFighting || freezed || posses || electric) return;
    if (!force && (fire.burned || StandsIdle())) return;
    ResetAllTriggers();
    animFighting = false;
    Tell(&CombatActorBase::PlayAnimation, {"Idle"}, Target::All.LatestOnly());
}

void CombatActorBase::SetAnimatorsRun() {
    for (const auto& attack : SpecialAttacks)
        if (attack && attack->IsPlaying && attack->SpecialAttackType == game::SpecialAttacks::SpecialAttackType::Moving)
            return;
    if (!anim || IsInState({"mixamo_com_run"})) return;
    ResetAllTriggers();
    Tell(&CombatActorBase::PlayAnimation, {"Run"}, Target::All.LatestOnly());
}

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
    const bool moves = value && !freezed;
    if (anim && anim->Enabled() != moves) anim->SetEnabled(moves);
    for (const Ref<Animator>& arms : armsAnimators)
        if (arms) arms->SetEnabled(moves);
}

void CombatActorBase::FightCancell() {
    if (typeOfActor == TypeOfActor::Vorlims || DefaultTypeOfActor == TypeOfActor::Vorlims) return;
    if (!anim || !anim->GetBool("inFightLayer")) return;
    ride.fightStateEntries = 0;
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

SuperPowerBase* CombatActorBase::GetSuperPowerByType(SuperPowerAttackType type) const {
    if (CurrentBehaviorType() == ActorBehaviorType::Angel) return nullptr;  // angels only hug
    for (const auto& power : superPowers)
        if (power && power->attackType == type && power->isAble) return power.Get();
    return nullptr;
}

}  // namespace game
