#include "modes/roleplay/ProfessionPanel.h"

#include "core/Format.h"
#include "economy/CoinsManager.h"
#include "engine/ui/Button.h"
#include "modes/roleplay/RPStartWindow.h"

namespace game {

void ProfessionPanel::Start() {
    if (auto* button = GetComponent<Button>()) button->OnClick.Add(*this, &ProfessionPanel::Select);
}

// The object is named after the role, such as "RoleCourier", so that keys and scripts can find it.
void ProfessionPanel::SetPanel(const RolesConfig::Role& role) {
    Role = &role;
    gameObject.name = "Role" + role.name;
    picture->sprite = role.rolePicture;
    title->SetText(role.name);
    UpdateSaveData();
}

void ProfessionPanel::UpdateSaveData() {
    buttonTxt->SetText(Unlocked() ? "Select" : Format("{0}", Role->rolePrice));
    if (coin) coin->SetActive(!Unlocked());
}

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
