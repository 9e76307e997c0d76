#include "player/RotateButtonsManager.h"

#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "player/LocalPlayer.h"

namespace game {

void RotateButtonsManager::Update() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    InteractableGravyObject* held = gun ? gun->interactableGravyObject.Get() : nullptr;
    // In building mode the gun holds a part all the time. On a computer the arrows would only be in the way then.
    const bool hasArrows = held && (gun->HoldsThing() || Platform().device.kind != DeviceKind::Computer);
    constexpr Vector2 places[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    for (size_t i = 0; i < buttons.size(); ++i) {
        if (!buttons[i]) continue;
        buttons[i]->SetAnchoredPosition(places[i] * lenght);
        buttons[i]->gameObject.SetActive(hasArrows);
    }
    if (!held) return;
    for (const auto& [key, axis] : {std::pair(Key::UpArrow, Vector3(-1, 0, 0)),
                                    {Key::DownArrow, Vector3(1, 0, 0)},
                                    {Key::LeftArrow, Vector3(0, 1, 0)},
                                    {Key::RightArrow, Vector3(0, -1, 0)}})
        if (OwnKeys::Any(key, &InputDevices::Held)) held->Rotating(axis, speed);
    for (const Ref<CanvasRect>& button : buttons)
        if (hasArrows && button && Canvases().IsPressed(button->gameObject))
            held->Rotating(button->GetComponent<RotateButton>()->dir, speed);
}

}  // namespace game
