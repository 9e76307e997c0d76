#include "player/DailyRewardsButton.h"

#include "core/LoggerHelper.h"
#include "economy/daily/DailyRewardsWindow.h"
#include "engine/base/World.h"
#include "engine/ui/Button.h"

namespace game {

void DailyRewardsButton::Wake() {
    if (auto* button = GetComponent<Button>()) button->OnClick.Add(*this, &DailyRewardsButton::ShowWindow);
}

void DailyRewardsButton::ShowWindow() {
    if (!_dailyRewardsWindow) _dailyRewardsWindow = Ref<DailyRewardsWindow>(FindComponent<DailyRewardsWindow>(true));
    if (_dailyRewardsWindow)
        _dailyRewardsWindow->Show();
    else
        LoggerHelper::Log("DailyRewardsWindow is null");
}

}  // namespace game
