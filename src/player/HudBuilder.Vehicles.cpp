// The way into a vehicle and out of it, and the view of a guided missile.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/scene/SimpleCameraController.h"
#include "player/InCarButton.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/VehicleExitButton.h"
#include "weapons/MissileExplosiveButton.h"

namespace game::HudBuilder {

using namespace Widgets;

static Button& AddDoor(Hud& hud, const char* name, const char* glyph, float x) {
    auto& button = MakeIconButton(hud.screen, name, Glyph(glyph), Accent);
    button.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    button.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {x, 60}, {84, 84});
    AddKey(button.gameObject, "F");
    return button;
}

void AddVehicleButtons(Hud& hud) {
    auto& enter = AddDoor(hud, "InCarButton", "enter", -200);
    hud.main.inCarButton =
        enter.gameObject.AddComponent<InCarButton>([&](InCarButton& button) { button.button = enter; });
    enter.gameObject.SetActive(false);

    auto& leave = AddDoor(hud, "VehicleExitButton", "leave", -20);
    leave.OnClick.Add(leave.gameObject.AddComponent<VehicleExitButton>(), &VehicleExitButton::ExitCar);
    leave.gameObject.SetActive(false);
    hud.view.vehicleView.push_back(leave.gameObject);
}

// Its camera lies over that of the player, who looks round with the same area.
void AddMissileView(Hud& hud) {
    GameObject& eyes = GameObject::Create("MissileCamera");
    eyes.SetActive(false);
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    auto& rig = eyes.AddComponent<CameraRig>();
    hud.view.missileCameraController = eyes.AddComponent<SimpleCameraController>([&](SimpleCameraController& made) {
        made.camera = camera;
        made.virtualCam = rig;
    });

    auto& controls = Place(hud.screen, "MissileControls");
    controls.Stretch();
    controls.transform.SetAsFirstSibling();
    auto& look = Place(controls.gameObject, "MissileLookJoystick");
    look.Stretch();
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    hud.view.lookJoysticks.emplace_back(look.gameObject.AddComponent<LookJoystick>());
    auto& explode = MakeIconButton(controls.gameObject, "MissileExplosiveButton", Glyph("fire"), Danger);
    explode.GetComponent<CanvasRect>()->Pin(lowerRight, {-60, 60}, {120, 120});
    AddKey(explode.gameObject, "Click");
    explode.OnClick.Add(explode.gameObject.AddComponent<MissileExplosiveButton>(), &MissileExplosiveButton::Click);
    controls.gameObject.SetActive(false);
    hud.view.missileView = controls.gameObject;
}

}  // namespace game::HudBuilder
