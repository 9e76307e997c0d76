#include "menu/MainMenuButton.h"

namespace game {

void MainMenuButton::CheckMark() {
    if (isNew && markNew) markNew->ChangePrefs();
}

}  // namespace game
