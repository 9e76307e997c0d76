#include "vehicles/GameController.h"

#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "online/vehicles/CarCanvas.h"
#include "player/LocalPlayer.h"
#include "player/MobileUICar.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"
#include "vehicles/CarController.h"
#include "vehicles/Horse.h"
#include "vehicles/TrailerController.h"
#include "vehicles/control/UserInput.h"
#include "vehicles/kit/Settings.h"

namespace game::Trundor {

static void Show(const auto& control, bool on) {
    if (!control) return;
    if constexpr (requires { control->gameObject; })
        control->gameObject.SetActive(on);
    else
        control->SetActive(on);
}

void GameController::Wake() { instance = Ref<GameController>(this); }

InitializePlayer* GameController::SetCar(CarController& car, SeatType seat) {
    currentSeatType = seat;
    TakeCar(&car);
    Player1 = Ref<InitializePlayer>(UpdateSelectedCar(Player1.Get(), &car));
    return Player1.Get();
}

void GameController::SetVehiclePlayerControllerActive(bool active) {
    if (Player1 && Player1->transform.ChildCount()) Player1->transform.Child(0).gameObject.SetActive(active);
}

InitializePlayer* GameController::UpdateSelectedCar(InitializePlayer* player, Car* selected) {
    auto* car = dynamic_cast<CarController*>(selected);
    if (!car) return player;
    Show(TankUi, false);
    Show(carUi, false);
    Show(roomCanvas, false);
    Show(_stationaryWeaponUI, car->IsWeapon);
    if (car->IsWeapon) return nullptr;

    player = BindPlayer(player, *car, B::ResourcesSettings().PlayerControllerPrefab_ForMobile);
    if (!player) return nullptr;
    if (auto* input = player->GetComponentInChildren<UserInput>(true)) {
        input->BindTheRest();
        input->OnSetPause(currentSeatType != SeatType::Driver);  // only the driver can use the driving keys
    }
    const bool tank = car->Tag() == "Vehicles" || car->isCharacter || currentSeatType == SeatType::Rifleman;
    player->EnableCamera();
    ShowControls(*car, tank);
    if (currentSeatType == SeatType::Rifleman) {  // a gunner turns only his gun
        Show(tankUiDynamicJoystick, false);
        if (roomCanvas) roomCanvas->ShowFor(currentSeatType);
    }
    if (tank && currentSeatType == SeatType::Rifleman) player->DisableCamera();
    return player;
}

void GameController::ShowControls(const CarController& car, bool tank) {
    const bool drives = currentSeatType == SeatType::Driver, rides = currentSeatType == SeatType::Passenger;
    const UserInputManager* input = UserInputManager::Instance();
    const bool hasKeys = input && input->PlatformType() == PlatformType::PC;
    Show(tankUiDynamicJoystick, !hasKeys && tank && drives);
    Show(tankShootButton, tank && !rides);
    if (tank) Show(crosshair, currentSeatType == SeatType::Rifleman);
    if (tank) Show(characterThings, car.Tag() != "Vehicles");
    const bool horse = dynamic_cast<const Horse*>(&car);
    LoggerHelper::Log(horse ? "car is Horse" : "car is not Horse");
    UpdatePassengerVehicleUi(rides, tank, car.Tag() == "Car" && !tank, car.IsPublicTransport(),
                             horse ? VehicleType::Horse : VehicleType::Car);
}

void GameController::ShowTankControls(SeatType seat, IVehicle::VehicleType type) {
    currentSeatType = seat;
    const UserInputManager* input = UserInputManager::Instance();
    const bool hasKeys = input && input->PlatformType() == PlatformType::PC;
    Show(_stationaryWeaponUI, false);
    Show(carUi, false);
    Show(TankUi, true);
    Show(tankUiDynamicJoystick, !hasKeys && seat == SeatType::Driver);
    Show(characterThings, false);
    if (_mobileUICar) _mobileUICar->Hide();
    if (!roomCanvas) return;
    roomCanvas->ShowFor(seat);
    roomCanvas->SetButtons(seat, type);
}

static void ShowAllNamed(Transform& root, std::string_view name, bool on) {
    if (std::ranges::equal(root.Name(), name, {}, ::tolower, ::tolower)) root.gameObject.SetActive(on);
    for (Transform* child : root.Children()) ShowAllNamed(*child, name, on);
}

void GameController::UpdatePassengerVehicleUi(bool isPassenger, bool isTank, bool isCar, bool isPublicTransport,
                                              VehicleType type) {
    Show(TankUi, isTank);
    if (TankUi && isTank)
        for (const char* part : {"Controls", "Shoot Button", "ButtonsPanel", "character things"})
            SetDirectChildActive(&TankUi->GetTransform(), part, !isPassenger);
    Show(carUi, isCar);
    if (carUi && isCar) {
        Transform& controls = carUi->GetTransform();
        // Only free building in a room has the buttons that reset the car and change the view.
        const bool inRoom = GameStatus::IsOnline() && !ModeRules::Current().HasRoles();
        const bool resets = inRoom && !isPassenger && !isPublicTransport;
        SetDirectChildActive(&controls, "Controls", !isPassenger);
        SetDirectChildActive(&controls, "ButtonsPanel", !isPassenger);
        ShowAllNamed(controls, "ChangeView", resets && ModeRules::Current().ChangesView());
        ShowAllNamed(controls, "ResetCar", resets);
    }
    if (!_mobileUICar) return;
    isCar ? _mobileUICar->Show(type != VehicleType::Horse) : _mobileUICar->Hide();
}

bool GameController::OwnsVehicle(const VehicleController& vehicle) const {
    return dynamic_cast<const CarController*>(&vehicle) || dynamic_cast<const TrailerController*>(&vehicle);
}

Vector3 GameController::PlayerPosition() const {
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->TargetTransform().Position() : Vector3();
}

}  // namespace game::Trundor
