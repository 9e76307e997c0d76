#pragma once

// No scene of the game has it.

#include "vehicles/kit/IGroundEntity.h"

namespace game::Trundor {

// The whole object is one kind of ground.
class ObjectGroundEntity : public IGroundEntity {
public:
    GroundConfigRef Config;

    GroundConfigRef GetGroundConfig(Vector3) const override { return Config; }
};

}  // namespace game::Trundor
