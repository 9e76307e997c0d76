#include "actors/powers/MultipleLasersSuperPower.h"

#include <algorithm>
#include <cmath>

#include "actors/ActorBeams.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/Moves.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineRenderer.h"
#include "player/LocalPlayer.h"
#include "player/PlayerBody.h"
#include "services/AdsManager.h"
#include "world/MapBarrier.h"

namespace game {

void MultipleLasersSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return DeactivateLaser();
    _attackTimeStart = Time().RealNow();
    isAble = false;
    PlayPose();
}

void MultipleLasersSuperPower::ShowSwitched(bool on) {
    if (!on) return;
    _currentAttackDelay = attacksDelayTime;  // makes the next update look for a target at once
    _laserTarget = _lasers.empty() ? transform.Position() : _lasers[0].laserStart->Position();
}

bool MultipleLasersSuperPower::HasTargetsToAttack() {
    const Vector3 center = (CombatActor ? CombatActor->transform : transform).Position();
    return std::ranges::any_of(Reached(center, _attackRadius),
                               [this](const Collider* each) { return CanMakeDamage(each->transform); });
}

void MultipleLasersSuperPower::Update() {
    if (_attackSound && _attackSound->gameObject.ActiveSelf() != active) _attackSound->gameObject.SetActive(active);
    if (!active) return _currentTargetTransform ? DeactivateLaser() : void();
    if (DecidesFor(gameObject) && Time().RealNow() - _attackTimeStart >= attackTime) return Finish();
    CombatTick();
}

// Devices that don't control the actor also look for the target and draw the beams, but do no damage.
void MultipleLasersSuperPower::CombatTick() {
    if (AdsManager::IsTransformOwnedByAdWatchingPlayer(_currentTargetTransform.Get())) DeactivateLaser();
    if (_currentTargetTransform) {
        Transform& body = CombatActor ? CombatActor->transform : transform;
        if (DecidesFor(gameObject)) body.LookAt(_currentTargetTransform->Position().WithY(body.Position().y));
        UpdateLaserPosition();
    }
    _currentAttackDelay += Time().Delta();
    if (_currentAttackDelay < attacksDelayTime) return;
    _currentAttackDelay = 0;
    if (CombatActor && CombatActor->interactableGravyObject && CombatActor->interactableGravyObject->holded) return;
    _currentTargetTransform = FindTarget();
    if (!_currentTargetTransform) return Finish();
    if (_previousTarget != _currentTargetTransform)
        _aimOffsetFromTargetPos = GetTargetCenterPos() - _currentTargetTransform->Position();
    _previousTarget = _currentTargetTransform;
    AttackCurrentTarget();
}

Transform* MultipleLasersSuperPower::FindTarget() const {
    Transform* nearest = nullptr;
    float least = INFINITY;
    for (const Collider* each : Reached(transform.Position(), _attackRadius)) {
        if (each->transform.IsChildOf(CombatActor ? CombatActor->transform : transform)) continue;
        Transform* victim = nullptr;
        if (auto* actor = each->GetComponentInParent<CombatActorBase>()) {
            if (IsFoe(*actor) && !actor->dead && actor->isActive) victim = &actor->transform;
        } else if (auto* player = PlayerBody::Above(*each)) {
            const NetworkView *runs = ViewOf(gameObject), *his = ViewOf(player->TargetTransform().gameObject);
            // The beams spare the player whose device controls the actor. He is the same on every device.
            const bool own = runs && his && runs->Controller() == his->Controller();
            if (HurtsPlayers() && player->IsAlive() && !player->IsAway() && !own) victim = &player->TargetTransform();
        }
        const float distance = victim ? (victim->Position() - transform.Position()).SqrLength() : INFINITY;
        if (distance >= least) continue;
        least = distance;
        nearest = victim;
    }
    return nearest;
}

Vector3 MultipleLasersSuperPower::GetTargetCenterPos() const {
    if (!_currentTargetTransform) return {};
    const auto* actor = _currentTargetTransform->GetComponent<CombatActorBase>();
    if (!actor) return _currentTargetTransform->Position() + Vector3::Up * 1.5f;
    if (actor->typeOfActor == TypeOfActor::Vorlims && actor->meshRenderer)
        return actor->meshRenderer->transform.Position();
    return actor->ropePoint ? actor->ropePoint->Position() : actor->transform.Position();
}

void MultipleLasersSuperPower::EnableLaser() {
    for (const LaserStruct& beam : _lasers) beam.laser->gameObject.SetActive(true);
    UpdateLaserPosition();
}

void MultipleLasersSuperPower::DeactivateLaser() {
    _currentTargetTransform = _previousTarget = {};
    for (const LaserStruct& beam : _lasers) {
        beam.laser->gameObject.SetActive(false);
        beam.hitEffect->gameObject.SetActive(false);
    }
}

void MultipleLasersSuperPower::UpdateLaserPosition() {
    const Vector3 aim = _currentTargetTransform->Position() + _aimOffsetFromTargetPos;
    for (const LaserStruct& beam : _lasers) {
        _laserTarget = Vector3::MoveTowards(_laserTarget, aim, Time().Delta() * _laserMoveSpeed);
        ActorBeams::Place(beam, _laserTarget);
    }
}

void MultipleLasersSuperPower::AttackCurrentTarget() {
    EnableLaser();
    const Vector3 place = (CombatActor ? CombatActor->transform : transform).Position();
    if (Vector3::Distance(place, _currentTargetTransform->Position()) > _attackRadius) return Finish();
    for (const LaserStruct& beam : _lasers) {
        const Vector3 start = beam.laserStart->Position();
        const bool hits = Physics().Linecast(start, _laserTarget, AllLayers) && !FindWall(start, _laserTarget);
        beam.laser->gameObject.SetActive(hits);
        beam.hitEffect->gameObject.SetActive(hits);
        if (hits && _currentTargetTransform && DecidesFor(gameObject)) DealDamage();
    }
}

void MultipleLasersSuperPower::DealDamage() {
    auto* actor = _currentTargetTransform->GetComponent<CombatActorHealth>();
    auto* player = actor ? nullptr : PlayerBody::Above(*_currentTargetTransform);
    if (actor ? actor->currentHp <= 0 : player && !player->IsAlive()) {
        _currentTargetTransform = {};
        return;
    }
    const Hit hit{.amount = damage, .countsForPlayer = false, .from = "SkinSuperPower", .by = *this};
    if (actor) actor->TakeHit(hit);
    if (player) player->TakeHit(hit);
}

void MultipleLasersSuperPower::Finish() {
    DeactivateLaser();
    EndAttack();
}

static const MoveMaker manyBeams("MultipleLasersSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<MultipleLasersSuperPower>();
    if (site.row.reach > 0) power._attackRadius = site.row.reach * site.size;
    const int count = std::max(site.row.count, 2);
    for (int i = 0; i < count; ++i) {
        Transform& from = site.PointAt(site.row.at);
        from.SetPosition(from.Position() + Vector3::Right * (0.24f * site.size * (float(i) - float(count - 1) / 2)));
        power._lasers.push_back(site.Beam(from));
    }
    power._attackSound = site.Sound(site.row.sound.empty() ? "electric" : site.row.sound, true);
    power._attackSound->gameObject.SetActive(false);
});

}  // namespace game
