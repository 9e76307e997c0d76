/*
 * Builds the input actions from a resource each time the component is enabled and connects them to
 * handlers on the same object. Disabling lets go of that set, and enabling again builds a new one
 * instead of adding the handlers to the old one a second time.
 */
#include "weapons/input/CharacterControls.h"

#include "engine/data/Resources.h"
#include "weapons/ArmedCharacter.h"
#include "weapons/input/CharacterInputs.h"
#include "weapons/look/LowerWeapon.h"

namespace game::Ombrevo::Kestrune {

// Connects one handler to all three phases, so a handler that should act once per press must check
// context.phase itself. An unknown action or a missing component is skipped silently. Needs
// actions to be set.
template <class T> void CharacterControls::Bind(const char* name, T* target, void (T::*handler)(const ActionContext&)) {
    InputAction* action = actions->FindAction(name);
    if (!action || !target) return;
    for (auto* phase : {&action->OnStarted, &action->OnPerformed, &action->OnCanceled}) phase->Add(*target, handler);
}

void CharacterControls::OnEnable() {
    const auto text = Resources().Load<std::string>("input/character");
    // Without the resource, actions stays empty, which is why OnDisable checks it.
    if (!text) return;
    actions = InputActions::FromJson(*text);
    auto* character = GetComponent<ArmedCharacter>();
    Bind("Reload", character, &ArmedCharacter::OnTryPlayReload);
    Bind("Aim", character, &ArmedCharacter::OnTryAiming);
    Bind("Run", character, &ArmedCharacter::OnTryRun);
    Bind("Grenade", character, &ArmedCharacter::OnTryThrowGrenade);
    Bind("Melee", character, &ArmedCharacter::OnTryMelee);
    // Only OnPerformed is connected here. A button starts and performs its action at once: OnTryHolster would take the
    // weapon out with the start and put it away again with the second call.
    if (InputAction* holster = actions->FindAction("Holster"); holster && character)
        holster->OnPerformed.Add(*character, &ArmedCharacter::OnTryHolster);
    Bind("Inspect", character, &ArmedCharacter::OnTryInspect);
    // The object may lack any of these components: GetComponent then gives null, and Bind leaves
    // the action unconnected.
    Bind("Crouch", GetComponent<CrouchingInput>(), &CrouchingInput::Crouch);
    Bind("Lean", GetComponent<LeaningInput>(), &LeaningInput::Lean);
    Bind("Laser", GetComponent<LaserToggleInput>(), &LaserToggleInput::Input);
    Bind("Lower", GetComponent<LowerWeapon>(), &LowerWeapon::Lower);
    // Comes last, so that no action can fire before its handlers are connected.
    actions->Enable();
}

void CharacterControls::OnDisable() {
    if (actions) actions->Disable();
    actions.reset();
}

}  // namespace game::Ombrevo::Kestrune
