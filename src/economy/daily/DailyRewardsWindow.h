#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// The card of one day in the list of rewards.
class DailyRewardHolder : public Component {
public:
    Ref<Image> image;
    Ref<Text> nameTxt, dayTxt;
    Ref<GameObject> claimedIco;
    std::string id;

    void BuildUp(const std::string& name, const std::string& rewardId, int place);  // `place` counts from 0
};

// The window with the daily rewards, one for each day on which the player comes back.
class DailyRewardsWindow : public Component {
public:
    std::vector<Ref<DailyRewardHolder>> dailyRewardHolders;  // in the order in which they are claimed
    Ref<Button> claimButton;
    Ref<Text> claimTxt;
    Ref<GameObject> adIco;

    bool HasNext() const;  // whether there are rewards that the player doesn't have yet
    void Show() { gameObject.SetActive(true); }
    void Hide();
    void OnClaimButtonClick();

    void OnEnable() override { Redraw(); }
    void Update() override;

private:
    void Redraw();
    void CheckDailyRewards();
    void CheckClaimButton();
    Routine RedrawLater();

    std::string currentReward;
    bool redraws = false;  // a reward was just claimed, and its card doesn't show it yet
};

}  // namespace game
