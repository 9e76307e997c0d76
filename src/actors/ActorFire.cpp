#include "actors/ActorFire.h"

#include <algorithm>
#include <utility>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/behaviour/OnFireActorBehaviour.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/World.h"
#include "weapons/Alchemy.h"
#include "world/Steam.h"

namespace game {

static constexpr float BurnInterval = 0.5f;  // seconds between two damages
static constexpr float BurnPointDamage = 10;

Component& ActorFire::FlammableThing() { return _actor; }
Flammable::Flames ActorFire::GetFlames() { return {_actor.fireFx, _actor.steamFx}; }

bool ActorFire::CatchesFire() {
    if (!_actor.burnable || _actor.freezed || _actor.dead) return false;
    // Some Vorlims have a form that fire turns them into.
    if (_actor.typeOfActor == TypeOfActor::Vorlims) _actor.Transformation(Alchemy::Fire);
    return !_actor.dead;
}

// Makes people run about while they burn, unless they have a target or somebody rides them.
void ActorFire::OnFireBegins() {
    auto* machine = _actor.mind.Machine();
    auto* panic = machine ? machine->GetState<OnFireActorBehaviour>() : nullptr;
    if (!panic || machine->ActiveState() == panic || !_actor.Ragdoll()) return;
    if (_actor.currentTarget || _actor.posses) return;
    if (_actor.mind.IsInterrupted() || !DecidesFor(_actor.gameObject)) return;
    interrupted = machine->ActiveState();
    machine->Enter(*panic);
}
bool ActorFire::BurnsOn() const { return burned && !_actor.freezed && !_actor.dead; }

void ActorFire::SufferFire() {
    PlayBurningAnimation();
    Hurt(BurnPointDamage);
}

// Every device runs this fire, so only the host's damage counts.
void ActorFire::Hurt(float damage) {
    if (_actor.burnable && _actor.health) _actor.health->TakeHit({.amount = damage, .countedBy = Hit::Device::Host});
}

void ActorFire::OnFirePutOut() {
    _actor.SetIdle(false);
    auto* machine = _actor.mind.Machine();
    IExtendedState* before = std::exchange(interrupted, nullptr);
    if (before && machine->ActiveState() == machine->GetState<OnFireActorBehaviour>()) machine->Enter(*before);
    // Starts the behaviour of an actor that was activated while it burned.
    if (_actor.isActive && _actor.mind.IsWaiting()) _actor.mind.ActivateSelectedBehavior();
}

void ActorFire::SetOnFire(float duration, float damage) {
    if (!_actor.burnable || _actor.freezed || _actor.dead) return;
    burned = true;
    EnableFireEffect();
    PlayBurningAnimation();
    burning.Stop();
    burning = _actor.StartRoutine(BurningCoroutine(duration, damage));
}

Routine ActorFire::BurningCoroutine(float duration, float damage) {
    // Many short waits may add up to slightly less than the duration.
    const double end = Time().RealNow() + duration - 0.01;
    while (burned && !_actor.freezed && !_actor.dead) {
        PlayBurningAnimation();
        Hurt(damage);
        co_await RealSeconds(BurnInterval);
        if (Time().RealNow() < end) continue;
        ShowSteamFX();
        burned = false;
        if (!_actor.dead && !_actor.freezed) _actor.SetIdle(true);
        co_return;
    }
    DisableFireEffect();
}

void ActorFire::PlayBurningAnimation() {
    const auto& fire = _actor.fireFx;
    if (!_actor.burnable || !_actor.anim || !fire || !fire->ActiveSelf() || _actor.posses) return;
    if (!_actor.IsInState({"GetUpFromBack", "GetUpFromBelly", "Agony", "OnFire"})) _actor.SetAnimatorTrigger("Agony");
}

void ActorFire::Smother() {
    DisableFireEffect();
    if (!std::exchange(burned, false)) return;
    burnHp = Touches;
    // Players who join later hear of the fire, but not always of what has ended it.
    if (IsShared(_actor.gameObject) && MovesHere(_actor.gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::SyncFire, &_actor, {false},
                                                         Target::Others.LatestOnly());
}

void ActorFire::ShowSteamFX() {
    if (_actor.fireFx && _actor.fireFx->ActiveSelf()) TurnToSteam(*_actor.fireFx, _actor.steamFx);
}

void ActorFire::SetOnFireDead() {
    if (_actor.burnable && !_actor.freezed) EnableFireEffect();
}

void ActorFire::StopFireDeadDelayed() {
    if (!_actor.burnable) return;
    deadFire.Stop();
    deadFire = _actor.StartRoutine(StopFireOnDeadDelayedCoroutine());
}

Routine ActorFire::StopFireOnDeadDelayedCoroutine() {
    if (BurnsOn()) co_return;
    co_await Seconds(4);
    ShowSteamFX();
}

void ActorFire::EnableFireEffect() {
    if (_actor.fireFx) _actor.fireFx->SetActive(true);
}

void ActorFire::DisableFireEffect() {
    if (_actor.fireFx) _actor.fireFx->SetActive(false);
}

}  // namespace game
