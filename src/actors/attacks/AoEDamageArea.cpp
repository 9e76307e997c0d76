#include "actors/attacks/AoEDamageArea.h"

#include <algorithm>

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
    const Hit hit = HitOf(_damage, "AoEDamageArea");
    const float radius = _radius * (carrier ? carrier->transform.LocalScale().x : 1);
    for (CombatActorHealth* health : ActorsAround(transform, radius)) {
        if (!health->actor || health->actor == _sourceActor) continue;
        health->TakeHit(hit);
        if (_usePush) KnockAway(*health, transform.Position(), _pushForce);
    }
    if (_sourceActor && _sourceActor->CurrentBehaviorType() == ActorBehaviorType::GangMember) return;  // a follower
    std::vector<PlayerBody*> players;
    const uint32_t playerLayers = Layer::Mask(Layer::Character, Layer::Local);
    for (const Collider* each : Physics().OverlapSphere(transform.Position(), radius, playerLayers, Triggers::Ignore))
        if (auto* player = PlayerBody::Above(*each); player && !std::ranges::count(players, player)) {
            players.push_back(player);
            player->TakeHit(hit);
        }
}

}  // namespace game::SpecialAttacks
