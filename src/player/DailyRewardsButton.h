#pragma once

#include "engine/base/Component.h"

namespace game {

class DailyRewardsWindow;

class DailyRewardsButton : public Component {
public:
    void ShowWindow();

    void Wake() override;

private:
    Ref<DailyRewardsWindow> _dailyRewardsWindow;
};

}  // namespace game
