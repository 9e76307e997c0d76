#include "weapons/forms/GodzillaScreamAttack.h"

#include <algorithm>

#include "actors/AreaBlow.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/Coroutine.h"

namespace game {

void GodzillaScreamAttack::OnEnable() {
    TakeButton(0, true);
    if (_fxCamera) _fxCamera->SetActive(true);
}

void GodzillaScreamAttack::OnDisable() {
    awaitsPush = false;
    if (_fxCamera) _fxCamera->SetActive(false);
}

void GodzillaScreamAttack::Shoot() {
    if (awaitsPush) return;  // in slow motion: a new scream would stop the last one before it pushes anybody
    awaitsPush = true;
    if (_screamSound) _screamSound->PlayOneShot(_screamSound->clip);
    if (_fx) {
        _fx->gameObject.SetActive(true);
        _fx->Play();
    }
    StopRoutine(_pushDelayed);
    _pushDelayed = StartRoutine(PushDelayed());
}

Routine GodzillaScreamAttack::PushDelayed() {
    pushed.clear();
    for (const int wait : {1, 1, 2}) {
        co_await Seconds(_pushDelay * float(wait));
        awaitsPush = false;
        PushBotsBack();
    }
}

void GodzillaScreamAttack::PushBotsBack() {
    const auto* screamer = GetComponentInParent<CombatActorBase>(true);
    const float radius = _radius * (screamer ? screamer->transform.LocalScale().x : 1);
    for (CombatActorHealth* actor : ActorsAround(transform, radius)) {
        if (std::ranges::count(pushed, actor) > 0) continue;
        pushed.emplace_back(actor);
        if (!screamer || actor->actor != screamer) KnockAway(*actor, transform.Position(), _pushForce);
    }
}

}  // namespace game
