#include "actors/powers/ConeProjectilesAttack.h"

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "core/LoggerHelper.h"

namespace game {

Vector3 ConeProjectilesAttack::Direction() const {
    return (CombatActor ? CombatActor->transform : transform).Forward();
}

void ConeProjectilesAttack::SpawnProjectile(Vector3 direction) {
    LoggerHelper::Log("[ConeProjectilesAttack] SpawnProjectiles 2");
    for (int i = 0; i < projectileCount; ++i) {
        const float turn = projectileCount > 1 ? coneAngle * (float(i) / float(projectileCount - 1) - 0.5f) : 0;
        const Vector3 way = Quaternion::Euler(0, turn, 0) * direction;
        Throw(Origin() + way * spawnDistance, way);
    }
}

static const MoveMaker fanOfThrows("ConeProjectilesAttack", [](const MoveSite& site) {
    site.AddCone();
    auto& power = site.AddPower<ConeProjectilesAttack>();
    if (site.row.count > 0) power.projectileCount = site.row.count;
    power.spawnDistance = 0.6f * site.size;
    site.AddThrow(power);
});

}  // namespace game
