#include "vehicles/tank/TankControls.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "player/MountControls.h"
#include "player/MoveJoystick.h"
#include "vehicles/GameController.h"
#include "vehicles/TanksControlls.h"
#include "vehicles/control/MobileUI.h"
#include "vehicles/tank/TankShootButton.h"

namespace game {

using namespace Widgets;

static void PutTankControl(CanvasRect& rect, Vector2 corner, Vector2 center, float size) {
    rect.SetAnchors(corner, corner);
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchoredPosition(center);
    rect.SetSizeDelta({size, size});
}

void AddTankControls(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles) {
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    auto& set = Place(screen, "TankControls");
    set.Stretch();
    // Invisible on a computer: keys and mouse do the same.
    if (hasKeys) set.gameObject.AddComponent<CanvasGroup>().alpha = 0;

    auto& stick = Place(set.gameObject, "Controls");
    stick.SetAnchors({0, 0}, {0.38f, 0.7f});
    stick.SetPivot({0, 0});
    stick.SetSizeDelta({});
    stick.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& back = Panel(stick.gameObject, "Background", PanelColor.WithAlpha(0.45f), 90);
    PutTankControl(back.GetRect(), {0, 0}, {140, 150}, 180);
    auto& handle = Panel(back.gameObject, "Handle", Color(1, 1, 1, 0.85f), 38);
    PutTankControl(handle.GetRect(), {0.5f, 0.5f}, {}, 76);
    back.isTarget = handle.isTarget = false;
    auto& joystick = stick.gameObject.AddComponent<MoveJoystick>([&](MoveJoystick& made) {
        made.background = back.GetRect();
        made.handle = handle.GetRect();
    });
    stick.gameObject.AddComponent<TanksControlls>().joystick = joystick;

    // On a computer the button lies outside of the right half of the screen: there the mouse turns the camera, and a
    // button under the mouse would stop that.
    auto& place = Place(set.gameObject, "Shoot Button");
    PutTankControl(place, {hasKeys ? 0.45f : 1, 0}, {hasKeys ? 0.0f : -130, 200}, 130);
    auto& disc = Panel(place.gameObject, "TankShootButton", PanelColor, 65);
    disc.GetRect().Stretch();
    auto& icon = Picture(disc.gameObject, "Icon", Glyph("fire"));
    icon.GetRect().Stretch(31, 31, 31, 31);
    vehicles.tankShootButton = Ref<ShootButton>(disc.gameObject.AddComponent<TankShootButton>());

    // Controls that only actors have which the player rides.
    auto& living = Place(set.gameObject, "character things");
    living.Stretch();
    auto& jump = Panel(living.gameObject, "MountJumpButton", PanelColor, 45);
    PutTankControl(jump.GetRect(), {hasKeys ? 0.45f : 1, 0}, {hasKeys ? 0.0f : -130, 320}, 90);
    Picture(jump.gameObject, "Icon", Glyph("jump")).GetRect().Stretch(22, 22, 22, 22);
    jump.gameObject.SetActive(false);
    living.gameObject.AddComponent<MountControls>().jumpButton = jump.gameObject;
    vehicles.characterThings = living.gameObject;

    auto& view = set.gameObject.AddComponent<Trundor::MobileUI>();
    view._shootButton = disc.gameObject;
    vehicles.TankUi = set.gameObject;
    vehicles.tankUiDynamicJoystick = stick.gameObject;
    shown.emplace_back(set.gameObject);
}

}  // namespace game
