#include "actors/attacks/WatermelonSpecialAttack.h"

#include <algorithm>

#include "actors/ActorGun.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/attacks/SpecialEffect.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/PlayerBody.h"

namespace game {

void WatermelonSpecialAttack::StartAttack(Transform* target) {
    if (!target || HasObstacles(*target)) return;
    SpawningEffectAttack::StartAttack(target);
    if (!_spawnedEffect) return;
    Transform& hand = _spawnPoint ? *_spawnPoint : transform;
    const Pose place{hand.Position(), {}};
    GameObject& fruit = Instantiate(*_spawnedEffect, &hand, &place);
    if (_sourceCombatActor) fruit.SetLayer(ShotLayerOf(*_sourceCombatActor));
    fruit.SetActive(true);
    _watermelon = fruit.GetComponentInChildren<SpecialAttacks::SpecialEffect>(true);
}

bool WatermelonSpecialAttack::HasObstacles(const Transform& target) const {
    const Vector3 from = transform.Position();
    const Vector3 way = target.Position().WithY(from.y + 0.5f) - from;
    return std::ranges::any_of(
        Physics().RaycastAll({from, way.Normalized()}, way.Length(), AllLayers, Triggers::Ignore),
        [](const RaycastHit& hit) {
            return !hit.collider->GetComponentInParent<CombatActorBase>() && !PlayerBody::Above(*hit.collider);
        });
}

void WatermelonSpecialAttack::SpawnEffect() {
    if (_watermelon) _watermelon->Initialize(_sourceCombatActor.Get(), _target.Get());
    _watermelon = {};
}

// Removes a fruit that was not thrown.
void WatermelonSpecialAttack::FinishAttack() {
    SpawningEffectAttack::FinishAttack();
    if (_watermelon) Destroy(_watermelon->gameObject);
}

static const MoveMaker fruitThrow("WatermelonSpecialAttack", [](const MoveSite& site) {
    auto& attack = site.AddAttack<WatermelonSpecialAttack>();
    site.SetUpSpawning(attack);
    attack.CanBeInterrupted = true;  // a fight hand to hand interrupts the throw
    attack._spawnedEffect = site.Fruit();
    attack._spawnPoint = site.PointAt(site.row.at.empty() ? "hand" : site.row.at);
});

}  // namespace game
