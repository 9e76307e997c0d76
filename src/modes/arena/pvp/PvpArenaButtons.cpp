/*
 * Lets the player clear the placed fighters, open the box and start the battle. The buttons of the
 * shared base fade in and out, while the start button switches its content at once and polls the
 * units handler in Update to follow the opponent's state. A press on start hands over to the units
 * handler and the screens, and the button then hides itself.
 */
#include "modes/arena/pvp/PvpArenaButtons.h"

#include "core/Saves.h"
#include "engine/anim/Tween.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Widgets.h"
#include "modes/arena/pvp/PvpArenaBoxPanel.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

namespace game {

using PellionCOnline::Saves::Saves;

void PvpArenaButtonBase::Show() {
    gameObject.SetActive(true);
    _button->SetInteractable(true);
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 1, 0.4f);
}

void PvpArenaButtonBase::Hide() {
    _button->SetInteractable(false);
    Tweens::Kill(*_canvasGroup);
    // The object stays active until the fade ends, so that it can still be seen. Show kills this
    // fade first, so a quick return is not switched off halfway.
    Tweens::Fade(*_canvasGroup, 0, 0.3f).OnComplete([this] { gameObject.SetActive(false); });
}

void PvpArenaEraseButton::OnButtonClick() {
    auto* units = PvpArenaUnitsHandler::Instance();
    if (!units) return;
    units->RemoveAllPlayerUnits();
    units->SetDeselectedViewCurrentSpot();
    units->ResetCurrentSpot();
}

// --- The box ---

static constexpr const char* boxTutorial = "PvpArenaBoxButtonTutor";

bool PvpArenaBoxButton::IsTutorialShown() { return Preferences().GetInt(boxTutorial) == 1; }

void PvpArenaBoxButton::SaveTutorialShown() {
    Preferences().SetInt(boxTutorial, 1);
    Preferences().Save();
}

void PvpArenaBoxButton::SwitchTutorial(bool value) {
    for (const auto& hint : _tutorialObjects) hint->SetActive(value);
}

void PvpArenaBoxButton::OnButtonClick() {
    _pvpArenaBoxPanel->Show();
    SwitchTutorial(false);
    SaveTutorialShown();
}

// --- The start ---

static bool OpponentIsReady() {
    const auto* units = PvpArenaUnitsHandler::Instance();
    return units && units->EnemyUnitsSpawned();
}

void PvpArenaStartButton::Wake() {
    _button->OnClick.Add(*this, &PvpArenaStartButton::PvpArenaButtonClick);
    SetReady(OpponentIsReady());
}

void PvpArenaStartButton::SetReady(bool ready) {
    _enabledAndGreen = ready;
    // The colour follows readiness alone, but a press also needs _isShown, which is false until
    // Show runs.
    _button->SetInteractable(ready && _isShown);
    _buttonImage->color = ready ? _greenButtonColor : _greyButtonColor;
}

void PvpArenaStartButton::Update() {
    // Both are bools, so a difference means that the new state is the opposite of the stored one.
    if (OpponentIsReady() != _enabledAndGreen) SetReady(!_enabledAndGreen);
}

void PvpArenaStartButton::Show() {
    _isShown = true;
    _button->SetInteractable(OpponentIsReady());
    _content->SetActive(true);
}

void PvpArenaStartButton::Hide() {
    _isShown = false;
    _button->SetInteractable(false);
    _content->SetActive(false);
}

void PvpArenaStartButton::PvpArenaButtonClick() {
    auto* units = PvpArenaUnitsHandler::Instance();
    auto* screens = PvpArenaGameUI::Instance();
    const auto* arena = PvpArenaHandler::Instance();
    // All three are looked up before anything changes, so a missing one leaves the screen as it
    // was.
    if (!units || !screens || !arena) return;
    if (auto* box = PvpArenaBoxPanel::Instance()) box->HideAllInstant();
    screens->HideDefaultButtons();
    units->ActivateAllUnits();
    screens->ShowPlayersInfo(Saves::Current().Nickname, arena->PvpArenaDataHandler->GetPlayerLevel(),
                             arena->CurrentOpponentNickname, arena->CurrentOpponentLevel);
    screens->ShowAreaProgress();
    _buttonSound->PlayOneShot(_buttonSound->clip);
    // Clears _isShown, so a later change seen by Update cannot make the button pressable during
    // the battle.
    Hide();
}

}  // namespace game
