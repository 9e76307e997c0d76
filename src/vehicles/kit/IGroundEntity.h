#pragma once

#include "engine/base/Component.h"
#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

// Says of an object what kind of ground it is.
class IGroundEntity : public Component {
public:
    virtual GroundConfigRef GetGroundConfig(Vector3 position) const = 0;
};

}  // namespace game::Trundor
