#include "modes/arena/KillOrDieController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/SpawnActor.h"
#include "catalogue/GameObjectManager.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/KillOrDieUI.h"
#include "online/play/BattlePlaces.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"

namespace game {

MethodTable KillOrDieController::Methods() {
    using Mode = KillOrDieController;
    return Match::Methods().With({{"SetLastHp", &Mode::SetLastHp, Caller::OwnerOrHost},
                                  {"SetCountdown", &Mode::SetCountdown, Caller::OwnerOrHost},
                                  {"AddBossNumber", &Mode::AddBossNumber, Caller::OwnerOrHost}});
}

void KillOrDieController::Start() {
    if (auto* registry = GameObjectManager::Instance()) registry->SetCurrentGoWithWait(GameObjectType::SofaGreen);
    if (const auto ui = KillOrDieUI::Instance()) companions.emplace_back(ViewOf(ui->gameObject));
}

float KillOrDieController::StrengthOf(GameObjectType type) const {
    const auto found = std::ranges::find(SonicsHps, type, &std::pair<GameObjectType, float>::first);
    return found == SonicsHps.end() ? 0 : found->second;
}

void KillOrDieController::SetStrength(CombatActorHealth& boss, GameObjectType type) const {
    const float strength = StrengthOf(type);
    if (strength <= 0) return;
    boss.maxHP = strength;
    boss.currentHp = CurrentBossHp > 0 ? std::min(CurrentBossHp, boss.maxHP) : boss.maxHP;
}

void KillOrDieController::SetLastHp(float value) {
    if (std::isfinite(value)) CurrentBossHp = value;
}

// --- From one boss to the next ---

void KillOrDieController::Restart() {
    if (!DecidesHere() || Is(Phase::Countdown)) return;
    toldSecond = -1;
    Enter(Phase::Countdown, waitBeforeSpawnBoss + 1);
    View().Call(&KillOrDieController::SetCountdown, Target::All.LatestOnly(), true);
    if (const auto ui = KillOrDieUI::Instance()) ui->Tell(&KillOrDieUI::SwitchUi, true);
}

// Shows each number of the countdown for a second, including 0.
void KillOrDieController::TellCountdown() {
    const int second = std::max(int(std::ceil(TimeLeft())) - 1, 0);
    const auto ui = KillOrDieUI::Instance();
    if (std::exchange(toldSecond, second) != second && ui) ui->Tell(&KillOrDieUI::UpdateTimer, second);
}

void KillOrDieController::Decide() {
    if (Is(Phase::Countdown)) return TellCountdown();
    constexpr double longestWay = 5;  // seconds until an ordered boss must have appeared
    CombatActorBase* boss = currentActor.Get();
    if (boss && !boss->dead && boss->health) {
        bossSeen = Time().Now();
        LookAfterBoss(*boss);
    } else if (Is(Phase::Waiting) || Time().Now() > bossSeen + longestWay) {
        Restart();
    }
}

// Starts the countdown anew when another device has taken over the match.
void KillOrDieController::OnTakenOver() {
    bossSeen = Time().Now();
    if (!Is(Phase::Countdown)) return;
    Enter(Phase::Waiting);
    Restart();
}

void KillOrDieController::OnActorDied(CombatActorBase& actor) {
    if (currentActor != &actor || !DecidesHere()) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::DestroyMeDelay, &actor, {3.0f},
                                                     Target::All.LatestOnly());
    Restart();
}

// --- The boss ---

// Never picks the last area of the list.
Vector3 KillOrDieController::GetRandomPos() const {
    const auto places = TarnwickOnline::BattlePlaces::Instance();
    if (places && !places->bosses.empty())
        return places->bosses[size_t(Random().Range(0, std::max(int(places->bosses.size()) - 1, 1)))]->GetPoint();
    const auto map = TarnwickOnline::Map::Instance();
    return map && map->Spawner ? map->Spawner->GetPoint() : Vector3();
}

void KillOrDieController::SpawnBoss() {
    if (!Realtime().InRoom()) return;  // the local player has just left the room
    bossSeen = Time().Now();
    Enter(Phase::Fight);
    View().Call(&KillOrDieController::SetCountdown, Target::All.LatestOnly(), false);
    if (const auto ui = KillOrDieUI::Instance()) ui->Tell(&KillOrDieUI::SwitchUi, false);
    const auto& [type, strength] = SonicsHps[size_t(boosNumber) % SonicsHps.size()];
    bringer = Realtime().Me().Number();
    View().Call(&KillOrDieController::AddBossNumber, Target::All.Buffered());
    View().Call(&KillOrDieController::SetLastHp, Target::All.LatestOnly(), strength);
    StartRoutine(BringBoss(type, strength));
}

Routine KillOrDieController::BringBoss(GameObjectType type, float strength) {
    CombatActorBase* boss = co_await SpawnActor(type, GetRandomPos(), {}, true);
    if (!boss) co_return;
    // Another device runs the match by now and has ordered its own boss.
    if (!DecidesHere() || !Is(Phase::Fight)) {
        Realtime().DestroyForAll(ViewOf(boss->gameObject)->gameObject);
        co_return;
    }
    MeetBoss(*boss);
    if (boss->health)
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorHealth::SetMaxHp, boss->health.Get(), {strength},
                                                         Target::All.LatestOnly());
}

// Ignores the map's own actors and those that other players brought: only actors from the device that spawned the boss
// count.
void KillOrDieController::MeetBoss(CombatActorBase& actor) {
    const NetworkView* view = ViewOf(actor.gameObject);
    if (!view || view->Creator() != bringer || StrengthOf(actor.gameObjectType) <= 0) return;
    if (currentActor == &actor || actor.dead) return;
    currentActor = actor;
    std::erase_if(companions, [](const auto& each) { return !each; });
    companions.emplace_back(ViewOf(actor.gameObject));
    if (const auto ui = KillOrDieUI::Instance()) ui->SetHealthbar(actor.health.Get());
}

void KillOrDieController::OnActorAppeared(CombatActorBase& actor) { MeetBoss(actor); }

// Looks for the boss again: it may have appeared before this device knew which player's device spawned it.
void KillOrDieController::OnCounted() {
    for (CombatActorBase* actor : FindComponents<CombatActorBase>()) MeetBoss(*actor);
}

void KillOrDieController::LookAfterBoss(CombatActorBase& boss) {
    // Repeated every frame until the boss can be activated. LatestOnly makes the room keep one such call instead of
    // all.
    if (!boss.isActive)
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate, &boss, {},
                                                         Target::All.LatestOnly());
    if (boss.health->currentHp != CurrentBossHp)
        View().Call(&KillOrDieController::SetLastHp, Target::All.LatestOnly(), boss.health->currentHp);
}

}  // namespace game
