#pragma once

#include "engine/base/Component.h"

namespace game {

class DailyRewardsWindow;

// Opens the window with the rewards for coming back every day.
class DailyRewardsButton : public Component {
public:
    void ShowWindow();

    void Wake() override;

private:
    Ref<DailyRewardsWindow> _dailyRewardsWindow;
};

}  // namespace game
