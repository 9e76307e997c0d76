#include "engine/ui/Selectable.h"

#include "engine/anim/Tween.h"
#include "engine/ui/CanvasGroup.h"

namespace engine {

void Selectable::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    ShowState();
}

bool Selectable::IsInteractable() const {
    if (!interactable || !IsActiveAndEnabled()) return false;
    for (const GameObject* object = &gameObject; object; object = object->Parent()) {
        auto* group = object->GetComponent<CanvasGroup>();
        if (!group || !group->Enabled()) continue;
        if (!group->interactable) return false;
        if (group->ignoresParents) break;
    }
    return true;
}

void Selectable::OnPointerDown(Pointer&) {
    if (!IsInteractable()) return;
    pressed = true;
    ScaleTo(pressedScale, false);
    ShowState();
}

void Selectable::OnPointerUp(Pointer&) {
    if (!pressed) return;
    pressed = false;
    ScaleTo(1, true);
    ShowState();
}

void Selectable::OnPointerEnter(Pointer&) {
    hovered = true;
    ShowState();
}

void Selectable::OnPointerExit(Pointer&) {
    hovered = false;
    ShowState();
}

void Selectable::OnDisable() {
    if (pressed && pressedScale != 1) transform.SetLocalScale(Vector3::One);
    pressed = hovered = false;
}

void Selectable::ScaleTo(float scale, bool springs) {
    if (pressedScale == 1) return;
    Tweens::Kill(transform);
    Tweens::Scale(transform, scale, springs ? 0.22f : 0.05f).Ease(springs ? Ease::OutBack : Ease::OutQuad).RealTime();
}

void Selectable::ShowState() {
    Graphic* shown = graphic ? graphic.Get() : GetComponent<Graphic>();
    if (!shown) return;
    shown->tint = !interactable ? disabledColor : pressed ? pressedColor : hovered ? highlightedColor : normalColor;
}

}  // namespace engine
