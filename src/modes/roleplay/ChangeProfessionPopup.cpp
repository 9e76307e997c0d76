#include "modes/roleplay/ChangeProfessionPopup.h"

#include "core/Format.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "modes/roleplay/BuyProfession.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/RPTaskUI.h"
#include "player/LocalPlayer.h"

namespace game {

void ChangeProfessionPopup::Wake() {
    instance = Ref<ChangeProfessionPopup>(this);
    LocalPlayer::OnDied->Add(*this, &ChangeProfessionPopup::OnCancelClick);
}

// Closes the offer when the player can't change his role any more, or has opened the window with all professions.
void ChangeProfessionPopup::Update() {
    const RPStartWindow* window = RPStartWindow::Instance();
    if (_shown && (!RPStartWindow::MayChangeRole() || (window && window->isRoleChanging))) OnCancelClick();
}

void ChangeProfessionPopup::OnDestroy() {
    if (Instance() == this) instance = Ref<ChangeProfessionPopup>();
}

void ChangeProfessionPopup::Show(RolesConfig::RoleType roleType, std::function<void()> onConfirmed) {
    Show(roleType);
    _onConfirmClick = std::move(onConfirmed);
}

// Does nothing if this role is being offered: a bus calls this repeatedly while the player stands at its door.
void ChangeProfessionPopup::Show(RolesConfig::RoleType roleType) {
    if (_shown && roleType == _roleType) return;
    RPTaskUI::Cover(*this);
    if (roleType != _roleType) _popup->Initialize([this] { OnConfirmClick(); }, [this] { OnCancelClick(); });
    _roleType = roleType;
    if (const RolesConfig::Role* role = RolesConfig::Instance().GetRoleByType(roleType)) Describe(*role);
    const bool bought = RolesConfig::IsUnlocked(roleType);
    _confirmUI->SetActive(bought);
    _purchaseUI->SetActive(!bought);
    _shown = true;
    _popup->Show();
}

void ChangeProfessionPopup::Describe(const RolesConfig::Role& role) {
    if (picture) picture->sprite = role.rolePicture;
    if (title) title->SetText(role.name);
    if (price) price->SetText(Format("Learn this profession for {0} coins?", role.rolePrice));
}

void ChangeProfessionPopup::OnConfirmClick() {
    const RolesConfig::Role* role = RolesConfig::Instance().GetRoleByType(_roleType);
    RPStartWindow* window = RPStartWindow::Instance();
    if (!role || !window || !_shown) return;
    if (!RPStartWindow::MayChangeRole()) return Hide();
    if (!RolesConfig::IsUnlocked(role->type)) {
        const Payment payment = BuyProfession(*role);
        if (payment == Payment::TooFewCoins) return ShowNotice();
        if (payment != Payment::Done) return;
    }
    window->SelectProfession(*role);
    window->SetNewRole(role->type);
    Hide();
    if (const auto then = _onConfirmClick) then();
}

void ChangeProfessionPopup::ShowNotice() {
    Tweens::Kill(*_notEnoughCoins);
    _notEnoughCoins->gameObject.SetActive(true);
    _notEnoughCoins->alpha = 1;
    Tweens::Fade(*_notEnoughCoins, 0, 0.4f).Delay(3);
}

void ChangeProfessionPopup::OnCancelClick() {
    Tweens::Kill(*_notEnoughCoins);
    _notEnoughCoins->alpha = 0;
    Hide();
}

void ChangeProfessionPopup::Hide() {
    if (!_shown) return;
    _shown = false;
    _popup->Hide();
    RPTaskUI::Uncover(*this);
}

}  // namespace game
