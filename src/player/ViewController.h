#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/math/Geometry.h"
#include "engine/physics/MovingFloor.h"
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

// Knows what the player on this device controls: the character, a vehicle or a guided missile. Gets the player into
// vehicles and out again, and switches the camera and the controls on the screen.
class ViewController : public NewestSingleton<ViewController> {
public:
    static inline Static<Event<bool>> OnOutFromCar;           // true: the player has left a vehicle
    static inline Static<Event<bool>> OnControllersSwitched;  // true: back to the character
    static inline Static<Event<>> OnExitVehicle, OnEnterVehicle;

    // Controls that are shown only on foot, or only in vehicles.
    std::vector<Ref<GameObject>> characterView, vehicleView;
    Ref<GameObject> flyView, missileView;
    Ref<GameObject> tankCrosshair, lightButton, explosiveButton;
    Ref<SimpleCameraController> missileCameraController, flyVehicleCameraController;
    std::vector<Ref<LookJoystick>> lookJoysticks;

    Ref<IVehicle> vehicle;  // the vehicle that the player is in, also as a passenger; null on foot
    // The same vehicle, if it is a car or an aircraft.
    Ref<Trundor::CarController> activeCarController;
    Ref<FlyController> activeFlyContoller;
    Ref<GuidedMissile> guidedMissile;
    Ref<Transform> currentTarget;    // the player's character, or the vehicle that the player is in
    Ref<Camera> currentCamera;       // the one that shows the game now
    Ref<Camera> mainCamera;          // the camera behind the vehicle that the player used last
    Ref<CarKamikadze> carKamikadze;  // of the current car

    bool IsLocalVehicleViewActive() const { return vehicle || guidedMissile; }
    bool ShouldIgnoreVehicleCameraUIBlocking() const;
    // Whether the player is in a vehicle and the control is one of characterView.
    bool IsHiddenFromDriver(const GameObject& control) const;
    // The body of this device's player, or the vehicle that he is in: offline the body stays where he got in. Needs a
    // player.
    static Transform& PlayerOrVehicle();
    // Where actors hunt the offline player: the character, or the vehicle that the player is in. Null in rooms, and
    // while the player is away.
    Transform* Quarry() const;

    // Gets the player into a vehicle, if a seat is free. In a room this takes a moment, since the server gives out the
    // seats.
    void ActivateCar(IVehicle& wanted, CarEnterTrigger* through = nullptr);
    void ActivateMissile(GuidedMissile& missile);
    // Gets the player out. `fromButton`: the player asked for it, which some vehicles refuse: see
    // IVehicle::HoldsPlayer.
    void ActivateCharacter(bool fromButton);
    // Called by another device when the vehicle of the player with this number has exploded. Ignored if it is whole on
    // this device.
    void ActivateCharacterForSpecificClient(int id);
    void SwitchControllers(bool activateCharacter);
    void EnterVehicle();  // hides the player's avatar on all devices of a room; ExitVehicle shows it again
    void ExitVehicle();
    void AssignVehicleOwnershipToLocalDriver(Transform& driven);  // in a room this device then simulates the vehicle
    std::vector<Ref<GameObject>> PlainVehicleView() const;        // without the buttons of special cars
    void ExplodeCarKamikadze();
    void ActivatePoliceLight();  // switches it on or off
    void ResetTargetToDefault();
    LookJoystick* GetLookJoystick() const;
    void ExitFromVehicle(CarEnterTrigger& trigger);
    std::optional<Pose> PlaceBesideVehicle() const;  // where the player would get out now; empty if there is no ground

    void Start() override;

    static MethodTable Methods();

private:
    Routine WaitForPlayer();
    void ShowPlayersCamera();
    void RememberFloor();
    void StandOnFloor();
    static void HideEnterButton();

    // In and out (ViewController.Vehicles.cpp).
    void SetVehicle(IVehicle* boarded);
    void TakeSeat(int playerId);  // the answer of the seats: sits down, unless the player got no seat
    void TakeBackAsking();
    void SitDown(TarnwickOnline::SeatType seat);
    void OnPlayerDied();

    // A passenger sees only the controls to get out (ViewController.Passenger.cpp).
    bool IsPassenger() const;
    void TrimForPassenger();
    void UndoTrim();
    bool KeepWayOut(GameObject& control);
    void ShowForNow(const Ref<GameObject>& control, bool shown);
    void HideViewSwitchInSoccer();

    // The train or lift on which the player steers a missile or has died, and its place at that moment; null on still
    // ground.
    Ref<MovingFloor> floor;
    Pose floorBefore;

    Ref<IVehicle> asked;        // the vehicle in which the player has asked for a seat, until the answer arrives
    Ref<CarEnterTrigger> door;  // the door through which the player gets in
    std::vector<std::pair<Ref<GameObject>, bool>> trimmed;  // controls hidden from a passenger; whether each was active
};

}  // namespace game
