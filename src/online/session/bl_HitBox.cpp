#include "online/session/bl_HitBox.h"

#include "online/session/DamageData.h"
#include "online/session/bl_HitBoxManager.h"

namespace game::TarnwickOnline {

void bl_HitBox::ReceiveDamage(DamageData damageData) {
    damageData.Damage = int(float(damageData.Damage) * DamageMultiplier);
    damageData.isHeadShot = Bone == BodyPart::Head;
    if (hitBoxManager) hitBoxManager->OnHit(damageData, *this);
}

}  // namespace game::TarnwickOnline
