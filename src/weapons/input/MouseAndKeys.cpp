/*
 * Polls mouse and keyboard every frame and passes them to the Character on the same object: look,
 * movement, space, then fire.
 */
#include "weapons/input/MouseAndKeys.h"

#include "engine/input/Input.h"
#include "weapons/Character.h"
#include "weapons/JeckPackBahavior.h"

namespace game::Ombrevo::Kestrune {

void MouseAndKeys::Update() {
    auto* character = GetComponent<Character>();
    if (!character) return;
    character->OnLook(Input().MouseDelta());
    character->axisMovement = {Input().Axis("Horizontal"), Input().Axis("Vertical")};
    const auto jetpack = JeckPackBahavior::Instance();
    // With fuel, space boosts in every frame it is held and doesn't jump. Otherwise only the press
    // itself counts, so holding the key doesn't repeat the jump.
    if (jetpack && jetpack->HasFuel()) {
        if (Input().Held(Key::Space)) {
            character->OnTryJeckPack(jetpack->boostForce);
            jetpack->UpdateBoost();
        }
    } else if (Input().Pressed(Key::Space)) {
        character->OnTryJump();
    }
    Fire(*character);
}

// Begin and Cancel are sent once, on a change, and Press in every held frame, the first included.
// A button held for three frames gives Begin, Press, Press, Press, Cancel.
void MouseAndKeys::Fire(Character& character) {
    const bool held = Input().Held(Key::MouseLeft);
    if (held != firing) character.OnTryFire(held ? FireButtonPressedState::Begin : FireButtonPressedState::Cancel);
    firing = held;
    if (held) character.OnTryFire(FireButtonPressedState::Press);
}

}  // namespace game::Ombrevo::Kestrune
