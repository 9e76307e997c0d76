#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class Bomb;

// Turns a car into a bomb that its driver sets off from afar.
class CarKamikadze : public Component {
public:
    Ref<Bomb> bomb;

    void Explode() { StartRoutine(GetOutAndExplode()); }

private:
    Routine GetOutAndExplode();
};

}  // namespace game
