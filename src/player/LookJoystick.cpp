#include "player/LookJoystick.h"

#include "core/UITools.h"
#include "engine/input/KeyFingers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/CanvasSystem.h"
#include "player/UserInputManager.h"

namespace game {

void LookJoystick::Start() {
    const UserInputManager* input = UserInputManager::Instance();
    CanvasRect* rect = GetComponent<CanvasRect>();
    if (!input || input->PlatformType() != PlatformType::PC || !rect) return;
    rect->SetAnchors({0, 0}, rect->AnchorMax());
    PellionCOnline::UI::Tools::UITools::SetLeft(*rect, 0);
}

void LookJoystick::OnPointerDown(Pointer& pointer) {
    _pressed = true;
    pointerId = pointer.id;
    _lastPos = pointer.position;
}

void LookJoystick::CancellPress() {
    deltaPos = Vector2();
    _pressed = false;
    OnMove->Raise({});
}

void LookJoystick::Update() {
    if (!_pressed) return;
    const Pointer* pointer = Canvases().FindPointer(pointerId);
    if (!pointer || !pointer->isDown) {
        CancellPress();
        return;
    }
    const CanvasRect* rect = GetComponent<CanvasRect>();
    // A finger crosses a screen, whose units grow with it. A mouse turns the view equally far in windows of all sizes.
    const Canvas* canvas = rect && pointerId != KeyFingers::lookTouch ? rect->GetCanvas() : nullptr;
    deltaPos = (pointer->position - _lastPos) / (canvas ? canvas->ScaleFactor() : 1);
    _lastPos = pointer->position;
    OnMove->Raise(*deltaPos);
}

}  // namespace game
