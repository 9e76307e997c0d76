/*
 * Handlers store or forward what an action reports, and Update applies the lasting state each
 * frame: crouching goes to the movement, leaning to animator parameters, and the laser follows the
 * animator's aiming and running flags. New crouch and lean input counts only while the cursor is
 * locked.
 */
#include "weapons/input/CharacterInputs.h"

#include "weapons/AHashes.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/MovementBehaviour.h"
#include "weapons/WeaponBehaviour.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

// Both modes share this handler: the start and end of a press set holding, which Update uses if
// holdToCrouch is set, and Performed toggles the stance if it isn't.
void CrouchingInput::Crouch(const ActionContext& context) {
    if (!characterBehaviour || !movementBehaviour) return Log::ReferenceError(*this);
    if (!characterBehaviour->IsCursorLocked()) return;
    if (context.phase == ActionPhase::Started) holding = true;
    if (context.phase == ActionPhase::Canceled) holding = false;
    if (context.phase == ActionPhase::Performed && !holdToCrouch) movementBehaviour->TryToggleCrouch();
}

void CrouchingInput::Update() {
    // Passes false as well as true, so that the release of the button reaches the movement too.
    if (holdToCrouch && movementBehaviour) movementBehaviour->TryCrouch(holding);
}

void LeaningInput::Lean(const ActionContext& context) {
    // While the cursor is free, any event of the action sets the lean back to 0.
    leaningInput = characterBehaviour && characterBehaviour->IsCursorLocked() ? context.Axis() : 0;
}

void LeaningInput::Update() {
    if (!characterAnimator) return;
    characterAnimator->SetFloat(AHashes::LeaningInput, leaningInput);
    characterAnimator->SetBool(AHashes::Leaning, leaningInput != 0);
}

void LaserToggleInput::Input(const ActionContext& context) {
    if (context.phase == ActionPhase::Performed) Toggle();
}

// Acts on the laser that Update found last; without one, nothing happens.
void LaserToggleInput::Toggle() {
    if (laserBehaviour) laserBehaviour->Toggle();
}

void LaserToggleInput::Update() {
    if (!animator || !inventoryBehaviour) return Log::ReferenceError(*this);
    auto* weapon = inventoryBehaviour->GetEquipped();
    auto* attachments = weapon ? weapon->GetAttachmentManager() : nullptr;
    auto* laser = attachments ? attachments->GetEquippedLaser() : nullptr;
    if (laser != laserBehaviour.Get()) {  // the player has taken another weapon
        laserBehaviour = laser;
        if (laser) laser->Reapply();
        // Cleared so that a player who is already aiming or running counts as just having begun:
        // the checks below then hide the new laser in this same frame if it is set to turn off.
        wasAiming = wasRunning = false;
    }
    if (!laser) return;
    const bool aiming = animator->GetBool(AHashes::Aim), running = animator->GetBool(AHashes::Running);
    // Acts only when a flag flips: false to true hides the laser, true to false reapplies it.
    const auto follow = [&](bool now, bool before, bool turnsOff) {
        if (now != before && turnsOff) now ? laserBehaviour->Hide() : laserBehaviour->Reapply();
    };
    follow(aiming, wasAiming, laserBehaviour->GetTurnOffWhileAiming());
    follow(running, wasRunning, laserBehaviour->GetTurnOffWhileRunning());
    // Stored after both checks, which need the values of the frame before.
    wasAiming = aiming;
    wasRunning = running;
}

}  // namespace game::Ombrevo::Kestrune
