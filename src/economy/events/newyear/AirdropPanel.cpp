#include "economy/events/newyear/AirdropPanel.h"

#include "economy/events/newyear/NYEventHandler.h"
#include "services/AdsManager.h"

namespace game::NYEvent2025 {

void AirdropPanel::Wake() {
    if (NYEventHandler* event = NYEventHandler::Instance()) event->airdrops->SetAirdropPanel(*this);
    _defaultRewardButton->OnClick.Add(*this, [this] { Take(_reward); });
    _x2RewardButton->OnClick.Add(*this, [this] {
        const Ref<AirdropPanel> self(this);
        const auto take = [self] {
            if (self) self->Take(2 * self->_reward);
        };
        AdsManager::ShowRewardedAd(take, {}, "Airdrop", "x2", false);
    });
    Hide();
}

void AirdropPanel::Show(int reward, std::function<void()> onClosed) {
    _reward = reward;
    _onClosed = std::move(onClosed);
    _defaultRewardText->SetText(std::to_string(reward));
    _x2RewardText->SetText(std::to_string(2 * reward));
    _panel->SetActive(true);
}

void AirdropPanel::Hide() { _panel->SetActive(false); }

void AirdropPanel::Take(int amount) {
    NYEventHandler* event = NYEventHandler::Instance();
    if (!event || !_panel->ActiveSelf()) return;
    event->Snowballs.Add(float(amount));
    Hide();
    if (const auto onClosed = std::exchange(_onClosed, nullptr)) onClosed();
    event->airdrops->StartNewTimer();
}

}  // namespace game::NYEvent2025
