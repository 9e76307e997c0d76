// The player rides the actor: his movement input steers it, his fire button makes it strike.

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/RoomRules.h"
#include "actors/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/CharacterHealth.h"
#include "player/ShootButton.h"

namespace game {

void CombatActorBase::Posses() {
    if (interactableGravyObject && interactableGravyObject->GORigidbody) {
        interactableGravyObject->GORigidbody->SetKinematic(false);
        interactableGravyObject->GORigidbody->SetUsesGravity(true);
    }
    posses = true;
    SetAnimatorEnabled(true);
    if (!ch) ch = GetComponentInChildren<CharacterHealth>();
    if (ch && health) ch->maxHealth = health->maxHP;
    StartRoutine(hpWait());
    if (!characterController) characterController = GetComponent<CharacterController>();
    if (characterController) characterController->SetEnabled(false);
    SetAnimatorTrigger("loco");
    ShootButton::OnAction->Add(*this, &CombatActorBase::AttackButton);
    isFighting = false;
    EnterDefaultActorBehaviour();
}

Routine CombatActorBase::hpWait() {
    co_await Seconds(0.1f);
    if (ch && health) ch->health = health->currentHp;
}

void CombatActorBase::PlayerExit() {
    posses = false;
    isFighting = false;
    SetIdle(false);
    StopAnsweringFireButton();
    if (interactableGravyObject) {
        interactableGravyObject->SetEnabled(true);
        interactableGravyObject->SetRbKinematic(true);
        if (const auto& body = interactableGravyObject->GORigidbody) {
            body->SetDrag(0);
            body->SetUsesGravity(true);
        }
    }
    if (!isActive) EnterWaitingActivation();
}

void CombatActorBase::StopAnsweringFireButton() {
    ShootButton::OnAction->Remove(*this, &CombatActorBase::AttackButton);
}

void CombatActorBase::AttackButton(FireButtonPressedState state) {
    if (state == FireButtonPressedState::Cancel) return;
    CustomGameplayTools::InvokeActionForAllGameTypes("AttackButtonSync", this, {}, Target::All);
}

void CombatActorBase::AttackButtonSync() {
    const bool strikesByAnimation = DefaultTypeOfActor != TypeOfActor::Vorlims && !weaoponsController;
    if (strikesByAnimation && anim && !anim->GetBool("inFightLayer") && moveVector == Vector3::Zero) {
        SetAnimatorTrigger("Fight");
        ActorAnimator->SetBool("inFightLayer", true);
        return;
    }
    if (ReloadingInstantAttack) return;
    _punchAttackButtonClicked = true;
    Punch();
    ReloadingInstantAttack = true;
    _instantAttackStartReloadTime = float(Time().RealNow());
}

void CombatActorBase::Punch() {
    if (!_punchAttackButtonClicked) return;
    _punchAttackButtonClicked = false;
    isActive = true;
    for (const auto& power : superPowers) {
        if (!power || !power->isAble) continue;
        if (!power->HasTargetsToAttack()) break;
        return power->SwitchActive(true, currentTarget.Get());
    }
    std::vector<CombatActorHealth*> hurt;
    for (Collider* collider :
         Physics().OverlapSphere(transform.Position(), currentHeight * 1.5f,
                                 Layer::Mask(Layer::Enemy, Layer::GravyGunObject), Triggers::Ignore)) {
        auto* foe = collider->GetComponent<CombatActorHealth>();
        const Vector3 way = collider->transform.Position() - transform.Position();
        if (!foe || collider->transform.IsChildOf(transform) || Vector3::Angle(transform.Forward(), way) > 90 ||
            std::find(hurt.begin(), hurt.end(), foe) != hurt.end())
            continue;
        hurt.push_back(foe);
        foe->TakeDamage(damage, true);
        if (foe->currentHp <= 0) OnKill();
    }
}

void CombatActorBase::Jump() {
    if (!isGrounded) return;
    isJump = true;
    if (interactableGravyObject)
        interactableGravyObject->AddForceToRigidbody(Vector3::Up * 10, ForceMode::VelocityChange);
}

void CombatActorBase::CheckGrounded() { isGrounded = IsGrounded(); }

bool CombatActorBase::IsGrounded() const {
    const Vector3 start = transform.Position() + Vector3::Up;
    for (Vector3 side : {transform.Forward(), transform.Right(), -transform.Forward(), -transform.Right()})
        if (Physics().Linecast(start, start + side * widthGroundCheck + Vector3::Down * heightGroundCheck,
                               Layer::Mask(Layer::Default)))
            return true;
    return false;
}

}  // namespace game
