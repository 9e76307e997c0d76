#include "weapons/look/LowerWeapon.h"

#include "weapons/AHashes.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/kit/KitLog.h"
#include "weapons/look/WallAvoidance.h"
#include "weapons/motion/ItemAnimationData.h"

namespace game::Ombrevo::Kestrune {

void LowerWeapon::Lower(const ActionContext& context) {
    if (context.phase != ActionPhase::Performed || !characterBehaviour) return;
    if (!characterBehaviour->IsCursorLocked() || characterBehaviour->IsAiming() || characterBehaviour->IsInspecting() ||
        characterBehaviour->IsRunning() || characterBehaviour->IsHolstered())
        return;
    loweredPressed = !loweredPressed;
}

void LowerWeapon::Update() {
    if (!characterAnimator || !characterBehaviour || !inventoryBehaviour) return Log::ReferenceError(*this);
    lowered = (loweredPressed || (wallAvoidance && wallAvoidance->HasWall())) && !characterBehaviour->IsAiming() &&
              !characterBehaviour->IsRunning() && !characterBehaviour->IsInspecting() &&
              !characterBehaviour->IsHolstered();
    if (stopWhileFiring && characterBehaviour->IsHoldingButtonFire()) lowered = false;
    const auto* weapon = inventoryBehaviour->GetEquipped();
    const auto* data = weapon ? weapon->GetComponent<ItemAnimationDataBehaviour>() : nullptr;
    if (!data || !data->GetLowerData()) lowered = false;
    characterAnimator->SetBool(AHashes::Lowered, lowered);
}

}  // namespace game::Ombrevo::Kestrune
