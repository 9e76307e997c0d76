#include "online/vehicles/CarCanvas.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "player/LookJoystick.h"
#include "player/ShootButton.h"
#include "vehicles/GameController.h"

namespace game::TarnwickOnline {

using namespace Widgets;

namespace {

class BrakeButton : public Component, public HandlesPress {
public:
    void OnPointerDown(Pointer&) override { GetComponentInParent<CarCanvas>(true)->SetBreakActive(true); }
    void OnPointerUp(Pointer&) override {
        GetComponentInParent<CarCanvas>(true)->SetBreakActive(Canvases().IsPressed(gameObject));
    }
};

}  // namespace

void CarCanvas::ShowFor(IVehicle::SeatType seat) {
    gameObject.SetActive(true);
    for (const Ref<GameObject>& control : ofVehicle) control->SetActive(seat != IVehicle::SeatType::Rifleman);
}

void CarCanvas::SetButtons(IVehicle::SeatType seat, IVehicle::VehicleType type) {
    const bool shoots = seat == IVehicle::SeatType::Rifleman ||
                        (seat == IVehicle::SeatType::Driver && type == IVehicle::VehicleType::Tank);
    if (_shootButton) _shootButton->SetActive(shoots);
}

void AddCarCanvas(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles) {
    auto& place = Place(screen, "RoomTankControls");
    place.Stretch();
    place.transform.SetAsFirstSibling();  // below all buttons
    std::vector<Ref<GameObject>> ofVehicle;
    auto& look = Place(place.gameObject, "GunLookJoystick");
    look.Stretch();
    look.gameObject.AddComponent<Image>().color = Color::Clear;
    auto& area = look.gameObject.AddComponent<LookJoystick>();
    if (vehicles.tankShootButton) vehicles.tankShootButton->_lookJoystick = area;
    auto& plate = Panel(place.gameObject, "TankHealth", PanelColor, 14);
    plate.isTarget = false;
    plate.GetRect().Pin({0.5f, 0}, {0, 16}, {118, 48});
    auto& icon = Picture(plate.gameObject, "Icon", Glyph("heart"));
    icon.GetRect().Pin({0, 0.5f}, {12, 0}, {28, 28});
    auto& label = Label(plate.gameObject, "Health", "100", 26);
    label.GetRect().Stretch(40, 0, 8, 0);
    ofVehicle.emplace_back(plate.gameObject);
    if (Platform().device.kind != DeviceKind::Computer) {
        auto& brake = Panel(place.gameObject, "TankBrakeButton", PanelColor, 42);
        brake.GetRect().Pin({1, 0}, {-230, 60}, {84, 84});
        Picture(brake.gameObject, "Icon", Glyph("lock")).GetRect().Stretch(22, 22, 22, 22);
        brake.gameObject.AddComponent<BrakeButton>();
        ofVehicle.emplace_back(brake.gameObject);
    }
    vehicles.roomCanvas = place.gameObject.AddComponent<CarCanvas>([&](CarCanvas& canvas) {
        canvas._healthLabel = label;
        canvas.ofVehicle = std::move(ofVehicle);
        if (vehicles.tankShootButton) canvas._shootButton = vehicles.tankShootButton->gameObject;
    });
    shown.emplace_back(place.gameObject);
}

}  // namespace game::TarnwickOnline
