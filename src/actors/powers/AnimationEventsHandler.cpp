#include "actors/powers/AnimationEventsHandler.h"

#include "actors/CombatActorBase.h"
#include "actors/powers/SuperPowerBase.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "world/SoundsContainer.h"

namespace game {

MethodTable AnimationEventsHandler::Methods() {
    using Handler = AnimationEventsHandler;
    return Component::Methods().With({{"CastAttack", &Handler::CastAttack},
                                      {"AttackSound", &Handler::AttackSound},
                                      {"Swoosh", &Handler::Swoosh},
                                      {"StepSound", &Handler::StepSound},
                                      {"OnDeathAnimationFinished", &Handler::OnDeathAnimationFinished},
                                      {"OnSpecialAttackTrigger", &Handler::OnSpecialAttackTrigger}});
}

void AnimationEventsHandler::Wake() { actor = GetComponentInParent<CombatActorBase>(true); }

void AnimationEventsHandler::CastAttack() {
    if (!actor) return;
    const auto powers = actor->superPowers;
    LoggerHelper::Log(Format("Anim event CastAttack, superPowers: {0}", int(powers.size())));
    for (const auto& power : powers)
        if (power && power->active) power->OnAnimEventAttack();
}

void AnimationEventsHandler::AttackSound() {
    if (!attackSound) return;
    attackSound->pitch = Random().Range(0.9f, 1.1f);
    attackSound->PlayOneShot(attackSound->clip);
}

void AnimationEventsHandler::Swoosh() {
    if (!swooshFx) return;
    swooshFx->SetActive(false);
    swooshFx->SetActive(true);
}

void AnimationEventsHandler::StepSound() {
    if (!stepsSound) return;
    if (const auto* sounds = stepsSound->GetComponent<SoundsContainer>()) stepsSound->clip = sounds->GetRandomClip();
    stepsSound->PlayOneShot(stepsSound->clip);
}

Routine AnimationEventsHandler::OnDeathAnimationFinished() {
    if (_deathFx) _deathFx->SetActive(true);
    co_await RealSeconds(_deathFx ? 3 : 1);
    auto* own = GetComponent<CombatActorBase>();
    if (!own)
        Destroy(gameObject);
    else if (own->dead)  // the tool gun may have revived the actor
        own->DestroyMe();
}

void AnimationEventsHandler::OnSpecialAttackTrigger() { OnSpecialAttackTriggered(); }

}  // namespace game
