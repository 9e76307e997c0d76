#pragma once

#include "actors/CombatActorBase.h"

namespace game::DevCOnline {

// One who stands for a player in a team. He fights like everybody else.
class Player : public CombatActorBase {};

}  // namespace game::DevCOnline
