#pragma once

// No scene of the game has this component.

#include <memory>
#include <utility>

#include "catalogue/KelvaryPanelTab.h"

namespace game {

// For developers: once `Setup` is switched on, fills the data of a tab from the items below a container.
class SO_Setup : public Component {
public:
    bool Setup = false;
    std::shared_ptr<game::KelvaryPanelTabConfig> KelvaryPanelTabConfig;
    Ref<Transform> ButtonsContainer;
    std::vector<Ref<ChooseButton>> ChooseButtons;  // the items that were found

    void Update() override {
        if (!std::exchange(Setup, false) || !KelvaryPanelTabConfig || !ButtonsContainer) return;
        ChooseButtons.clear();
        KelvaryPanelTabConfig->ItemsData.clear();
        for (ChooseButton* button : ButtonsContainer->GetComponentsInChildren<ChooseButton>()) {
            ChooseButtons.emplace_back(button);
            KelvaryPanelTabConfig->ItemsData.push_back(
                {button->Name(), button->gameObjectType, button->Icon(), button->rewardsToOpen, button->isNew});
        }
    }
};

}  // namespace game
