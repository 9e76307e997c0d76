#pragma once

#include "engine/base/Component.h"

namespace game {

// What the player of the role-play city has to do, "RPTaskPopupCont": the offer of a job and the lines of those that
// he has taken on. The city's pop-ups open in the same place. It returns once the last of them has closed.
namespace RPTaskUI {

void Cover(const Component& popup);
void Uncover(const Component& popup);

}  // namespace RPTaskUI

}  // namespace game
