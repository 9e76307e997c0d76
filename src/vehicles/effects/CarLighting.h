#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "vehicles/effects/LightObject.h"

namespace game::Trundor {

class Car;

enum class TurnsStates { Off, Left, Right, Alarm };

// The lights of a car, and through them those of its trailer.
class CarLighting : public Component {
public:
    float TurnsSwitchHalfRepeatTime = 0.5f;  // seconds
    // Lamps below this object join by themselves.
    std::vector<Ref<LightObject>> MainLights, LeftTurnLights, RightTurnLights, BrakeLights, ReverseLights;
    Ref<CarLighting> AdditionalLighting;  // does the same
    bool MainLightsIsOn = false;
    TurnsStates CurrentTurnsState = TurnsStates::Off;

    Event<CarLightType, bool> OnSetActiveLight;

    void SetCar(Car* car);  // shows the gears and brakes of this car
    // --- For all in a room ---
    void SwitchMainLights();
    void SwitchTurns(TurnsStates state);  // once more: off
    // --- On this device ---
    void SetActiveMainLights(bool value);
    void SetActiveBrake(bool value);
    void SetActiveReverse(bool value);
    void SetActiveTurns(TurnsStates state);
    void TurnsEnable(TurnsStates state);  // once more: off
    void TurnsDisable();
    void SwithOffAllLights();
    // What shines now, as a number, and the same on another device: nobody else tells what a towed one shows.
    int ShownLights() const;
    void ShowLights(int shown);

    void Start() override;
    void Update() override;

    static MethodTable Methods();

private:
    void Switch(CarLightType type, const std::vector<Ref<LightObject>>& lights, bool value);
    void OnChangeGear(int gear);
    Routine DoTurns(TurnsStates state);

    Ref<Car> _Car;
    bool InBrake = false;
    bool brakeShines = false, reverseShines = false;
    std::vector<Ref<LightObject>> ActiveTurns;
    RoutineHandle TurnsCotoutine;
};

}  // namespace game::Trundor
