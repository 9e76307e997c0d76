#include "online/vehicles/kit/GameController.h"

#include <cmath>

#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "online/vehicles/kit/BikeController.h"
#include "online/vehicles/kit/CameraController.h"
#include "online/vehicles/kit/UserInput.h"
#include "player/LocalPlayer.h"
#include "vehicles/CarController.h"
#include "vehicles/TrailerController.h"
#include "vehicles/control/PlayerTemplate.h"
#include "vehicles/tank/TankKit.h"

namespace game::TrundorCOnline {

// Used on all platforms, as the canvas has the controls for each of them.
static const ResourceMaker<GameObject> playerOfScene("Vehicles/PlayerOfScene", [] {
    GameObject* player = Trundor::MakePlayerTemplate<UserInput, CameraController>("PlayerOfScene");
    for (Trundor::CameraPreset& view : player->GetComponentInChildren<CameraController>(true)->CameraPresets)
        view.SetRotationSpeed = 5;  // part of the way in a second; the common camera counts degrees a pixel
    return player;
});

void GameController::SetCar(Trundor::Car& car) {
    TakeCar(&car);
    UpdateSelectedCars();
    if (auto* bike = dynamic_cast<BikeController*>(&car)) bike->SetActivePlayerModel(true);
}

void GameController::UpdateSelectedCars() {
    Player1 = Ref<Trundor::InitializePlayer>(UpdateSelectedCar(Player1.Get(), PlayerCar1.Get()));
}

Trundor::InitializePlayer* GameController::UpdateSelectedCar(Trundor::InitializePlayer* player, Trundor::Car* car) {
    if (!car) return player;
    player = BindPlayer(player, *car, Ref<GameObject>(Resources().Load<GameObject>("Vehicles/PlayerOfScene")));
    if (player && player->IsInitialized) Log::Info(Format("Player for {0} is initialized", car->Name()));
    const bool tank = car->Tag() == "Vehicles";
    if (TankUi) TankUi->SetActive(tank);
    if (carUi) carUi->SetActive(!tank);
    if (!tank) UpdateCarUiButtons();
    auto* turret = tank && player ? car->GetComponentInChildren<TankKit::Turret>(true) : nullptr;
    if (turret && !turret->cam && player->baseCamera) turret->cam = player->baseCamera->transform;
    return player;
}

// Shows the buttons for changing the view and resetting the car only in rooms.
void GameController::UpdateCarUiButtons() {
    const bool shown = GameStatus::IsOnline() && !ModeRules::Current().HasRoles();
    Transform* controls = carUi ? &carUi->GetTransform() : nullptr;
    SetDirectChildActive(controls, "ChangeView", shown && ModeRules::Current().ChangesView());
    SetDirectChildActive(controls, "ResetCar", shown);
}

void GameController::ChangeTimeScale(float delta) {
    Time().SetScale(std::clamp(Time().Scale() + delta, 0.1f, 2.0f));
    if (!TimeScaleText) return;
    TimeScaleText->gameObject.SetActive(std::abs(Time().Scale() - 1) > 1e-5f);
    TimeScaleText->SetText(Format("Time scale: {0}", Time().Scale()));
}

void GameController::Update() {
    if (Input().Pressed(Key::F2)) TryResetCar();
    if (Input().Pressed(Key::F3)) GetScenes().Load(gameObject.GetScene().Path());
    if (Input().Pressed(Key::N)) SetNextCar();
    if (Input().Pressed(Key::Equals)) ChangeTimeScale(0.1f);
    if (Input().Pressed(Key::Minus)) ChangeTimeScale(-0.1f);
}

// Leaves out the cars and trailers of the game itself, which have a controller of their own.
bool GameController::OwnsVehicle(const Trundor::VehicleController& vehicle) const {
    return !dynamic_cast<const Trundor::CarController*>(&vehicle) &&
           !dynamic_cast<const Trundor::TrailerController*>(&vehicle);
}

Vector3 GameController::PlayerPosition() const {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->TargetTransform().Position() : Vector3();
}

}  // namespace game::TrundorCOnline
