#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

// Shows how many coins the player has.
class CoinsCounter : public Component {
public:
    Ref<Text> coinsTxt;

    void Update() override;

    // A plate with the coins and a plus, which leads to where he gets more. Its size is up to the caller.
    static CoinsCounter& Build(GameObject& parent);
};

// The plus beside them.
class AddCoinsButton : public Component {
public:
    void OnClick();

    void Start() override;
};

}  // namespace game
