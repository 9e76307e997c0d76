#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"
#include "vehicles/IVehicle.h"

namespace game {

class CarEnterTrigger;
class CarKamikadze;
class FlyController;
class GuidedMissile;
class LookJoystick;
class SimpleCameraController;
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

    Ref<IVehicle> vehicle;  // that he is in
    // The same, if it is one of these.
    Ref<Trundor::CarController> activeCarController;
    Ref<FlyController> activeFlyContoller;
    Ref<GuidedMissile> guidedMissile;
    Ref<Transform> currentTarget;    // where the player is
    Ref<Camera> currentCamera;       // that shows the game
    Ref<Camera> mainCamera;          // behind the vehicle that the player used last
    Ref<CarKamikadze> carKamikadze;  // of the current car

    bool IsLocalVehicleViewActive() const { return vehicle || guidedMissile; }
    bool ShouldIgnoreVehicleCameraUIBlocking() const;
    bool IsHiddenFromDriver(const GameObject& control) const;  // while he drives
    // Where actors hunt the offline player: himself, or what he drives. Null while he is away, and in rooms.
    Transform* Quarry() const;

    // Boards it, through this door. In a room he is in it once the server has given him a seat; refused while none is
    // free.
    void ActivateCar(IVehicle& wanted, CarEnterTrigger* through = nullptr);
    void ActivateMissile(GuidedMissile& missile);
    // From the exit button it is refused while the ridden actor fights.
    void ActivateCharacter(bool fromButton);
    // For the player with this number: his vehicle has burst. Nobody is thrown out of one that is whole.
    void ActivateCharacterForSpecificClient(int id);
    void SwitchControllers(bool activateCharacter);
    void EnterVehicle();  // tells the room, which hides his avatar meanwhile
    void ExitVehicle();
    void AssignVehicleOwnershipToLocalDriver(Transform& driven);  // in a room he simulates what he drives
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
    using SeatType = IVehicle::SeatType;

    Routine WaitForPlayer();
    void ShowPlayersCamera();
    static void HideEnterButton();

    // In and out (ViewController.Vehicles.cpp).
    void SetVehicle(IVehicle* boarded);
    void TakeSeat(int playerId);  // or go without
    void TakeBackAsking();
    void SitDown(SeatType seat);
    void OnPlayerDied();

    // A passenger sees nothing but the way out (ViewController.Passenger.cpp).
    bool IsPassenger() const;
    void TrimForPassenger();
    void UndoTrim();
    bool KeepWayOut(GameObject& control);
    void ShowForNow(const Ref<GameObject>& control, bool shown);
    void HideViewSwitchInSoccer();

    Ref<IVehicle> asked;                                    // for a seat; the answer is on its way
    Ref<CarEnterTrigger> door;                              // through which he gets in
    std::vector<std::pair<Ref<GameObject>, bool>> trimmed;  // with whether it was active before
};

}  // namespace game
