#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game::NYEvent2025 {

// Gives the player the snowballs of an airdrop, twice as many for an ad.
class AirdropPanel : public Component {
public:
    Ref<GameObject> _panel;
    Ref<Text> _defaultRewardText, _x2RewardText;
    Ref<Button> _defaultRewardButton, _x2RewardButton;

    void Show(int reward, std::function<void()> onClosed);  // which is called when he has taken them
    void Hide();

    void Wake() override;

private:
    void Take(int amount);

    int _reward = 0;
    std::function<void()> _onClosed;
};

}  // namespace game::NYEvent2025
