#include "vehicles/control/CarControls.h"

#include "core/Glyphs.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "online/vehicles/CarCanvas.h"
#include "player/KeyCap.h"
#include "player/MobileUICar.h"
#include "player/OnScreenButtonCustom.h"
#include "player/ViewController.h"
#include "vehicles/BikeController.h"
#include "vehicles/GameController.h"
#include "vehicles/control/AccelerometerControl.h"
#include "vehicles/control/DrivingHelp.h"
#include "vehicles/control/MobileButtonsPanel.h"
#include "vehicles/control/MobileUI.h"
#include "vehicles/control/SteerWheelControlUI.h"
#include "vehicles/control/TrailerButton.h"
#include "vehicles/tank/TankControls.h"

namespace game::Trundor {

using namespace Widgets;

namespace {

// Adds a button that presses one of the driver's keys for as long as a finger holds it.
GameObject& AddPedal(GameObject& parent, const char* name, const char* glyph, const char* control, Vector2 corner,
                     Vector2 center, float size, float turn = 0) {
    auto& disc = Panel(parent, name, PanelColor, size / 2);
    disc.GetRect().SetAnchors(corner, corner);
    disc.GetRect().SetPivot({0.5f, 0.5f});
    disc.GetRect().SetAnchoredPosition(center);
    disc.GetRect().SetSizeDelta({size, size});
    auto& icon = Picture(disc.gameObject, "Icon", Glyph(glyph));
    icon.GetRect().Stretch(size * 0.24f, size * 0.24f, size * 0.24f, size * 0.24f);
    icon.transform.SetLocalEulerAngles({0, 0, turn});
    disc.gameObject.AddComponent<OnScreenButtonCustom>().controlPath = control;
    return disc.gameObject;
}

// Adds the other ways to steer, which the player can choose in place of the arrows: a wheel, and tilting the device.
void AddOtherSteering(GameObject& area, GameObject& arrows) {
    constexpr const char* steering = "<Gamepad>/leftStick/x";
    auto& wheel = Place(area, "Wheel");
    wheel.Pin({0, 0}, {60, 40}, {230, 230});
    auto& rim = Picture(wheel.gameObject, "Rim", Glyph("steering wheel"));
    rim.GetRect().Stretch();
    rim.color = Color(1, 1, 1, 0.9f);
    rim.isTarget = true;
    rim.gameObject.AddComponent<SteerWheelControlUI>().controlPath = steering;
    std::vector<Ref<GameObject>> ways{Ref<GameObject>(arrows), Ref<GameObject>(wheel.gameObject)};
    // A device without a sensor reports for ever that it lies flat.
    if (Input().Acceleration() != Vector3::Down) {
        auto& tilt = Place(area, "Tilt");
        tilt.gameObject.AddComponent<AccelerometerControl>().controlPath = steering;
        ways.emplace_back(tilt.gameObject);
    }

    auto& next = MakeButton(area, "SteeringButton", "");
    next.GetComponent<CanvasRect>()->Pin({0, 0}, {330, 40}, {110, 64});
    area.AddComponent<MobileUI>([&](MobileUI& choice) {
        choice.SelectNextControl = next;
        choice.CurrentControlText = Ref<Text>(next.GetComponentInChildren<Text>(true));
        choice.AllControls = std::move(ways);
    });
}

// Shows the buttons with which the rider of a two-wheeler leans over the front wheel or back.
class LeanButtons : public Component {
public:
    Ref<GameObject> forward, back;

    void Update() override {
        const ViewController* view = ViewController::Instance();
        const bool rides = view && dynamic_cast<BikeController*>(view->activeCarController.Get());
        for (const Ref<GameObject>& button : {forward, back})
            if (button->ActiveSelf() != rides) button->SetActive(rides);
    }
};

// Adds buttons for actions that otherwise have only a key.
void AddKeysOfDriver(GameObject& area) {
    constexpr Vector2 left{0, 0}, right{1, 0};
    AddPedal(area, "TurnSignalLeftButton", "back", "<Keyboard>/q", left, {350, 150}, 58);
    AddPedal(area, "CarAlarmButton", "warning", "<Keyboard>/x", left, {416, 150}, 58);
    AddPedal(area, "TurnSignalRightButton", "back", "<Keyboard>/e", left, {482, 150}, 58, 180);
    AddPedal(area, "CarLightsButton", "sun", "<Keyboard>/l", left, {416, 216}, 58);  // the speedometer ends the row
    auto& lean = area.AddComponent<LeanButtons>();
    lean.forward = AddPedal(area, "LeanForwardButton", "rise", "<Keyboard>/numpad8", right, {-390, 200}, 70);
    lean.back = AddPedal(area, "LeanBackButton", "rise", "<Keyboard>/numpad2", right, {-390, 110}, 70, 180);
}

}  // namespace

void AddCarControls(GameObject& screen, std::vector<Ref<GameObject>>& shown) {
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    auto& set = Place(screen, "CarControls");
    set.Stretch();
    auto& pedals = Place(set.gameObject, "Controls");
    pedals.Stretch();
    // Invisible on a computer: the keys do the same.
    if (hasKeys) pedals.gameObject.AddComponent<CanvasGroup>().alpha = 0;
    GameObject& area = pedals.gameObject;
    constexpr Vector2 left{0, 0}, right{1, 0};
    auto& arrows = Place(area, "Arrows");
    arrows.Stretch();
    AddPedal(arrows.gameObject, "SteerLeftButton", "rise", "<Keyboard>/a", left, {110, 120}, 120, 90);
    AddPedal(arrows.gameObject, "SteerRightButton", "rise", "<Keyboard>/d", left, {250, 120}, 120, -90);
    if (!hasKeys) {
        AddOtherSteering(area, arrows.gameObject);
        AddKeysOfDriver(area);
    }
    AddPedal(area, "GasButton", "rise", "<Keyboard>/w", right, {-110, 150}, 140);
    AddPedal(area, "BrakeButton", "rise", "<Keyboard>/s", right, {-270, 110}, 110, 180);
    AddPedal(area, "HandBrakeButton", "lock", "<Keyboard>/space", right, {-270, 240}, 84);
    GameObject& nitro = AddPedal(area, "CarNitroButton", "rocket", "<Keyboard>/f", right, {-110, 290}, 90);

    auto& buttons = Place(set.gameObject, "ButtonsPanel");
    buttons.Stretch();
    buttons.gameObject.AddComponent<MobileButtonsPanel>().RectTR = buttons;
    const auto addButton = [&](const char* name, const char* glyph, const char* key, const char* control, float x) {
        GameObject& made = AddPedal(buttons.gameObject, name, glyph, control, {0.5f, 0}, {x, 46}, 60);
        made.AddComponent<Button>();  // a gamepad can only choose buttons
        AddKey(made, key);
        return Ref<GameObject>(made);
    };
    addButton("ChangeView", "camera", "C", "<Keyboard>/c", -156);
    addButton("ResetCar", "reload", "R", "<Keyboard>/r", 156);
    buttons.gameObject.AddComponent<TrailerButton>().button =
        addButton("HitchButton", "trailer", "T", "<Keyboard>/t", 232);
    AddDrivingHelp(set.gameObject);
    shown.emplace_back(set.gameObject);

    GameObject::Create("VehicleController").AddComponent<GameController>([&](GameController& made) {
        AddTankControls(screen, shown, made);
        TarnwickOnline::AddCarCanvas(screen, shown, made);
        made.carUi = set.gameObject;
        made._mobileUICar =
            set.gameObject.AddComponent<MobileUICar>([&](MobileUICar& panel) { panel._nitroButton = nitro; });
    });
}

}  // namespace game::Trundor
