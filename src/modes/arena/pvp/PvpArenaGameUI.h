#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaButtons.h"
#include "modes/arena/pvp/PvpArenaFinishScreen.h"
#include "modes/arena/pvp/PvpArenaPlayerInfo.h"

namespace game {

// What lies over the play screen in the arena.
class PvpArenaGameUI : public NewestSingleton<PvpArenaGameUI> {
public:
    Ref<game::PvpArenaStartButton> PvpArenaStartButton;
    Ref<game::PvpArenaEraseButton> PvpArenaEraseButton;
    Ref<PvpArenaButtonBase> PvpArenaSettingsButton, PvpArenaBoxButton, LeaderboardButton;
    Ref<CanvasGroup> _playersInfoCanvasGroup;
    Ref<PvpArenaPlayerInfo> _playerInfo, _opponentInfo;
    Ref<PvpArenaFinishScreen> _winScreen, _loseScreen;
    Ref<PvpArenaAreaProgress> _pvpArenaAreaProgress;
    // Of the play screen: all but moving and looking.
    std::vector<Ref<GameObject>> _objectsToDisable;
    Ref<GameObject> lookArea;     // only in battle, since it takes the pointer away
    Ref<CanvasGroup> playScreen;  // what is left of it shows in battle: the stick of a phone
    Ref<GameObject> menuButton;   // the way out, except while a battle is being settled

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
