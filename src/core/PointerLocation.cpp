#include "core/PointerLocation.h"

#include "core/Layers.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "player/UserInputManager.h"

namespace game {

bool PointerLocation::IsPointerOverCameraControlArea(Vector2 position) const {
    const UserInputManager* input = UserInputManager::Instance();
    if (input && input->PlatformType() == PlatformType::PC) return true;
    return position.x > float(int(Input().ScreenSize().x) / 2);
}

bool PointerLocation::IsPointerOverUI(Vector2 position) const {
    for (const GameObject* object : Canvases().ObjectsAt(position))
        if (object->Layer() == Layer::UI) return true;
    return false;
}

}  // namespace game
