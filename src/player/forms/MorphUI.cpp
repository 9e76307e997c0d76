#include "player/forms/MorphUI.h"

#include "core/LoggerHelper.h"
#include "player/forms/SpecialShootButton.h"
#include "weapons/AddAmmoButton.h"

namespace game {

void MorphTimerDisplay::Show(SpriteRef icon, std::shared_ptr<Logic::TimerLocal> timer) {
    if (_ammoButton) _ammoButton->Hide();
    if (_icon) _icon->sprite = std::move(icon);
    _timer = std::move(timer);
    Redraw();
    gameObject.SetActive(true);
}

void MorphTimerDisplay::Hide() {
    if (_ammoButton) _ammoButton->Show();
    gameObject.SetActive(false);
}

void MorphTimerDisplay::Redraw() {
    if (_timer && _fillTimer && _timer->Time > 0) _fillTimer->fillAmount = _timer->CurrentTime / _timer->Time;
}

void MorphUI::ShowSpecialButton(int index, SpriteRef icon) {
    if (index >= 0 && index < int(SpecialShootButtons.size()))
        SpecialShootButtons[index]->Show(std::move(icon));
    else
        LoggerHelper::LogError("[MorphUI] ShowSpecialButton index out of range");
}

void MorphUI::HideSpecialButton(int index) {
    if (index >= 0 && index < int(SpecialShootButtons.size())) SpecialShootButtons[index]->Hide();
}

void MorphUI::ShowTimer(SpriteRef icon, std::shared_ptr<Logic::TimerLocal> timer) {
    if (MorphTimerDisplay) MorphTimerDisplay->Show(std::move(icon), std::move(timer));
}

void MorphUI::HideTimer() {
    if (MorphTimerDisplay) MorphTimerDisplay->Hide();
}

}  // namespace game
