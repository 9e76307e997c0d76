#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

// Lets the game run at a tenth of its speed for half a minute. While the button is hidden, the game runs at its usual
// speed.
class SlowMoButton : public Component {
public:
    Ref<Image> timer;  // a ring that shows the time left

    void Click();
    void SlowMo();

    void OnEnable() override;
    void OnDisable() override;

private:
    bool slow = false;  // this button has slowed the game down
};

}  // namespace game
