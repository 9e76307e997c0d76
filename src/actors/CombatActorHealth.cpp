#include "actors/CombatActorHealth.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/IMortal.h"
#include "actors/SkillEditor.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "modes/arena/KillOrDieController.h"
#include "online/session/Allowance.h"
#include "online/session/DamageData.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/ShotsOfPlayers.h"
#include "player/CharacterHealth.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "scene/PauseManager.h"
#include "weapons/IFreezedShards.h"
#include "weapons/MuzzleFlash.h"
#include "world/Bomb.h"

namespace game {

// Damage that kills, however many hit points a device counts. Other devices hear of some hits earlier or later than the
// host, which therefore tells them of a deadly one by this much damage.
static constexpr float deadly = 1e6f;

// Any player may hurt an actor, but not heal it. The host alone decides how strong a boss is.
MethodTable CombatActorHealth::Methods() {
    return Component::Methods().With(
        {{"SyncDamage", &CombatActorHealth::SyncDamage, Caller::Anybody},
         {"RequestDamageFromClient", &CombatActorHealth::RequestDamageFromClient, Caller::Anybody},
         {"SetMaxHp", &CombatActorHealth::SetMaxHp, Caller::Host},
         {"CountKill", &CombatActorHealth::CountKill, Caller::Host}});
}

void CombatActorHealth::Wake() {
    actor = GetComponent<CombatActorBase>();
    mortal = GetComponent<IMortal>();
}

void CombatActorHealth::Start() { StartRoutine(StartUp()); }

Routine CombatActorHealth::StartUp() {
    if (actor && !toldOfStrength)
        if (const int strength = SkillEditor::GetSkillsByType(actor->gameObjectType).hp; strength > 0)
            maxHP = float(strength);
    started = true;
    // If `currentHp` is above 0, the room has sent the hit points already.
    if (currentHp <= 0 && !(actor && actor->dead)) currentHp = maxHP;
    if (const auto bosses = KillOrDieController::Instance(); bosses && actor)
        bosses->SetStrength(*this, actor->gameObjectType);
    if (const float early = std::exchange(earlyWounds, 0.0f); early > 0) SyncDamage(early);
    co_await Seconds(3);
    block = false;
}

bool CombatActorHealth::IsHitAt(const GameObject& part) const {
    return &part == &gameObject || part.Layer() == Layer::Ragdoll;
}

// Whether a kill counts for a player. Kills by an actor count for its rider only. A bomb that sticks to an actor does
// not belong to that actor.
static bool CountsForPlayer(const Hit& hit) {
    const bool isBomb = hit.by && hit.by->GetComponent<Bomb>();
    const auto* striker = hit.by && !isBomb ? hit.by->GetComponentInParent<CombatActorBase>(true) : nullptr;
    return striker ? striker->posses : hit.countsForPlayer;
}

// In a room each device counts the hits of its own player and of the player's things.
static bool IsByOwnPlayer(const Hit& hit) {
    const NetworkView* view = hit.by && CountsForPlayer(hit) ? ViewOf(hit.by->gameObject) : nullptr;
    return view && view->Owner() == Realtime().Me().Number();
}

// Whether the actor is dead and not yet at rest. In a room, a friend's device may tell of the deadly damage of a blast
// before the blast itself reaches the actor here.
bool CombatActorHealth::IsFalling() const {
    const QelRagdoll* ragdoll = actor ? actor->Ragdoll() : nullptr;
    return ragdoll && ragdoll->root && !ragdoll->root->IsSleeping();
}

void CombatActorHealth::TakeHit(const Hit& hit) {
    if (actor && !hit.blast && TarnwickOnline::IsTeamMate(hit.by.Get(), *actor)) return;  // bombs and fire spare nobody
    if (hit.blast && actor && actor->manikin) return;    // a dummy isn't moved by a blast
    if (currentHp <= 0 && !(actor && actor->freezed)) {  // dead actors take no hits, unless they are frozen
        if (hit.blast && !hit.CountsHere(gameObject) && IsFalling()) FlyOff(*hit.blast);
        return;
    }
    if (actor && currentHp <= hit.amount) hit.CreditKill(actor->Team);
    if (hit.CountsHere(gameObject)) {
        if (Realtime().InRoom() && hit.by) {
            lastStriker = Realtime().Me().Number();
            struckByOwnPlayer = IsByOwnPlayer(hit);
            lastStruck = Time().RealNow();
        }
        Suffer(hit);
    }
    if (hit.flinch && currentHp > 0) PlayHitReaction();
    if (hit.blast && actor) FlyOff(*hit.blast);
}

// Subtracts the hit points or, on a guest's device, asks the host to do so.
void CombatActorHealth::Suffer(const Hit& hit) {
    const float damage = std::min(hit.amount, deadly);  // calls refuse an infinite one
    if (actor && !actor->freezed && std::isinf(hit.amount)) {
        if (IsShared(gameObject))
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::ToolGunDie, actor.Get(), {},
                                                             Target::All);
        else
            actor->Die(true, false, true);
        CountKill();
    } else if (DecidesForRoom()) {
        TakeDamage(damage, CountsForPlayer(hit) && !Realtime().InRoom());
    } else {
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorHealth::RequestDamageFromClient, this, {damage},
                                                         Target::Host);
    }
}

void CombatActorHealth::FlyOff(Shockwave& blast) {
    if (blast.force == 0) return;
    const QelRagdoll* ragdoll = actor->Ragdoll();
    if (!ragdoll) {
        // A dead body without a ragdoll stays where it is and tips over.
        if (auto* body = actor->dead ? nullptr : GetComponent<Body>()) blast.Throw(*body);
        return;
    }
    actor->interactableGravyObject->ActivatRagdollFromBomb();
    if (ragdoll->IsRagdolled())
        for (const Ref<Body>& limb : ragdoll->rigidBodies)
            if (limb) blast.Throw(*limb);
}

void CombatActorHealth::TakeDamage(float damage, bool fromPlayer) {
    const float before = currentHp;
    if (DecidesForRoom()) TakeDamageForAllClients(damage);
    if (!fromPlayer || before <= 0 || currentHp > 0) return;
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddKilledEnemy(1);
    std::string line = Name() + " On Died. AddKilledEnemy";
    if (actor) line += ", actor.TypeOfActor: " + std::string(NameOf(actor->typeOfActor));
    LoggerHelper::Log(line);
}

void CombatActorHealth::TakeDamageForAllClients(float damage) {
    const bool kills = (actor && actor->freezed) || (!immortal && currentHp > 0 && currentHp <= damage);
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorHealth::SyncDamage, this,
                                                     {kills && Realtime().InRoom() ? deadly : damage}, Target::All);
}

// Limits how often a device may report hits, since the host tells everybody of each one. The limit is more than a whole
// army needs.
void CombatActorHealth::RequestDamageFromClient(float damage, const CallInfo& info) {
    static Static<Allowance> hits{100.0, 200.0};
    if (!DecidesForRoom() || !hits->Take(info.sender)) return;
    lastStriker = info.sender;
    TakeDamage(damage, false);
}

// Tells the device that struck last that the kill is its player's, as only the host knows the order of the hits. A host
// with an older version of the game tells nobody; then each device counts a kill if it has just struck.
void CombatActorHealth::TellWhoseKillItIs() {
    const Room* room = Realtime().CurrentRoom();
    if (!room) return;
    constexpr auto areTold = TarnwickOnline::PropertiesKeys::KillsAreTold;
    constexpr double justNow = 0.5;  // seconds
    if (!DecidesForRoom()) {
        if (!room->Host().Get<bool>(areTold) && Time().RealNow() < lastStruck + justNow) CountKill();
    } else if (Player* striker = room->Find(lastStriker)) {
        if (striker->IsMe())
            CountKill();
        else if (striker->Get<bool>(areTold))
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorHealth::CountKill, this, {}, Target(*striker));
    }
}

void CombatActorHealth::CountKill() {
    if (std::exchange(struckByOwnPlayer, false)) TarnwickOnline::CountKillOf(actor.Get());
}

void CombatActorHealth::SyncDamage(float damage) {
    if (!(damage >= 0) || !std::isfinite(damage) || (block && ModeRules::Current().FightsBosses())) return;
    const bool mayKill = damage >= deadly || DecidesFor(gameObject) || DecidesForRoom();
    if (!started) {
        if (!mayKill) return;  // Stream tells this device of earlier hits
        if (currentHp <= 0) {
            earlyWounds += damage;
            return;
        }
    }
    const bool lives = currentHp > 0;
    if (actor && actor->freezed && mayKill) Shatter();
    if (actor && actor->manikin) return;
    if (actor && actor->posses && PauseManager::ProtectsPlayer()) return;  // the player would die with the mount
    if (hitFx) hitFx->Emit();
    if (damageSound && !damageSound->IsPlaying() && currentHp > 0) damageSound->PlayOneShot(damageSound->clip);
    if (actor && actor->posses) {
        if (!ch) ch = actor->ch;
        if (ch) ch->TakeDamage(damage, &gameObject);
    }
    if (!immortal) {
        currentHp = float(Math::Round(currentHp - damage, 1));
        if (lives && !mayKill) currentHp = std::max(currentHp, 0.1f);
        OnHealthChanged();
    }
    if (currentHp > 0) return;
    if (lives) TellWhoseKillItIs();
    if (actor && !actor->dead)
        actor->Die(false, false, true);
    else if (mortal)
        mortal->Die();
}

// Breaks a frozen actor to pieces, which the slightest hit does.
void CombatActorHealth::Shatter() {
    LocalPlayer* player = LocalPlayer::Instance();
    const auto* gun = player ? player->TargetTransform().GetComponentInChildren<IFreezedShards>(true) : nullptr;
    if (MuzzleFlash* shards = gun ? gun->GetFreezedShards(actor->freezeType) : nullptr) {
        shards->transform.SetParent(nullptr);
        shards->gameObject.SetActive(true);
        shards->EmitAt(actor->ropePoint ? actor->ropePoint->Position() : actor->transform.Position());
    }
    actor->Die(true, false, true);
    Destroy(actor->gameObject);
}

// Tells other devices how many hit points are left. Who dies or is revived on the device that controls him does so on
// all, if no call has told of it yet. The host keeps its own count.
void CombatActorHealth::Stream(NetworkStream& stream) {
    float left = currentHp, full = started ? maxHP : 0;
    stream.Sync(left);
    stream.Sync(full);
    const bool lives = left > 0, lived = std::exchange(livesElsewhere, lives);
    if (stream.IsWriting()) return;
    if (full > 0 && std::isfinite(full) && !std::exchange(toldOfStrength, true)) TakeStrength(full);
    if (lived != lives && currentHp <= 0 && actor && !actor->LevitationActive) actor->dead = !lives;
    if (lived && !lives && currentHp > 0) {
        block = immortal = false;  // a tornado kills the immortal, too; a boss may be new only here
        SyncDamage(deadly);
    }
    if (lives && !DecidesForRoom() && left <= maxHP && (currentHp > 0 || !lived)) currentHp = left;
}

// Takes over the full hit points that the player who placed the actor has chosen. Its wounds stay the same.
void CombatActorHealth::TakeStrength(float full) {
    if (currentHp > 0) currentHp = std::max(full - (maxHP - currentHp), 0.1f);
    maxHP = full;
}

void CombatActorHealth::SetMaxHp(float hp) {
    if (std::isfinite(hp) && hp > 0) maxHP = hp;
}

void CombatActorHealth::PlayHitReaction() {
    const QelRagdoll* ragdoll = actor ? actor->Ragdoll() : nullptr;
    if (!ragdoll || ragdoll->State() != RagdollState::Animated) return;
    actor->SetAnimatorTrigger("Hit");
    if (Animator* other = mortal ? mortal->HitAnimator() : nullptr) other->SetTrigger("Hit");
}

}  // namespace game
