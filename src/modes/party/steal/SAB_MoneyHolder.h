#pragma once

#include "engine/ui/Text.h"

namespace game::Logic::StealMode {

// Shows the player's money on the play screen.
class SAB_MoneyHolder : public Component {
public:
    void Start() override;
    void Update() override { Redraw(); }
    void Redraw();

private:
    Ref<Text> _valueLabel;
};

}  // namespace game::Logic::StealMode
