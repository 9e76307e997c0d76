#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/input/InputActions.h"
#include "vehicles/control/InitializePlayer.h"
#include "vehicles/kit/ICarControl.h"

namespace engine {
struct Touch;
}

namespace game::Trundor {

class CarLighting;

// The actions of a driver, "Acceleration" to "Boost", from assets/input. Player 2 has other keys.
std::shared_ptr<InputActions> MakeP1Input();
std::shared_ptr<InputActions> MakeP2Input();

// Drives the player's car: reads his actions and softens his steering. On-screen controls reach it through the same
// actions.
class UserInput : public InitializePlayer, public ICarControl {
public:
    float HorizontalChangeSpeed = 10;  // change of the steering a second; from full left to full right it is 2

    Vector2 ViewDelta;
    int ViewDeltaDevice = 0;
    bool ManualCameraRotation = false;  // the player drags the view
    Event<> OnChangeViewAction;

    // The gamepads that the players chose in the kit's menu; 0: none.
    static inline Static<int> DevicePlayer1, DevicePlayer2;

    bool Initialize(VehicleController* vehicle) override;
    // Binds gears, lights, view and the other actions besides driving. Only called where the player may use them.
    void BindTheRest();
    void OnSetPause(bool paused);

    // Handlers of the actions.
    void OnAcceleration(const ActionContext& context) { Acceleration = context.Axis(); }
    void OnBrakeReverse(const ActionContext& context) { BrakeReverse = context.Axis(); }
    void OnSteer(const ActionContext& context) { TargetHorizontal = context.Axis(); }
    void OnPitch(const ActionContext& context) { Pitch = context.Axis(); }
    void OnHandBrake(const ActionContext& context) { HandBrake = context.phase == ActionPhase::Started; }
    void OnBoost(const ActionContext& context) { Boost = context.phase == ActionPhase::Started; }
    void OnViewDelta(const ActionContext& context);
    void OnChangeView(const ActionContext&) { OnChangeViewAction(); }
    void OnResetCar(const ActionContext&);
    void OnConnectTrailer(const ActionContext&);
    void OnNextGear(const ActionContext&);
    void OnPrevGear(const ActionContext&);
    void OnLights(const ActionContext&);
    void OnLeftTurnSignal(const ActionContext&);
    void OnRightTurnSignal(const ActionContext&);
    void OnAlarm(const ActionContext&);

    void Update() override;
    void OnDestroy() override;

protected:
    using Handler = void (UserInput::*)(const ActionContext&);
    enum Phases { Started = 2, Performed = 3, Canceled = 4, Held = 6, Always = 7 };  // bits
    void AddAction(std::string_view action, Handler handler, Phases phases);
    virtual void BindActions();  // pedals, steering, hand brake and boost

private:
    void FollowTouches();

    float TargetHorizontal = 0;
    Ref<game::Trundor::CarLighting> CarLighting;
    std::shared_ptr<InputActions> PlayerInputActions;
    int TouchCount = 0, RotateTouch = -1;  // id of the finger that drags the view
};

}  // namespace game::Trundor
