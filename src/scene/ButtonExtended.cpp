#include "scene/ButtonExtended.h"

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasSystem.h"

namespace game {

void ButtonExtended::AddListeners(std::function<void(Pointer&)> onPointerDown,
                                  std::function<void(Pointer&)> onPointerUp) {
    OnPointerDownCallback = std::move(onPointerDown);
    OnPointerUpCallback = std::move(onPointerUp);
}

void ButtonExtended::OnPointerDown(Pointer& pointer) {
    Button::OnPointerDown(pointer);
    if (!IsInteractable()) return;
    Tweens::Kill(transform);
    Tweens::Scale(transform, _scaleMin, 0.15f).RealTime();
    if (OnPointerDownCallback) OnPointerDownCallback(pointer);
}

void ButtonExtended::OnPointerUp(Pointer& pointer) {
    if (Canvases().IsPressed(gameObject)) return;  // by another finger
    Button::OnPointerUp(pointer);
    if (transform.LocalScale() != Vector3::One) {
        Tweens::Kill(transform);
        Tweens::Scale(transform, 1, _scaleUpDuration).RealTime();
    }
    if (OnPointerUpCallback) OnPointerUpCallback(pointer);
}

}  // namespace game
