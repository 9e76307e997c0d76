#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/math/Geometry.h"
#include "engine/render/Camera.h"

namespace game {

class CarEnterTrigger;
class CarKamikadze;
class FlyController;
class GuidedMissile;
class IVehicle;
class LookJoystick;
class SimpleCameraController;
namespace TarnwickOnline {
enum class SeatType;
}
namespace Trundor {
class CarController;
}

// Knows what the player on this device controls: his character, a vehicle or a guided missile. It gets him into
// vehicles and out again, and switches the camera and the controls on the screen.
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

    Ref<IVehicle> vehicle;  // the one he is in, also as a passenger
    // The same vehicle, if it is a car or an aircraft.
    Ref<Trundor::CarController> activeCarController;
    Ref<FlyController> activeFlyContoller;
    Ref<GuidedMissile> guidedMissile;
    Ref<Transform> currentTarget;    // the player's character, or what he is in
    Ref<Camera> currentCamera;       // the one that shows the game now
    Ref<Camera> mainCamera;          // behind the vehicle that the player used last
    Ref<CarKamikadze> carKamikadze;  // of the current car

    bool IsLocalVehicleViewActive() const { return vehicle || guidedMissile; }
    bool ShouldIgnoreVehicleCameraUIBlocking() const;
    bool IsHiddenFromDriver(const GameObject& control) const;  // it is one of characterView, and he is in a vehicle
    // Where actors hunt the offline player: himself, or what he drives. Null while he is away, and in rooms.
    Transform* Quarry() const;

    // Gets the player into a vehicle, if a seat is free. In a room this takes a moment, since the server gives out the
    // seats.
    void ActivateCar(IVehicle& wanted, CarEnterTrigger* through = nullptr);
    void ActivateMissile(GuidedMissile& missile);
    // Gets him out. `fromButton`: by his own wish, which some vehicles refuse: see IVehicle::HoldsPlayer.
    void ActivateCharacter(bool fromButton);
    // Another device says that the vehicle of the player with this number has exploded. Ignored if it is whole here.
    void ActivateCharacterForSpecificClient(int id);
    void SwitchControllers(bool activateCharacter);
    void EnterVehicle();  // hides his avatar on all devices of a room, and ExitVehicle shows it again
    void ExitVehicle();
    void AssignVehicleOwnershipToLocalDriver(Transform& driven);  // in a room his device simulates what he drives
    std::vector<Ref<GameObject>> PlainVehicleView() const;        // without the buttons of special cars
    void ExplodeCarKamikadze();
    void ActivatePoliceLight();  // or turns it off
    void ResetTargetToDefault();
    LookJoystick* GetLookJoystick() const;
    void ExitFromVehicle(CarEnterTrigger& trigger);
    std::optional<Pose> PlaceBesideVehicle() const;  // where he would get out now, if there is ground

    void Start() override;

    static MethodTable Methods();

private:
    Routine WaitForPlayer();
    void ShowPlayersCamera();
    static void HideEnterButton();

    // In and out (ViewController.Vehicles.cpp).
    void SetVehicle(IVehicle* boarded);
    void TakeSeat(int playerId);  // or go without
    void TakeBackAsking();
    void SitDown(TarnwickOnline::SeatType seat);
    void OnPlayerDied();

    // A passenger sees nothing but the way out (ViewController.Passenger.cpp).
    bool IsPassenger() const;
    void TrimForPassenger();
    void UndoTrim();
    bool KeepWayOut(GameObject& control);
    void ShowForNow(const Ref<GameObject>& control, bool shown);
    void HideViewSwitchInSoccer();

    Ref<IVehicle> asked;                                    // he has asked for a seat in it and waits for the answer
    Ref<CarEnterTrigger> door;                              // where he gets in
    std::vector<std::pair<Ref<GameObject>, bool>> trimmed;  // controls hidden from a passenger; whether each was active
};

}  // namespace game
