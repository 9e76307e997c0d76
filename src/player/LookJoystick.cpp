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
    if (fingers.empty()) Rest();
}

void LookJoystick::Rest() {
    deltaPos = Vector2();
    OnMove->Raise({});
}

// Fingers that stayed down while the area was hidden go on from where they are now, or else the view would leap.
void LookJoystick::OnEnable() {
    for (auto& [id, place] : fingers)
        if (const Pointer* pointer = Canvases().FindPointer(id)) place = pointer->position;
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
    deltaPos = drag;
    OnMove->Raise(drag);
}

}  // namespace game
