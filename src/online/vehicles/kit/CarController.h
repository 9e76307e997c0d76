#pragma once

#include "vehicles/kit/Car.h"

namespace game::TrundorCOnline {

// A car of scenes in which every device simulates its own cars. It knows no player but its driver.
class CarController : public Trundor::Car {
public:
    Ref<GameObject> playerModel;  // shown while somebody drives
    bool playerIn = false;

    void SetActivePlayerModel(bool on);

    void Wake() override;
};

}  // namespace game::TrundorCOnline
