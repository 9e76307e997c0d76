// The buttons to get into and out of a vehicle, and the view of a guided missile.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "player/InCarButton.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/UIScaler.h"
#include "player/VehicleExitButton.h"
#include "scene/SimpleCameraController.h"
#include "vehicles/control/CarControls.h"
#include "vehicles/craft/CraftControls.h"
#include "weapons/MissileExplosiveButton.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

Button& AddVehicleButton(GameObject& parent, const char* name, const char* glyph, const char* key, float x) {
    auto& button = MakeIconButton(parent, name, Glyph(glyph), Accent);
    button.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    button.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {x, 44}, {84, 84});
    AddKey(button.gameObject, key);
    return button;
}

GameObject& AddExit(GameObject& parent) {
    auto& leave = AddVehicleButton(parent, "VehicleExitButton", "leave", "G", -20);
    leave.OnClick.Add(leave.gameObject.AddComponent<VehicleExitButton>(), &VehicleExitButton::ExitCar);
    return leave.gameObject;
}

// Adds a camera that follows a target from behind and covers the view of the player's camera. It is off at first.
Camera& AddChaseCamera(const char* name, Transform* parent = nullptr) {
    GameObject& eyes = GameObject::Create(name, parent);
    eyes.SetActive(false);
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    eyes.AddComponent<CameraRig>();
    return camera;
}

SimpleCameraController& AddChaseController(const char* name) {
    Camera& camera = AddChaseCamera(name);
    return camera.gameObject.AddComponent<SimpleCameraController>([&](SimpleCameraController& made) {
        made.camera = camera;
        made.virtualCam = Ref<CameraRig>(camera.GetComponent<CameraRig>());
        made.virtualCam->rollsAlong = true;
    });
}

}  // namespace

void AddVehicleButtons(Hud& hud) {
    auto& enter = AddVehicleButton(hud.screen, "InCarButton", "enter", "F", -240);
    hud.main.inCarButton =
        enter.gameObject.AddComponent<InCarButton>([&](InCarButton& button) { button.button = enter; });
    enter.transform.Find("Icon")->gameObject.AddComponent<UIScaler>();
    enter.gameObject.SetActive(false);

    // Adds a button that only some vehicles have, above the exit button.
    const auto special = [&](const char* name, const char* glyph, const char* key, float y, Color color, auto onClick) {
        auto& button = MakeIconButton(hud.screen, name, Glyph(glyph), color);
        button.GetComponent<CanvasRect>()->Pin({1, 0.5f}, {-30, y}, {64, 64});
        AddKey(button.gameObject, key);
        button.OnClick.Add(hud.view, onClick);
        return Ref<GameObject>(button.gameObject);
    };
    hud.view.lightButton =
        special("PoliceLightButton", "siren", "J", 150, PanelColor, &ViewController::ActivatePoliceLight);
    hud.view.explosiveButton =
        special("CarExplosiveButton", "grenade", "K", 224, Danger, &ViewController::ExplodeCarKamikadze);
    auto& crosshair = Picture(hud.screen, "TankCrosshair", RimmedGlyph("aim"));
    At(crosshair, middle, {}, 44);
    crosshair.isTarget = false;
    hud.view.tankCrosshair = crosshair.gameObject;
    hud.view.vehicleView = {AddExit(hud.screen), hud.view.lightButton, hud.view.explosiveButton,
                            hud.view.tankCrosshair};
    Trundor::AddCarControls(hud.screen, hud.view.vehicleView);
    for (const Ref<GameObject>& control : hud.view.vehicleView) control->SetActive(false);

    GameObject& craft = AddCraftControls(hud.screen);
    AddExit(craft);
    craft.SetActive(false);
    hud.view.flyView = craft;
    hud.view.flyVehicleCameraController = AddChaseController("CraftCamera");
    // With a longer delay a craft that flies backwards would run into its camera.
    hud.view.flyVehicleCameraController->virtualCam->followTime = 0.08f;
}

// Adds the controls of a guided missile. The look area steers it.
void AddMissileView(Hud& hud) {
    hud.view.missileCameraController = AddChaseController("MissileCamera");

    auto& controls = Place(hud.screen, "MissileControls");
    controls.Stretch();
    controls.transform.SetAsFirstSibling();
    auto& look = Place(controls.gameObject, "MissileLookJoystick");
    look.Stretch();
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    hud.view.lookJoysticks.emplace_back(look.gameObject.AddComponent<LookJoystick>());
    auto& explode = MakeIconButton(controls.gameObject, "MissileExplosiveButton", Glyph("grenade"), Danger);
    explode.GetComponent<CanvasRect>()->Pin(lowerRight, {-60, 60}, {120, 120});
    AddKey(explode.gameObject, "Click");
    explode.OnClick.Add(explode.gameObject.AddComponent<MissileExplosiveButton>(), &MissileExplosiveButton::Click);
    controls.gameObject.SetActive(false);
    hud.view.missileView = controls.gameObject;
}

}  // namespace game::HudBuilder
