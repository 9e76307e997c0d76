#pragma once

#include "engine/base/Component.h"

namespace game {

// Hides the player's jobs on the play screen while a pop-up of the city covers them: the offer of a job,
// "RPTaskPopupCont", and the lines of accepted jobs, "RPTaskLinesCont". They return once the last pop-up has closed.
namespace RPTaskUI {

void Cover(const Component& popup);
void Uncover(const Component& popup);
bool IsCovered();

}  // namespace RPTaskUI

}  // namespace game
