#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/ui/Button.h"

namespace game {

class CarEnterTrigger;

// Gets the player into the vehicle, or onto the actor, that he stands beside.
class InCarButton : public Component {
public:
    Ref<CarEnterTrigger> ActiveCarTrigger;
    Ref<Button> button;

    void Activate(CarEnterTrigger& trigger);
    void Deactivate();
    void Deactivate(const CarEnterTrigger& trigger);  // only when it is the one that is shown

    void Wake() override;

private:
    void Click();
};

class VehicleExitButton : public Component {
public:
    static inline Static<Event<>> OnExitedCar;
    void ExitCar();
};

// The controls of a car.
class MobileUICar : public Component {
public:
    Ref<GameObject> _nitroButton;

    void Show(bool allowNitro);
    void Hide() { gameObject.SetActive(false); }
};

}  // namespace game
