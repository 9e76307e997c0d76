/*
 * Shows the result of a battle, pays for it and starts the next one or returns to the menu. Show
 * opens a new result and books its score points at once, while the coins wait for TryGetReward,
 * which the buttons, the ad and the closing of the scene all share. The fields result and isPaid
 * together keep a result from paying its coins twice.
 */
#include "modes/arena/pvp/PvpArenaFinishScreen.h"

#include "engine/anim/Tween.h"
#include "engine/base/Scenes.h"
#include "engine/ui/Widgets.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaLoadingWindow.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"
#include "services/AdsManager.h"

namespace game {

void PvpArenaFinishScreen::Wake() {
    _coinsRewardText->SetText(std::to_string(_defaultReward));
    _continueButton->OnClick.Add(*this, &PvpArenaFinishScreen::ContinueButtonClick);
    _x2RewardButton->OnClick.Add(*this, &PvpArenaFinishScreen::AdRewardClick);
    _menuButton->OnClick.Add(*this, &PvpArenaFinishScreen::MenuButtonClick);
}

void PvpArenaFinishScreen::Show() {
    auto& arena = *PvpArenaHandler::Instance();
    gameObject.SetActive(true);
    ++result;
    isPaid = false;
    for (const auto& button : {_continueButton, _x2RewardButton, _menuButton}) button->SetInteractable(true);
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->alpha = 0;
    Tweens::Fade(*_canvasGroup, 0.9f, 0.4f);
    for (size_t i = 0; i < _animatedElements.size(); ++i) {
        Tweens::Kill(*_animatedElements[i]);
        _animatedElements[i]->SetLocalScale(Vector3::Zero);
        // The elements pop up one after the other, at 0.02, 0.17, 0.32 seconds and so on.
        Tweens::Scale(*_animatedElements[i], 1, 0.3f).Ease(Ease::OutBack).Delay(0.02f + 0.15f * float(i)).RealTime();
    }
    const int points = _winScreen ? arena.Config->WinScorePointsReward : arena.Config->LoseScorePointsReward;
    _scorePointsRewardText->SetText(std::to_string(points));
    // Added on each Show, so call that once per battle. It comes before Redraw, so the leaderboard
    // can count the new points.
    arena.PvpArenaDataHandler->AddScorePoints(points);
    _leaderboard->Redraw();
}

void PvpArenaFinishScreen::Hide() { gameObject.SetActive(false); }

bool PvpArenaFinishScreen::TryGetReward(int multiplier) {
    // The old value decides: the first call gets false and pays, later ones get true and stop. The
    // field starts as true, so leaving before any result pays nothing.
    if (std::exchange(isPaid, true)) return false;
    for (const auto& button : {_continueButton, _x2RewardButton, _menuButton}) button->SetInteractable(false);
    if (auto* arena = PvpArenaHandler::Instance()) arena->Money->Add(float(multiplier * _defaultReward));
    return true;
}

void PvpArenaFinishScreen::ContinueButtonClick() {
    if (TryGetReward(1)) StartNewBattle();
}

void PvpArenaFinishScreen::AdRewardClick() {
    // The ad may end only after the next battle, whose reward it must not double.
    const auto onReward = [self = Ref(*this), watchedFor = result] {
        // isPaid alone is not enough, as the next Show resets it: an ad from result 1 that ends
        // during result 2 fails on the number. In time, it pays 2 * 10 = 20 by default.
        if (self && self->result == watchedFor && self->TryGetReward(2)) self->StartNewBattle();
    };
    AdsManager::ShowRewardedAd(onReward, {}, "PvpArenaReward_x2", "", true);
}

void PvpArenaFinishScreen::MenuButtonClick() {
    // Paid before the load, so OnSceneClosing finds nothing left to pay.
    if (TryGetReward(1)) GetScenes().Load("MainMenu");
}

void PvpArenaFinishScreen::StartNewBattle() {
    auto* window = PvpArenaLoadingWindow::Instance();
    if (window) window->Show();
    if (auto* units = PvpArenaUnitsHandler::Instance()) units->RemoveAllUnits();
    if (auto* screens = PvpArenaGameUI::Instance()) {
        screens->HidePlayersInfo();
        screens->HideAreaProgress();
    }
    if (window) window->StartSearchingCoroutine();
    Hide();
}

}  // namespace game
