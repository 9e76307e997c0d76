#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

// Half a minute in which the game runs at a tenth of its speed. Hidden, the button lets it run as usual.
class SlowMoButton : public Component {
public:
    Ref<Image> timer;  // a ring that shows what is left

    void Click();
    void SlowMo();

    void OnEnable() override;
    void OnDisable() override;

private:
    bool slow = false;  // by this button
};

}  // namespace game
