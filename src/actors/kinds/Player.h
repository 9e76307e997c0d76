#pragma once

#include "actors/CombatActorBase.h"

namespace game::DevCOnline {

// An actor that stands for a player in a team. It fights like all others.
class Player : public CombatActorBase {};

}  // namespace game::DevCOnline
