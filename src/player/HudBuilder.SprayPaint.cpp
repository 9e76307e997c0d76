// The window and the button that choose the colour of the spray can.
#include "player/HudBuilder.h"
#include "core/Glyphs.h"
#include "core/WindowOverGame.h"
#include "engine/platform/Platform.h"
#include "menu/MenuKit.h"
#include "player/KeyCap.h"
#include "player/SprayPaintColorPicker.h"

namespace game::HudBuilder {

using namespace Widgets;

void AddSprayColors(Hud& hud) {
    // The canvas lies above all others of the play screen.
    Image& plate = MenuKit::Window(CreateCanvas("SprayPaint", 26).gameObject, "SprayColors", "Paint", {480, 300});
    GameObject& window = plate.transform.Parent()->gameObject;
    window.SetActive(false);
    window.AddComponent<WindowOverGame>();
    Button& close = MenuKit::IconButton(plate.gameObject, "SprayColorCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {-16, -16}, {64, 64});
    Button& reset = MakeButton(plate.gameObject, "SprayColorResetButton", "Back to red");
    reset.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 28}, {220, 64});

    CanvasRect& place = Place(hud.screen, "SprayColor");
    place.Stretch();
    hud.view.characterView.emplace_back(place.gameObject);
    Button& open = MakeIconButton(place.gameObject, "SprayColorButton", Glyph("brush"), Accent);
    open.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    const bool computer = Platform().device.kind == DeviceKind::Computer;
    open.GetComponent<CanvasRect>()->Pin({0.5f, 0}, computer ? Vector2(290, 20) : Vector2(184, 92), {68, 68});
    AddKey(open.gameObject, "0");
    open.gameObject.SetActive(false);

    hud.screen.AddComponent<SprayPaintColorPicker>([&](SprayPaintColorPicker& picker) {
        picker._defaultColor = Danger;
        picker._colorPicker = MakeColorPicker(plate.gameObject, "SprayColor");
        picker._colorPicker->GetComponent<CanvasRect>()->Pin({0.5f, 0.5f}, {0, 4}, {400, 96});
        picker._colorPickerObject = window;
        picker._colorPickerButton = open;
        picker._resetColorButton = reset;
        picker._closeButton = close;
    });
}

}  // namespace game::HudBuilder
