#pragma once

#include "engine/ui/Button.h"

namespace game {

class CarEnterTrigger;
class CarsHolder;

// Gets the player into the vehicle, or onto the actor, that he stands beside.
class InCarButton : public Component {
public:
    Ref<CarEnterTrigger> ActiveCarTrigger;
    Ref<Button> button;
    int currentIndex = 0;  // of the vehicle below
    Ref<CarsHolder> currentCarsHolder;

    void Activate(CarEnterTrigger& trigger);
    void Deactivate();
    void Deactivate(const CarEnterTrigger& trigger);  // only when it is the one that is shown

    void Wake() override;

private:
    void Click();
};

}  // namespace game
