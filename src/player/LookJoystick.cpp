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

void LookJoystick::OnPointerDown(Pointer& pointer) { fingers[pointer.id] = pointer.position; }

void LookJoystick::OnPointerUp(Pointer& pointer) {
    fingers.erase(pointer.id);
    if (fingers.empty()) CancellPress();
}

void LookJoystick::CancellPress() {
    deltaPos = Vector2();
    fingers.clear();
    OnMove->Raise({});
}

void LookJoystick::Update() {
    if (fingers.empty()) return;
    const CanvasRect* rect = GetComponent<CanvasRect>();
    const Canvas* canvas = rect ? rect->GetCanvas() : nullptr;
    Vector2 drag;
    for (auto finger = fingers.begin(); finger != fingers.end();) {
        auto& [id, before] = *finger;
        const Pointer* pointer = Canvases().FindPointer(id);
        if (!pointer || !pointer->isDown) {
            finger = fingers.erase(finger);
            continue;
        }
        // A finger crosses a screen, whose units grow with it. A mouse turns the view equally far in windows of all
        // sizes.
        drag += (pointer->position - before) / (canvas && id != KeyFingers::lookTouch ? canvas->ScaleFactor() : 1);
        before = pointer->position;
        ++finger;
    }
    if (fingers.empty()) return CancellPress();
    deltaPos = drag;
    OnMove->Raise(drag);
}

}  // namespace game
