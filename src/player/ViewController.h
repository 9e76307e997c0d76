#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "engine/render/Camera.h"

namespace game {

class CarEnterTrigger;
class FlyController;
class LookJoystick;
class SimpleCameraController;
namespace Trundor {
class CarController;
}

// Decides what the player controls: his character, a car or a craft. It swaps the controls and the camera, and tells
// the others where the player is.
class ViewController : public Component {
public:
    static ViewController* Instance() { return instance->Get(); }  // the newest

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
    Ref<Transform> currentTarget;  // where the player is
    Ref<Camera> currentCamera;     // that shows the game

    bool IsLocalVehicleViewActive() const { return activeCarController || activeFlyContoller; }
    bool ShouldIgnoreVehicleCameraUIBlocking() const;

    void ActivateCar(Trundor::CarController* controller, FlyController* flyController);
    // From the exit button it is refused while the ridden actor fights.
    void ActivateCharacter(bool fromButton);
    void SwitchControllers(bool activateCharacter);
    void ResetTargetToDefault();
    LookJoystick* GetLookJoystick() const;
    void ExitFromVehicle(CarEnterTrigger& trigger);

    void Wake() override { instance = Ref<ViewController>(this); }
    void Start() override { StartRoutine(WaitForPlayer()); }

private:
    Routine WaitForPlayer();
    void TakeCar(Trundor::CarController& car);
    void TakeCraft(FlyController& craft);

    static inline Static<Ref<ViewController>> instance;
};

}  // namespace game
