#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::NYEvent2025 {

// The window that gives the player the snowballs of an airdrop. Its second button gives twice as many; no ad is shown
// for them at present.
class AirdropPanel : public Component {
public:
    Ref<GameObject> _panel;
    Ref<Text> _defaultRewardText, _x2RewardText;
    Ref<Button> _defaultRewardButton, _x2RewardButton;

    // `onClosed` is called when the player has taken the snowballs.
    void Show(int reward, std::function<void()> onClosed);
    void Hide();

    void Wake() override;

private:
    void Take(int amount);

    int _reward = 0;
    std::function<void()> _onClosed;
};

}  // namespace game::NYEvent2025
