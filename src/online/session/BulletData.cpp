#include "online/session/BulletData.h"

#include "engine/base/RandomSource.h"
#include "online/session/DamageData.h"

namespace game::TarnwickOnline {

BulletData::BulletData(const DamageData& hit)
    : Damage(float(hit.Damage)), Position(hit.Direction), WeaponID(hit.GunID), ActorViewID(hit.ActorViewID) {}

BulletData& BulletData::SetInaccuracity(float spreadBase, float maxSpread) {
    const float side = Random().Range(-maxSpread, maxSpread), height = Random().Range(-maxSpread, maxSpread);
    Inaccuracity = {side * spreadBase, height * spreadBase, 1};
    return *this;
}

}  // namespace game::TarnwickOnline
