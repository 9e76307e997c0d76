/*
 * Connects a button's click to opening the modes chapter, if a panel has been set.
 */
#include "menu/ModesButton.h"

#include "catalogue/MainKelvaryPanel.h"

namespace game {

void ModesButton::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &ModesButton::OnClick);
}

void ModesButton::OnClick() {
    if (_mainKelvaryPanel) _mainKelvaryPanel->OpenModesChapter();
}

}  // namespace game
