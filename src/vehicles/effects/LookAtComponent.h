#pragma once

// No scene of the game has this component.

#include "core/Direction.h"
#include "engine/base/Component.h"

namespace game::Trundor {

// Keeps a part pointed at another one, such as the two ends of a strut.
class LookAtComponent : public Component {
public:
    Ref<Transform> LookAtTransform;
    Direction UpWorld = Direction::up;

    void Update() override;
};

}  // namespace game::Trundor
