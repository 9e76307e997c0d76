#pragma once

#include "engine/base/Component.h"

namespace game {

// What the player of the role-play city has to do: the offer of a job, "RPTaskPopupCont", and the lines of those that
// he has taken on, "RPTaskLinesCont". The city's pop-ups open in the same place. It returns once the last of them has
// closed.
namespace RPTaskUI {

void Cover(const Component& popup);
void Uncover(const Component& popup);

}  // namespace RPTaskUI

}  // namespace game
