#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "modes/arena/pvp/PvpArenaLeaderboard.h"

namespace game {

// Ends a battle, won or lost: pays for it, once, and leads to the next one or to the menu.
class PvpArenaFinishScreen : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _continueButton, _x2RewardButton, _menuButton;
    Ref<PvpArenaLeaderboard> _leaderboard;
    Ref<Text> _coinsRewardText, _scorePointsRewardText;
    int _defaultReward = 10;  // of the arena's money
    std::vector<Ref<Transform>> _animatedElements;
    bool _winScreen = false;

    void Show();
    void Hide();

    void Wake() override;
    // Whoever leaves without a choice has earned the money all the same.
    void OnSceneClosing() override { TryGetReward(1); }
    void OnApplicationQuit() override { TryGetReward(1); }

private:
    bool TryGetReward(int multiplier);
    void ContinueButtonClick();
    void AdRewardClick();
    void MenuButtonClick();
    void StartNewBattle();

    int result = 0;  // counts them
    bool isPaid = true;
};

}  // namespace game
