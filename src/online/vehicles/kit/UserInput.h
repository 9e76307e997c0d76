#pragma once

#include "vehicles/control/UserInput.h"

namespace game::TrundorCOnline {

// Drives with all the actions that there are, down to the trailer.
class UserInput : public Trundor::UserInput {
protected:
    void BindActions() override;
};

}  // namespace game::TrundorCOnline
