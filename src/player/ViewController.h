#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"

namespace game {

class CarEnterTrigger;
class CarKamikadze;
class FlyController;
class GuidedMissile;
class LookJoystick;
class SimpleCameraController;
namespace TarnwickOnline {
class VehicleSeats;
}
namespace Trundor {
class CarController;
}

// Decides what the player controls: his character, a car, a craft or a missile. It swaps the controls and the camera,
// and tells the others where the player is.
class ViewController : public NewestSingleton<ViewController> {
public:
    static inline Static<Event<bool>> OnOutFromCar;           // true: the player has left a vehicle
    static inline Static<Event<bool>> OnControllersSwitched;  // true: back to the character
    static inline Static<Event<>> OnExitVehicle, OnEnterVehicle;

    std::vector<Ref<GameObject>> characterView, vehicleView;  // controls that belong to the one or the other
    Ref<GameObject> flyView, missileView;
    Ref<GameObject> tankCrosshair, lightButton, explosiveButton;
    Ref<SimpleCameraController> missileCameraController, flyVehicleCameraController;
    std::vector<Ref<LookJoystick>> lookJoysticks;

    Ref<Trundor::CarController> activeCarController;
    Ref<FlyController> activeFlyContoller;
    Ref<GuidedMissile> guidedMissile;
    Ref<Transform> currentTarget;    // where the player is
    Ref<Camera> currentCamera;       // that shows the game
    Ref<Camera> mainCamera;          // behind the vehicle that the player used last
    Ref<CarKamikadze> carKamikadze;  // of the current car

    bool IsLocalVehicleViewActive() const { return activeCarController || activeFlyContoller || guidedMissile; }
    bool ShouldIgnoreVehicleCameraUIBlocking() const;
    // Where actors hunt the offline player: himself, or what he drives. Null while he is away, and in rooms.
    Transform* Quarry() const;

    // Refused while no seat is free.
    void ActivateCar(Trundor::CarController* controller, FlyController* flyController);
    void ActivateMissile(GuidedMissile& missile);
    // From the exit button it is refused while the ridden actor fights.
    void ActivateCharacter(bool fromButton);
    void ActivateCharacterForSpecificClient(int id);  // on the device of the player with this number
    void SwitchControllers(bool activateCharacter);
    void EnterVehicle();  // tells the room, which hides his avatar meanwhile
    void ExitVehicle();
    void AssignVehicleOwnershipToLocalDriver(Trundor::CarController& car);  // in a room he simulates what he drives
    void ExplodeCarKamikadze();
    void ActivatePoliceLight();  // or turns it off
    void ResetTargetToDefault();
    LookJoystick* GetLookJoystick() const;
    void ExitFromVehicle(CarEnterTrigger& trigger);

    void Start() override { StartRoutine(WaitForPlayer()); }

    static MethodTable Methods();

private:
    using Seats = TarnwickOnline::VehicleSeats;

    Routine WaitForPlayer();
    void LetGo(Trundor::CarController& car);
    void ShowPlayersCamera();

    // Getting in (ViewController.Vehicles.cpp). Taking a seat answers whether the player sees something from there.
    void TakeCar(Trundor::CarController& car);
    bool TakeSeat(Trundor::CarController& car);
    bool TakeSeatOfRoom(Trundor::CarController& car);
    bool SeeAsDriver(Trundor::CarController& car);
    void SeeThroughTurret(Trundor::CarController& car, int gunner);
    void SetVehiclePlayerControllerActive(bool active);
    void ShowButtonsOf(Trundor::CarController& car);
    void TakeCraft(FlyController& craft);
    void SetFlyPassengerCameraActive(bool active);

    // A passenger sees nothing but the way out (ViewController.Passenger.cpp).
    bool IsPassenger() const;
    void TrimForPassenger();
    void UndoTrim();
    bool KeepWayOut(GameObject& control);
    void ShowForNow(const Ref<GameObject>& control, bool shown);
    void HideViewSwitchInSoccer();

    std::vector<std::pair<Ref<GameObject>, bool>> trimmed;  // with whether it was active before
};

}  // namespace game
