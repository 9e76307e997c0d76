#include "modes/roleplay/ProfessionPanel.h"

#include "core/Format.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "modes/roleplay/RPStartWindow.h"

namespace game {

void ProfessionPanel::SetPanel(const RolesConfig::Role& role) {
    Role = &role;
    picture->sprite = role.rolePicture;
    title->SetText(role.name);
    UpdateSaveData();
}

void ProfessionPanel::UpdateSaveData() { buttonTxt->SetText(Unlocked() ? "Select" : Format("{0}", Role->rolePrice)); }

bool ProfessionPanel::Unlocked() const { return RolesConfig::IsUnlocked(Role->type); }

void ProfessionPanel::Select() {
    RPStartWindow* window = RPStartWindow::Instance();
    if (!window) return;
    if (!Unlocked() && *CoinsManager::coins < Role->rolePrice) return window->ShowWarning("Not enough money");
    window->SelectProfession(*this);
}

void ProfessionPanel::ShowChosen(bool chosen) {
    selectFrame->SetActive(chosen);
    selectButton->SetActive(!chosen);
}

}  // namespace game
