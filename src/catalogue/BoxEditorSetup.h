#pragma once

// No scene of the game has it.

#include "catalogue/ChooseButton.h"

namespace game {

// For developers: once `_setup` is switched on, no item below costs an ad in the iOS edition any more.
class BoxEditorSetup : public Component {
public:
    bool _setup = false;

    void Update() override {
        if (!std::exchange(_setup, false)) return;
        for (ChooseButton* button : GetComponentsInChildren<ChooseButton>(true)) button->rewardsToOpenIos = 0;
    }
};

}  // namespace game
