#pragma once

#include "vehicles/control/UserInput.h"

namespace game::TrundorCOnline {

// Lets the player use all actions that the kit has, including those for the trailer.
class UserInput : public Trundor::UserInput {
protected:
    void BindActions() override;
};

}  // namespace game::TrundorCOnline
