#include "player/OnScreenButtonCustom.h"

#include "engine/ui/CanvasSystem.h"
#include "vehicles/TanksControlls.h"

namespace game {

void OnScreenButtonCustom::OnPointerDown(Pointer& pointer) {
    Send(1);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = dir;
    pressed = true;
    pointerId = pointer.id;
}

void OnScreenButtonCustom::Disable() {
    if (!pressed) return;
    Send(0);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = 0;
    pressed = false;
}

void OnScreenButtonCustom::Update() {
    const Pointer* pointer = pressed ? Canvases().FindPointer(pointerId) : nullptr;
    if (pressed && (!pointer || !pointer->isDown)) Disable();
}

}  // namespace game
