#pragma once

#include "core/StateMachine.h"

namespace game {

// The actor does nothing until it is activated.
class WaitingActivationActorBehaviour : public IExtendedState {};

// The actor does nothing, as a status effect such as a fall or a rope moves it.
class UnderEffectActorBehaviour : public IExtendedState {};

}  // namespace game
