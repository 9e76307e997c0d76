#include "player/CharacterJumpButton.h"

#include "engine/ui/Button.h"

namespace game {

void CharacterJumpButton::Wake() {
    if (auto* button = GetComponent<Button>()) button->OnClick.Add(*this, &CharacterJumpButton::OnClick);
}

}  // namespace game
