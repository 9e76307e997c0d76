// The button of the binoculars, and the view through them.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "player/BinocularsButton.h"
#include "player/BinocularsUI.h"
#include "player/DamageRim.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/PlayerMobileInput.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

// A scale at the side of the frame; its marker shows how steeply the player looks.
Ref<CanvasRect> AddTilt(GameObject& frame, float side) {
    auto& scale = Place(frame, side < 0 ? "TiltLeft" : "TiltRight");
    scale.Pin({0.5f, 0.5f}, {side * 250, 0}, {40, 114});
    for (int i = 0; i <= 8; ++i) {
        auto& line = Panel(scale.gameObject, "Line", Color::White.WithAlpha(0.7f), 1);
        line.GetRect().Pin({0.5f, 0}, {0, 18 + float(i) * 9.5f}, {i % 4 == 0 ? 26.0f : 14.0f, 2});
    }
    auto& marker = Panel(scale.gameObject, "Marker", Accent, 3);
    marker.GetRect().SetAnchors({0.5f, 0}, {0.5f, 0});
    marker.GetRect().SetAnchoredPosition({side * 24, 57});
    marker.GetRect().SetSizeDelta({14, 8});
    return marker.GetRect();
}

BinocularsUI& AddView(Hud& hud) {
    auto& holder = Place(hud.main.gameObject, "Binoculars");
    holder.Stretch();
    auto& view = holder.gameObject.AddComponent<BinocularsUI>([&](BinocularsUI& made) {
        auto& dark = Place(holder.gameObject, "Vignette");
        dark.Stretch();
        auto& rim = dark.gameObject.AddComponent<DamageRim>();
        rim.edge = {0.03f, 0.04f, 0.07f, 1};
        rim.width = 0.34f;
        made.vignette = dark.gameObject.AddComponent<CanvasGroup>();
        dark.gameObject.SetActive(false);

        auto& content = Place(holder.gameObject, "Content");
        content.Stretch();
        made.content = content.gameObject;
        auto& frame = Place(content.gameObject, "Frame");
        frame.Pin(middle, {}, {620, 400});
        frame.gameObject.AddComponent<Mask>();
        for (const Vector2 corner : {upperLeft, upperRight, lowerRight, lowerLeft})
            for (const bool upright : {false, true}) {
                auto& line = Panel(frame.gameObject, "Corner", Color::White.WithAlpha(0.9f), 2);
                line.GetRect().Pin(corner, {}, upright ? Vector2(5, 56) : Vector2(56, 5));
            }
        auto& cross = Picture(frame.gameObject, "Cross", RimmedGlyph("aim"));
        cross.GetRect().Pin(middle, {}, {54, 54});
        cross.color = Color::White.WithAlpha(0.85f);
        made.lookAngleDisplayRect_L = AddTilt(frame.gameObject, -1);
        made.lookAngleDisplayRect_R = AddTilt(frame.gameObject, 1);
        auto& distance = Label(frame.gameObject, "Distance", "", 30);
        distance.GetRect().Pin({0.5f, 0}, {0, 22}, {200, 40});
        distance.outline = 2;
        made.distanceText = distance;
        auto& white = Panel(frame.gameObject, "Flash", Color::White.WithAlpha(0.5f), 1);
        white.GetRect().Stretch();
        auto& flash = white.gameObject.AddComponent<CanvasGroup>();
        white.gameObject.SetActive(false);
        made.unfoldingAnimationUI = frame.gameObject.AddComponent<UnfoldingAnimationUI>();
        made.unfoldingAnimationUI->_unfoldingElements = {{frame, flash, 50, 400}};
        content.gameObject.SetActive(false);
    });
    for (Graphic* part : holder.GetComponentsInChildren<Graphic>(true)) part->isTarget = false;
    return view;
}

}  // namespace

void AddBinoculars(Hud& hud) {
    LookJoystick* area = hud.view.lookJoysticks.front().Get();
    auto& disc = Panel(hud.screen, "BinocularsButton");
    disc.GetRect().Pin(upperLeft, {20, -164}, {64, 64});
    auto& icon = Picture(disc.gameObject, "Icon", Glyph("binoculars"));
    icon.GetRect().Stretch(12, 12, 12, 12);
    AddKey(disc.gameObject, "P");
    auto& pressed = disc.gameObject.AddComponent<ButtonExtended>();
    BinocularsUI& view = AddView(hud);
    disc.gameObject.AddComponent<BinocularsButton>([&](BinocularsButton& button) {
        button._button = pressed;
        button._binocularsUI = view;
        button._lookJoystick = *area;
        button._moveJoystick = hud.screen.GetComponent<PlayerMobileInput>()->joystick;
        for (const char* name : {"WeaponPanel", "Crosshair", "Fuel", "Catalogue"})
            if (Transform* part = hud.screen.GetTransform().Find(name))
                button._objectsToHide.emplace_back(part->gameObject);
        // The other controls are invisible on a computer anyway.
        if (Platform().device.kind == DeviceKind::Computer) return;
        for (Transform* control : area->transform.Children()) button._objectsToHide.emplace_back(control->gameObject);
    });
    // Hidden first, as that shows again what the binoculars hide.
    hud.view.characterView.insert(hud.view.characterView.begin(), Ref<GameObject>(disc.gameObject));
}

}  // namespace game::HudBuilder
