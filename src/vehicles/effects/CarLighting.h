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
    // Lamps below this object are added by themselves.
    std::vector<Ref<LightObject>> MainLights, LeftTurnLights, RightTurnLights, BrakeLights, ReverseLights;
    Ref<CarLighting> AdditionalLighting;  // shines like this one
    bool MainLightsIsOn = false;
    TurnsStates CurrentTurnsState = TurnsStates::Off;

    Event<CarLightType, bool> OnSetActiveLight;

    void SetCar(Car* car);  // shows the gears and brakes of this car
    // --- For all in a room ---
    void SwitchMainLights();
    void SwitchTurns(TurnsStates state);  // choosing the same state again switches it off
    // --- On this device ---
    void SetActiveMainLights(bool value);
    void SetActiveBrake(bool value);
    void SetActiveReverse(bool value);
    void SetActiveTurns(TurnsStates state);
    void TurnsEnable(TurnsStates state);  // choosing the same state again switches it off
    void TurnsDisable();
    void SwithOffAllLights();
    // The lights that shine now, packed into a number. A trailer's stream sends it, as nothing else tells the other
    // devices.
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
