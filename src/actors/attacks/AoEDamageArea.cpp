#include "actors/attacks/AoEDamageArea.h"

#include "actors/AreaBlow.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/PlayerBody.h"

namespace game::SpecialAttacks {

void AoEDamageArea::Start() {
    _startTime = Time().RealNow();
    if (_singleAttackOnStart) StartRoutine(DamageOnce());
}

Routine AoEDamageArea::DamageOnce() {
    if (_attackDelay > 0) co_await RealSeconds(_attackDelay);
    DoAreaDamage();
}

void AoEDamageArea::Update() {
    const double now = Time().RealNow();
    if (_duration != 0 && now - _startTime >= _duration) return Destroy(gameObject);
    if (!_damageOverTime || now - _lastDamageTime < _damageInterval) return;
    _lastDamageTime = now;
    DoAreaDamage();
}

void AoEDamageArea::DoAreaDamage() {
    const auto* carrier = GetComponentInParent<CombatActorBase>();
    const float radius = _radius * (carrier ? carrier->transform.LocalScale().x : 1);
    for (CombatActorHealth* health : ActorsAround(transform, radius)) {
        if (!health->actor || health->actor == _sourceActor) continue;
        health->TakeDamage(_damage, true);
        if (_usePush) KnockAway(*health, transform.Position(), _pushForce);
    }
    for (const Collider* each :
         Physics().OverlapSphere(transform.Position(), radius, Layer::Mask(Layer::Character), Triggers::Ignore)) {
        auto* player = PlayerBody::Above(*each);
        if (!player) continue;
        Hit hit;
        hit.amount = _damage;
        hit.from = "AoEDamageArea";
        hit.by = this;
        player->TakeHit(hit);
        break;
    }
}

}  // namespace game::SpecialAttacks
