#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaButtons.h"
#include "modes/arena/pvp/PvpArenaFinishScreen.h"
#include "modes/arena/pvp/PvpArenaPlayerInfo.h"

namespace game {

// The arena's buttons and windows, which lie over the play screen.
class PvpArenaGameUI : public NewestSingleton<PvpArenaGameUI> {
public:
    Ref<game::PvpArenaStartButton> PvpArenaStartButton;
    Ref<game::PvpArenaEraseButton> PvpArenaEraseButton;
    Ref<PvpArenaButtonBase> PvpArenaSettingsButton, PvpArenaBoxButton, LeaderboardButton;
    Ref<CanvasGroup> _playersInfoCanvasGroup;
    Ref<PvpArenaPlayerInfo> _playerInfo, _opponentInfo;
    Ref<PvpArenaFinishScreen> _winScreen, _loseScreen;
    Ref<PvpArenaAreaProgress> _pvpArenaAreaProgress;
    // Parts of the play screen that the arena hides: all except those for moving and looking.
    std::vector<Ref<GameObject>> _objectsToDisable;
    // Active only in battle, since it hides the mouse pointer and makes the mouse turn the view.
    Ref<GameObject> lookArea;
    Ref<CanvasGroup> playScreen;  // visible only in battle, for the joystick of touch screens
    Ref<GameObject> menuButton;   // leads back to the menu; hidden while the result of a battle is shown

    void ShowDefaultButtons();
    void HideDefaultButtons();
    void ShowPlayersInfo(const std::string& playerNickname, int playerLevel, const std::string& opponentNickname,
                         int opponentLevel);
    void HidePlayersInfo();
    void ShowAreaProgress() { _pvpArenaAreaProgress->Show(); }
    void HideAreaProgress() { _pvpArenaAreaProgress->Hide(); }
    void ShowWinScreen() { Finish(*_winScreen); }
    void ShowLoseScreen() { Finish(*_loseScreen); }

    void LateUpdate() override;

private:
    std::vector<Ref<PvpArenaButtonBase>> DefaultButtons() const;
    void Finish(PvpArenaFinishScreen& screen);
};

}  // namespace game
