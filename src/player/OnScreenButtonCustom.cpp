#include "player/OnScreenButtonCustom.h"

#include "engine/ui/CanvasSystem.h"
#include "vehicles/TanksControlls.h"

namespace game {

void OnScreenButtonCustom::OnPointerDown(Pointer&) {
    Send(1);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = dir;
    pressed = true;
}

void OnScreenButtonCustom::Disable() {
    if (!pressed) return;
    Send(0);
    if (TanksControlls* tank = TanksControlls::Instance()) tank->VerticalValue = 0;
    pressed = false;
}

void OnScreenButtonCustom::Update() {
    if (!Canvases().IsPressed(gameObject)) Disable();
}

}  // namespace game
