#include "actors/ActorRide.h"

#include <algorithm>

#include "actors/ActorAnimator.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/ActorsController.h"
#include "actors/AreaBlow.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/powers/SuperPowerBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "weapons/WeaponsController.h"

namespace game {

void ActorRide::Posses() {
    if (_actor.interactableGravyObject && _actor.interactableGravyObject->GORigidbody) {
        _actor.interactableGravyObject->GORigidbody->SetKinematic(false);
        _actor.interactableGravyObject->GORigidbody->SetUsesGravity(true);
    }
    _actor.posses = true;
    _actor.SetAnimatorEnabled(true);
    if (!_actor.ch) _actor.ch = _actor.GetComponentInChildren<CharacterHealth>();
    if (_actor.ch && _actor.health) _actor.ch->maxHealth = _actor.health->maxHP;
    _actor.StartRoutine(hpWait());
    if (!_actor.characterController) _actor.characterController = _actor.GetComponent<CharacterController>();
    if (_actor.characterController) _actor.characterController->SetEnabled(false);
    _actor.SetAnimatorTrigger("loco");
    StopAnsweringFireButton();
    fireButton = ShootButton::OnAction->Add(_actor, [this](FireButtonPressedState state) { AttackButton(state); });
    _actor.isFighting = false;
    _actor.mind.EnterDefaultActorBehaviour();
}

Routine ActorRide::hpWait() {
    co_await Seconds(0.1f);
    if (_actor.ch && _actor.health) _actor.ch->health = _actor.health->currentHp;
}

void ActorRide::PlayerExit() {
    _actor.posses = false;
    _punchAttackButtonClicked = false;
    _actor.FightCancell();
    _actor.isFighting = false;
    _actor.SetIdle(false);
    StopAnsweringFireButton();
    if (auto* object = _actor.interactableGravyObject.Get()) {
        object->SetEnabled(true);
        const auto& body = object->GORigidbody;
        // A mount that jumps or falls still has to land. On a steep slope a wide one has no ground below its middle.
        const bool falls = !_actor.walk.IsGrounded() && (isJump || (body && body->Velocity().y < -3));
        object->SetRbKinematic(_actor.dead || !falls);
        if (body) {
            body->SetDrag(0);
            body->SetUsesGravity(true);
        }
    }
    if (_actor.dead) _actor.MakeMeRagdoll();  // had no effect while the actor was ridden
    if (!_actor.isActive) _actor.mind.EnterWaitingActivation();
}

void ActorRide::StopAnsweringFireButton() { ShootButton::OnAction->Remove(std::exchange(fireButton, 0)); }

// --- Strikes ---

void ActorRide::Tick() {
    if (ReloadingInstantAttack && Time().RealNow() - _instantAttackStartReloadTime >= 0.5)
        ReloadingInstantAttack = false;
}

void ActorRide::AttackButton(FireButtonPressedState state) {
    if (state == FireButtonPressedState::Cancel) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::AttackButtonSync, &_actor, {}, Target::All);
}

void ActorRide::AttackButtonSync() {
    WeaponsController* guns = _actor.weaoponsController.Get();
    const bool strikesByAnimation = _actor.DefaultTypeOfActor != TypeOfActor::Vorlims && !guns;
    if (strikesByAnimation && _actor.anim && !_actor.anim->GetBool("inFightLayer") && moveVector == Vector3::Zero) {
        _punchAttackButtonClicked = true;  // the clip calls Punch when it comes to the blow
        fightStateEntries = 0;
        _actor.SetAnimatorTrigger("Fight");
        _actor.ActorAnimator->SetBool("inFightLayer", true);
        return;
    }
    if (const ViewController* view = ViewController::Instance(); guns && !guns->waitFire && view && _actor.IsMine())
        guns->Fire(view->currentCamera.Get(), view->tankCrosshair ? &view->tankCrosshair->GetTransform() : nullptr,
                   &_actor.transform);
    if (ReloadingInstantAttack) return;
    _punchAttackButtonClicked = true;
    Punch();
}

// Returns the enemy that is closest to the middle of the rider's view, or null.
Transform* ActorRide::FoeInView() const {
    const ViewController* view = _actor.IsMine() ? ViewController::Instance() : nullptr;
    const Transform& eyes = view && view->currentCamera ? view->currentCamera->transform : _actor.transform;
    const auto* list = ActorsController::Instance();
    CombatActorBase* nearest = nullptr;
    float least = 180;  // degrees
    if (list)
        for (const auto& foe : list->CombatActors) {
            if (!foe || foe->dead || foe->freezed || !_actor.targets.IsEnemy(*foe)) continue;
            const float aside = Vector3::Angle(eyes.Forward(), foe->transform.Position() - eyes.Position());
            if (aside < least) nearest = foe.Get(), least = aside;
        }
    return nearest ? &nearest->transform : nullptr;
}

void ActorRide::Punch() {
    if (!_punchAttackButtonClicked || ReloadingInstantAttack) return;
    _punchAttackButtonClicked = false;
    ReloadingInstantAttack = true;
    _instantAttackStartReloadTime = Time().RealNow();
    _actor.isActive = true;
    for (const auto& power : _actor.superPowers) {
        if (!power || !power->isAble) continue;
        if (!power->HasTargetsToAttack()) break;
        _actor.currentTarget = FoeInView();
        return power->SwitchActive(true, _actor.currentTarget.Get());
    }
    for (CombatActorHealth* foe : ActorsAround(_actor.transform, _actor.currentHeight * 1.5f, 90, Layer::Bodies)) {
        foe->TakeHit({.amount = _actor.damage, .by = _actor});
        if (foe->currentHp <= 0) _actor.OnKill();
    }
}

// --- Steps ---

void ActorRide::Steer() {
    auto* object = _actor.interactableGravyObject.Get();
    if (!_actor.posses || _actor.ControlledByTornado() || _actor.dead || _actor.freezed || !object) return;
    if (!_actor.characterController) _actor.characterController = _actor.GetComponent<CharacterController>();
    object->SetEnabled(false);
    _actor.ActorNavMeshAgent->DisableAgent();
    if (!object->GORigidbody) return;
    Body& body = *object->GORigidbody;
    body.SetKinematic(false);
    body.SetFrozenAxes(engine::Freeze::Rotation);
    body.SetUsesGravity(true);
    const auto* controls = UserInputManager::Instance();
    const Vector2 input = controls ? controls->GetControlledMoveInput() : Vector2();
    moveVector = {input.x, 0, input.y};

    const bool isGrounded = _actor.walk.IsGrounded();
    if (moveVector == Vector3::Zero) {
        body.SetDrag(isGrounded && !isJump ? 10000 : 0);
    } else {
        _actor.FightCancell();
        if (_actor.DefaultTypeOfActor != TypeOfActor::Vorlims && _actor.anim &&
            !_actor.anim->CurrentState().Is("Locomotion"))
            _actor.SetAnimatorTrigger("loco");
        const Quaternion view = _actor.horizontalCamera ? _actor.horizontalCamera->Rotation() : Quaternion::Identity;
        _actor.transform.SetRotation(Quaternion::Slerp(
            _actor.transform.Rotation(), Quaternion::LookRotation(view * moveVector), 20 * Time().Delta()));
        body.SetDrag(0);
        if (isGrounded && !isJump)
            body.SetVelocity(_actor.transform.Forward() + view * moveVector.WithY(body.Velocity().y) * 10);
        for (const auto& power : _actor.superPowers)
            if (power && power->active) {
                power->StopAllRoutines();
                power->FinishAttack(power->identificator);
            }
    }
    if (isGrounded && body.Velocity().y <= 0) isJump = false;  // the actor has landed
    if (!isJump) {
        const Vector3 velocity = body.Velocity();
        body.SetVelocity(velocity.WithY(std::clamp(velocity.y, Physics().Gravity().y, 0.0f)));
    }
    _actor.ActorAnimator->SetFloat("Blend", moveVector.Length(), 0.05f, Time().Delta());
}

void ActorRide::Jump() {
    if (!_actor.walk.IsGrounded()) return;
    isJump = true;
    if (_actor.interactableGravyObject)
        _actor.interactableGravyObject->AddForceToRigidbody(Vector3::Up * 10, ForceMode::VelocityChange);
}

void ActorRide::CarryPlayer() {
    if (_actor.inRoom) return;  // in a room the actor walks on every device, but only one player rides it
    if (LocalPlayer* player = LocalPlayer::Instance())
        player->TargetTransform().SetPosition(_actor.transform.Position());
}

}  // namespace game
