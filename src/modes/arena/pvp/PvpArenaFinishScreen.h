#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "modes/arena/pvp/PvpArenaLeaderboard.h"

namespace game {

// Ends a won or lost battle: pays the reward once, and leads to the next battle or to the menu.
class PvpArenaFinishScreen : public Component {
public:
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _continueButton, _x2RewardButton, _menuButton;
    Ref<PvpArenaLeaderboard> _leaderboard;
    Ref<Text> _coinsRewardText, _scorePointsRewardText;
    int _defaultReward = 10;  // in arena money
    std::vector<Ref<Transform>> _animatedElements;
    bool _winScreen = false;

    void Show();
    void Hide();

    void Wake() override;
    // Pays the reward also when the player leaves without pressing a button.
    void OnSceneClosing() override { TryGetReward(1); }
    void OnApplicationQuit() override { TryGetReward(1); }

private:
    bool TryGetReward(int multiplier);
    void ContinueButtonClick();
    void AdRewardClick();
    void MenuButtonClick();
    void StartNewBattle();

    int result = 0;  // number of this result, by which a late ad finds out that it belongs to an earlier one
    bool isPaid = true;
};

}  // namespace game
