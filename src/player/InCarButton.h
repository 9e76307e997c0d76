#pragma once

#include "engine/ui/Button.h"

namespace game {

class CarEnterTrigger;
class CarsHolder;

// Gets the player into the vehicle, or onto the actor, beside which the player stands.
class InCarButton : public Component {
public:
    Ref<CarEnterTrigger> ActiveCarTrigger;
    Ref<Button> button;
    int currentIndex = 0;  // index of the vehicle in `currentCarsHolder`
    Ref<CarsHolder> currentCarsHolder;

    void Activate(CarEnterTrigger& trigger);  // does nothing if the player is nearer to another one, or faces it
    void Deactivate();
    void Deactivate(const CarEnterTrigger& trigger);  // does nothing if the button belongs to another trigger now

    void Wake() override;

private:
    void Click();
    Routine GetIn();  // as soon as the player's hands are free, for instance when he has reloaded
};

}  // namespace game
