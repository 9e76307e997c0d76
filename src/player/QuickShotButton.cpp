#include "player/QuickShotButton.h"

#include <utility>

#include "engine/ui/CanvasSystem.h"
#include "online/session/NetPlayer.h"

namespace game {

void QuickShotButton::OnPointerDown(Pointer& pointer) {
    if (trigger->_lookJoystick) trigger->_lookJoystick->OnPointerDown(pointer);
    isHeld = true;
    trigger->StartQuickShot();
}

void QuickShotButton::OnPointerUp(Pointer& pointer) {
    if (trigger && trigger->_lookJoystick) trigger->_lookJoystick->OnPointerUp(pointer);
    if (!Canvases().IsPressed(gameObject)) LetGo();
}

void QuickShotButton::LetGo() {
    if (!std::exchange(isHeld, false) || !trigger) return;
    trigger->StopQuickShot();
}

void QuickShotSwitch::Update() { button->SetActive(NetPlayer::Instance() && ShootButton::CanAim()); }

}  // namespace game
