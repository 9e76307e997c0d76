#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/CanvasRect.h"

namespace game::Trundor {

// How the driver's row of buttons slides out of the way. It has too few buttons for that and stays.
class MobileButtonsPanel : public Component {
public:
    float CloseY = 0, OpenY = 0, TargetY = 0;
    float OpenCloseSpeed = 1000;  // canvas units a second
    Ref<Button> OpenButton, CloseButton;
    Ref<CanvasRect> RectTR;
};

}  // namespace game::Trundor
