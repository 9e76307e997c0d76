#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/CanvasRect.h"

namespace game::Trundor {

// The driver's row of buttons. It could slide out of the way, but has so few buttons that it always stays.
class MobileButtonsPanel : public Component {
public:
    float CloseY = 0, OpenY = 0, TargetY = 0;
    float OpenCloseSpeed = 1000;  // canvas units a second
    Ref<Button> OpenButton, CloseButton;
    Ref<CanvasRect> RectTR;
};

}  // namespace game::Trundor
