#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

// Shows how many coins the player has.
class CoinsCounter : public Component {
public:
    Ref<Text> coinsTxt;

    void Update() override;

    // Adds a plate with the player's coins and a plus button that leads to where he gets more. The caller sets its
    // size.
    static CoinsCounter& Build(GameObject& parent);
};

// The plus button beside the coins. It opens the shop at the tab with coins.
class AddCoinsButton : public Component {
public:
    void OnClick();

    void Start() override;
};

}  // namespace game
