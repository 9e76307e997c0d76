/*
 * Switches the arena's overlay between preparing, fighting and showing a result. The show and hide
 * methods change whole groups of parts, and Finish clears the battle parts before a result screen
 * appears. LateUpdate works out the look area and the play screen from whether the units are
 * fighting, so callers need not switch these themselves.
 */
#include "modes/arena/pvp/PvpArenaGameUI.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"

namespace game {

// The start button is not among these, so it has to be shown and hidden on its own.
std::vector<Ref<PvpArenaButtonBase>> PvpArenaGameUI::DefaultButtons() const {
    return {PvpArenaSettingsButton, Ref<PvpArenaButtonBase>(PvpArenaEraseButton.Get()), PvpArenaBoxButton,
            LeaderboardButton};
}

void PvpArenaGameUI::ShowDefaultButtons() {
    menuButton->SetActive(true);
    for (const auto& button : DefaultButtons()) button->Show();
}

void PvpArenaGameUI::HideDefaultButtons() {
    for (const auto& button : DefaultButtons()) button->Hide();
}

void PvpArenaGameUI::ShowPlayersInfo(const std::string& playerNickname, int playerLevel,
                                     const std::string& opponentNickname, int opponentLevel) {
    _playerInfo->RedrawUI(playerNickname, playerLevel);
    _opponentInfo->RedrawUI(opponentNickname, opponentLevel);
    _playersInfoCanvasGroup->gameObject.SetActive(true);
    // Stops an earlier fade first, as it would go on changing alpha after the reset to 0.
    Tweens::Kill(*_playersInfoCanvasGroup);
    _playersInfoCanvasGroup->alpha = 0;
    Tweens::Fade(*_playersInfoCanvasGroup, 1, 0.35f);
}

void PvpArenaGameUI::HidePlayersInfo() {
    Tweens::Kill(*_playersInfoCanvasGroup);
    _playersInfoCanvasGroup->gameObject.SetActive(false);
}

void PvpArenaGameUI::Finish(PvpArenaFinishScreen& screen) {
    HidePlayersInfo();
    HideAreaProgress();
    menuButton->SetActive(false);
    screen.Show();
}

// Hides the parts in every frame, as the play screen shows them again whenever the view changes.
void PvpArenaGameUI::LateUpdate() {
    for (const auto& part : _objectsToDisable)
        if (part && part->ActiveSelf()) part->SetActive(false);
    const auto* units = PvpArenaUnitsHandler::Instance();
    // Without a units handler no battle counts as running, so the look area goes off and the play
    // screen turns transparent.
    const bool looks = units && units->IsFighting();
    if (lookArea && lookArea->ActiveSelf() != looks) lookArea->SetActive(looks);
    if (playScreen) playScreen->alpha = looks ? 1 : 0;
}

}  // namespace game
