#pragma once

// No scene of the game has this component.

#include "vehicles/kit/IGroundEntity.h"

namespace game::Trundor {

// Makes the whole object one kind of ground.
class ObjectGroundEntity : public IGroundEntity {
public:
    GroundConfigRef Config;

    GroundConfigRef GetGroundConfig(Vector3) const override { return Config; }
};

}  // namespace game::Trundor
