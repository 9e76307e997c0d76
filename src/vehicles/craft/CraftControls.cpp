#include "vehicles/craft/CraftControls.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/ShootButton.h"
#include "scene/ButtonExtended.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/craft/FlyCrosshair.h"

namespace game {

using namespace Widgets;

namespace {

void PutAt(CanvasRect& rect, Vector2 corner, Vector2 center, float size) {
    rect.SetAnchors(corner, corner);
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchoredPosition(center);
    rect.SetSizeDelta({size, size});
}

GameObject& AddDisc(GameObject& parent, const char* name, const char* glyph, Vector2 center, float size) {
    auto& disc = Panel(parent, name, PanelColor, size / 2);
    PutAt(disc.GetRect(), {1, 0}, center, size);
    auto& icon = Picture(disc.gameObject, "Icon", Glyph(glyph));
    icon.GetRect().Stretch(size * 0.24f, size * 0.24f, size * 0.24f, size * 0.24f);
    return disc.gameObject;
}

void AddStick(GameObject& parent, FlyGameController& controls) {
    auto& stick = Place(parent, "CraftMoveJoystick");
    stick.SetAnchors({0, 0}, {0.38f, 0.7f});
    stick.SetPivot({0, 0});
    stick.SetSizeDelta({});
    stick.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& back = Panel(stick.gameObject, "Background", PanelColor.WithAlpha(0.45f), 90);
    PutAt(back.GetRect(), {0, 0}, {140, 150}, 180);
    auto& handle = Panel(back.gameObject, "Handle", Color(1, 1, 1, 0.85f), 38);
    PutAt(handle.GetRect(), {0.5f, 0.5f}, {}, 76);
    back.isTarget = handle.isTarget = false;
    controls.joystick = stick.gameObject.AddComponent<MoveJoystick>([&](MoveJoystick& made) {
        made.background = back.GetRect();
        made.handle = handle.GetRect();
    });
}

void AddHorizon(GameObject& parent, FlyGameController& controls) {
    auto& aim = Picture(parent, "CraftCrosshair", RimmedGlyph("aim"));
    PutAt(aim.GetRect(), {0.5f, 0.5f}, {0, 60}, 40);
    aim.isTarget = false;
    controls.crosshair = aim.GetRect();
    auto& line = Place(aim.gameObject, "Horizon");
    PutAt(line, {0.5f, 0.5f}, {}, 10);
    for (const float side : {-1.0f, 1.0f}) {
        auto& half = Panel(line.gameObject, "Line", Color(1, 1, 1, 0.7f), 1);
        PutAt(half.GetRect(), {0.5f, 0.5f}, {side * 85, 0}, 1);
        half.GetRect().SetSizeDelta({90, 3});
        half.isTarget = false;
    }
    aim.gameObject.AddComponent<FlyCrosshair>()._horizonLine = Ref<Transform>(line.transform);
}

}  // namespace

GameObject& AddCraftControls(GameObject& screen) {
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    auto& craft = Place(screen, "CraftControls");
    craft.Stretch();
    craft.transform.SetAsFirstSibling();  // the area for looking round lies behind all buttons
    auto& controls = craft.gameObject.AddComponent<FlyGameController>();

    // On a computer the touch controls exist but are invisible, as keys and mouse do the same.
    auto& touch = Place(craft.gameObject, "CraftTouchControls");
    touch.Stretch();
    if (hasKeys) touch.gameObject.AddComponent<CanvasGroup>().alpha = 0;
    AddStick(touch.gameObject, controls);
    auto& look = Place(touch.gameObject, "CraftLookJoystick");
    look.SetAnchors({0.38f, 0}, {1, 1});
    look.SetPivot({1, 0});
    look.SetSizeDelta({});
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    controls.lookJoystick = look.gameObject.AddComponent<LookJoystick>();
    controls.ShootButton =
        AddDisc(look.gameObject, "CraftShootButton", "fire", {-130, 140}, 130).AddComponent<ShootButton>();

    const auto addHeld = [&](const char* name, const char* glyph, const char* key, Vector2 center, float size) {
        GameObject& button = AddDisc(craft.gameObject, name, glyph, center, size);
        AddKey(button, key);
        button.AddComponent<ButtonExtended>();
        return Ref<GameObject>(button);
    };
    controls.nitroButton = addHeld("NitroButton", "rocket", "Shift", {-90, 290}, 96);
    controls.nitroButton->GetComponent<ButtonExtended>()->AddListeners(
        [&controls](Pointer&) { controls.nitro = true; }, [&controls](Pointer&) { controls.nitro = false; });
    controls.rollLeftButton = addHeld("RollLeftButton", "reload", "Z", {-330, 70}, 76);
    controls.rollLeftButton->GetTransform().Find("Icon")->SetLocalScale({-1, 1, 1});
    controls.rollRightButton = addHeld("RollRightButton", "reload", "X", {-240, 70}, 76);
    AddHorizon(craft.gameObject, controls);
    return craft.gameObject;
}

}  // namespace game
