#pragma once

#include "vehicles/damage/DamageableObject.h"

namespace game::Trundor {

// A part that hits push out of its place.
class MoveableDO : public DamageableObject {
public:
    virtual void MoveObject(Vector3 offset);  // `offset` is in the parent's coordinates
};

}  // namespace game::Trundor
