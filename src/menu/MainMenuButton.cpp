/*
 * Marks the button as seen when it is clicked, provided that it is new and has a badge.
 */
#include "menu/MainMenuButton.h"

#include "engine/ui/Button.h"

namespace game {

void MainMenuButton::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &MainMenuButton::CheckMark);
}

void MainMenuButton::CheckMark() {
    if (isNew && markNew) markNew->ChangePrefs();
}

}  // namespace game
