#pragma once

#include "engine/base/Component.h"
#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

// Tells what kind of ground its object is.
class IGroundEntity : public Component {
public:
    virtual GroundConfigRef GetGroundConfig(Vector3 position) const = 0;
};

}  // namespace game::Trundor
