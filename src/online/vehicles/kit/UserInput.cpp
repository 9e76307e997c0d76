#include "online/vehicles/kit/UserInput.h"

namespace game::TrundorCOnline {

void UserInput::BindActions() {
    Trundor::UserInput::BindActions();
    BindTheRest();
}

}  // namespace game::TrundorCOnline
