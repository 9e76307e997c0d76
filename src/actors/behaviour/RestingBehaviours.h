#pragma once

#include "core/StateMachine.h"

namespace game {

// The actor stands about until it is activated.
class WaitingActivationActorBehaviour : public IExtendedState {};

// Something has hold of the actor and moves it: it does nothing itself.
class UnderEffectActorBehaviour : public IExtendedState {};

}  // namespace game
