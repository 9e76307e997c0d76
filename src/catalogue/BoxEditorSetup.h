#pragma once

// No scene of the game has this component.

#include "catalogue/ChooseButton.h"

namespace game {

// For developers: once `_setup` is switched on, sets `rewardsToOpenIos` of all items below this object to 0.
class BoxEditorSetup : public Component {
public:
    bool _setup = false;

    void Update() override {
        if (!std::exchange(_setup, false)) return;
        for (ChooseButton* button : GetComponentsInChildren<ChooseButton>(true)) button->rewardsToOpenIos = 0;
    }
};

}  // namespace game
